import { useMutationState } from '@tanstack/react-query';
import { useMemo } from 'react';
import { merged } from './merging.ts';
import { idOf, newRecord } from './recognition.ts';
import { factsOf, type Save } from './saves.ts';
import type { Call } from './senders.ts';

/** What is sent tells how a record will look; null if it is gone afterwards. */
interface Change {
  from?: object | null;
  to?: object | null;
}

interface Creation {
  data?: object | null;
  besides?: object;
  shown?: object;
}

interface DrawnCall extends Call {
  drawn?: Change & { path: string };
}

/**
 * For a call that doesn't tell by itself what will be shown: the values of the record at a path, null if it will
 * be gone; or those of a new one in the list at that path.
 */
export const drawnAs = <Answered>(
  call: Call<Answered>,
  path: string,
  to: object | null,
): Call<Answered> => Object.assign({ drawn: { path, to } }, call);

/** A new record: the values that were sent, and an id of its own, for which `isUnsaved` holds. */
export interface Addition<Values> {
  id: string;
  values: Values;
}

export type OnTheirWay = ReturnType<typeof drawingOf>;

/**
 * Draws what is on its way to the server into what was read, so that each press is seen at once, also without
 * a network. What fails is no longer drawn. The functions stay the same while nothing is pressed or answered.
 */
export function useOnTheirWay() {
  const saves = useMutationState({
    filters: { status: 'pending', predicate: ({ meta }) => meta?.save !== undefined },
    select: (save) => ({
      save: save as Save,
      hasWaited: save.state.isPaused || save.state.failureCount > 0,
    }),
  });
  return useMemo(() => drawingOf(saves), [saves]);
}

function drawingOf(saves: readonly { save: Save; hasWaited: boolean }[]) {
  const calls = saves.flatMap(({ save, hasWaited }) => {
    const { call, memory } = factsOf(save);
    return call ? { id: `new-${save.mutationId}`, call: call as DrawnCall, memory, hasWaited } : [];
  });
  const additions = calls.filter(({ call }) => call.listedIn);
  const changes = calls
    .filter(({ call }) => !call.listedIn)
    .flatMap(({ call, hasWaited }) => {
      const { from, to }: Change = Object(call.sent);
      const drawn = call.drawn ?? { path: call.about, from, to };
      if (!call.deletes) return drawn;
      // The question before it may stand in the record's row, until it is answered or waits for the network.
      return hasWaited ? { ...drawn, to: null } : [];
    });
  const changedPaths = new Set(changes.map(({ path }) => path));

  /** A record as the user has left it; undefined if they have removed it. */
  function changed<One extends object | null>(record: One, path: string): One | undefined {
    if (!changedPaths.has(path)) return record;
    let drawn = record;
    for (const { from, to } of changes.filter((change) => change.path === path)) {
      if (to === null) return undefined;
      if (to) drawn = merged<object>(from ?? {}, to, drawn ?? {}) as One;
    }
    return drawn;
  }

  /** What is new in the list at a path, unless `listed` has it already. */
  function added<Values>(path: string, listed: readonly object[]): Addition<Values>[] {
    return additions.flatMap(({ id, call, memory }) => {
      const { drawn, about } = call;
      if (path !== (drawn?.path ?? about)) return [];
      const { data, besides, shown }: Creation = Object(call.sent);
      const known = new Set(memory.knownIds);
      const latest = listed.filter((one) => !known.has(idOf(one) ?? ''));
      const isThere = latest.some((one) => memory.newIds?.includes(idOf(one) ?? ''));
      // The answer may be late, or lost.
      const mayBeThere = memory.unanswered && newRecord(latest, shown ?? data ?? {}, []);
      if (isThere || mayBeThere) return [];
      return { id, values: { ...data, ...besides, ...shown, ...drawn?.to } as Values };
    });
  }

  return { changed, added };
}
