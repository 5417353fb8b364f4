/*
 * Collects the failed saves of issue changes and shows them as one message that can be dismissed.
 */
import { useDismissFailures, useFailureText } from '#/api/failureView.ts';
import { isSame } from '#/api/isSame.ts';
import { factsOf, useSaves } from '#/api/saves.ts';
import { Failure } from '#/ui/page/Failure.tsx';
import { changesKey } from '../drawing.ts';
import styles from './planning.module.css';

/** Explains why the last changes are no longer shown, until that is dismissed or they are made once more. */
export function IssueSaveError() {
  const saves = useSaves(
    ({ state, options }) => state.status === 'error' && isSame(options.mutationKey, changesKey),
  );
  const last = saves.at(-1);
  // Only failures with the same reason as the latest are shown, so that one text fits them all.
  // Dismissing therefore covers just these, and failures with another reason can show up next.
  const failed = saves
    .filter((save) => last && factsOf(save).reason === factsOf(last).reason)
    .map((save) => ({ error: save.state.error, lastSave: save }));
  const text = useFailureText(failed, 'Could not save this change.');
  const dismiss = useDismissFailures(failed);
  return (
    text && (
      <div className={styles.failures}>
        <Failure action={{ label: 'Dismiss', run: dismiss }}>{text}</Failure>
      </div>
    )
  );
}
