import { factsOf, useSaves } from './saves.ts';

/**
 * What is being deleted is gone from its list at the press, and back if that fails. The returned function
 * tells it of a record's path.
 */
export function useRemovals(): (url: string) => boolean {
  const removals = useSaves(
    (save) => save.state.status === 'pending' && factsOf(save).call?.deletes === true,
  );
  const urls = new Set(removals.map((save) => factsOf(save).call?.about));
  return (url) => urls.has(url);
}
