import type { QueryKey } from '@tanstack/react-query';
import { isSame } from './isSame.ts';
import { factsOf, useSaves } from './saves.ts';

export interface Coming<Sent> {
  /** Negative, as no record's is. */
  id: number;
  sent: Sent;
  pressedAt: number;
  /** It is not being sent yet: a form that stays until it is saved has closed by now. */
  isWaiting: boolean;
}

const none: [] = [];

/**
 * New records that are on their way into the list of a query, so that each is seen at its press. `part` names the list
 * in the query's data, as for `listIn`. Each is drawn until its save is over. Its record may be in the list before:
 * leave out what `isArriving`, or it stands there twice.
 */
export function useComing<Sent>({ queryKey }: { queryKey: QueryKey }, part?: string) {
  const saves = useSaves((save) => {
    const listedIn = factsOf(save).call?.listedIn;
    const isHere = listedIn?.part === part && isSame(listedIn?.key, queryKey);
    return isHere && save.state.status === 'pending';
  });
  const known = saves.flatMap((save) => {
    const { knownIds } = factsOf(save).memory;
    return knownIds ? [new Set(knownIds)] : [];
  });
  const coming: readonly Coming<Sent>[] = saves.length
    ? saves.map(({ mutationId, state }) => ({
        id: -mutationId,
        sent: state.variables as Sent,
        pressedAt: state.submittedAt,
        isWaiting: state.isPaused,
      }))
    : none;
  const isArriving = (id: string | number) => known.some((ids) => !ids.has(String(id)));
  return { coming, isArriving };
}
