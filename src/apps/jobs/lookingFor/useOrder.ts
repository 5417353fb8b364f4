import { type ListName, useSaveOrder } from '../client.ts';
import type { JobFlag, JobRule } from '../records.ts';
import { droppedOn, neighbourOf } from './order.ts';

type Entry = JobFlag | JobRule;

export type Order = ReturnType<typeof useOrder>;

/** Reorders flags or rules. The screen follows the server; a move builds on the last order sent. */
export function useOrder(list: ListName, entries: readonly Entry[]) {
  const { mutate, isPending, isError, variables } = useSaveOrder(list);
  const sent = isPending ? variables.uuids : [];
  const placeOf = ({ uuid }: Entry) => (sent.includes(uuid) ? sent.indexOf(uuid) : sent.length);
  const latest = [...entries].sort((a, b) => placeOf(a) - placeOf(b));

  const drop = (uuid: string, target: string | undefined) => {
    const uuids = droppedOn(latest, uuid, target)?.map((entry) => entry.uuid);
    if (uuids) mutate({ uuids });
  };
  return {
    list,
    isPending,
    isError,
    drop,
    canStep: (entry: Entry, step: -1 | 1) => neighbourOf(entries, entry, step) !== undefined,
    step: (entry: Entry, step: -1 | 1) => drop(entry.uuid, neighbourOf(latest, entry, step)),
  };
}
