import { useQueryClient } from '@tanstack/react-query';
import { useFailureText } from '#/api/failureView.ts';
import { isSame } from '#/api/isSame.ts';
import { dismiss, factsOf, type Save, useSaves } from '#/api/saves.ts';
import { Failure } from '#/ui/page/Failure.tsx';
import { changesKey } from '../drawing.ts';
import styles from './planning.module.css';

/** Explains why changes are no longer shown, until that is dismissed or they are made once more. */
export function IssueSaveError() {
  const cache = useQueryClient();
  const failed = useSaves(
    ({ state, options }) => state.status === 'error' && isSame(options.mutationKey, changesKey),
  );
  const reasons = failed.map((save) => factsOf(save).reason);
  const dismissAll = (reason: string | undefined) => {
    for (const save of failed) if (factsOf(save).reason === reason) dismiss(cache, save);
  };
  if (!failed.length) return null;
  return (
    <div className={styles.failures}>
      {failed.map((save, index) => (
        <FailedChange
          key={save.mutationId}
          save={save}
          isSaid={reasons.indexOf(reasons[index]) < index}
          onDismiss={() => dismissAll(reasons[index])}
        />
      ))}
    </div>
  );
}

interface FailedChangeProps {
  save: Save;
  /** An earlier one has failed for the same reason. */
  isSaid: boolean;
  onDismiss: () => void;
}

function FailedChange({ save, isSaid, onDismiss }: FailedChangeProps) {
  const { error } = save.state;
  const text = useFailureText({ error, lastSave: save }, 'Could not save this change.');
  return !isSaid && <Failure action={{ label: 'Dismiss', run: onDismiss }}>{text}</Failure>;
}
