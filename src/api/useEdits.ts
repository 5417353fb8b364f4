import { type Edit, merged } from './merging.ts';
import { factsOf, useSaves } from './saves.ts';

/**
 * What is being changed shows at the press, and no longer if that fails. The returned function adds to a record what
 * is on its way to its path.
 */
export function useEdits() {
  const edits = useSaves((save) => {
    const { from, to } = (factsOf(save).call?.sent ?? {}) as Partial<Edit<object>>;
    return save.state.status === 'pending' && Boolean(from && to);
  }).map((save) => factsOf(save).call);
  return <Shown extends object>(url: string, record: Shown): Shown =>
    edits.reduce((shown, call) => {
      if (call?.about !== url) return shown;
      const { from, to } = call.sent as Edit<Partial<Shown>>;
      return merged(from, to, shown);
    }, record);
}
