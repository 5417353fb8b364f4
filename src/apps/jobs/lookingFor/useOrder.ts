/*
 * Turns a drop or a step into a full list of uuids to save, so that quick moves in a row build on
 * each other while an earlier save is still pending.
 */
import { isUnsaved } from '#/platform/randomId.ts';
import { type ListName, useSaveOrder } from '../client.ts';
import type { JobFlag, JobRule } from '../records.ts';
import { droppedOn, neighbourOf } from './order.ts';

type Entry = JobFlag | JobRule;

export type Order = ReturnType<typeof useOrder>;

/** Reorders flags or rules. The screen shows the server's order; each move is based on the last one sent. */
export function useOrder(list: ListName, shown: readonly Entry[]) {
  const entries = shown.filter(({ uuid }) => !isUnsaved(uuid));
  const saving = useSaveOrder(list);
  const sent = (saving.isPending && saving.variables.to.uuids) || [];
  // An entry missing from the sent order goes last, and the stable sort keeps such entries as
  // shown. With A, B, C shown and B, A sent, the result is B, A, C. With nothing pending all
  // places are 0, and the shown order stands.
  const placeOf = ({ uuid }: Entry) => (sent.includes(uuid) ? sent.indexOf(uuid) : sent.length);
  const latest = [...entries].sort((a, b) => placeOf(a) - placeOf(b));

  const drop = (uuid: string, target: string | undefined) => {
    const moved = droppedOn(latest, uuid, target);
    if (moved) saving.mutate({ from: orderOf(latest), to: orderOf(moved) });
  };
  return {
    list,
    saving,
    drop,
    // Buttons match the order on screen, but the step starts from the latest one. If no neighbour
    // is left there, drop gets undefined and saves nothing.
    canStep: (entry: Entry, step: -1 | 1) => neighbourOf(entries, entry, step) !== undefined,
    step: (entry: Entry, step: -1 | 1) => drop(entry.uuid, neighbourOf(latest, entry, step)),
  };
}

const orderOf = (entries: readonly Entry[]) => ({ uuids: entries.map(({ uuid }) => uuid) });
