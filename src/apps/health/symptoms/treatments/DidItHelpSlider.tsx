/*
 * Asks whether a remedy helped in one recorded use, and saves the answer when the slider's gesture
 * reports a choice. The slider works with positions and the record with outcome names;
 * `remedyOutcomes` translates between them in both directions, so its order has to match the scale
 * drawn below the slider.
 */
import { GestureSlider } from '#/ui/fields/GestureSlider.tsx';
import { useSliderGesture } from '#/ui/fields/useSliderGesture.ts';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useCorrectUse } from '../../remedies/client.ts';
import { remedyOutcomes } from '../../remedies/outcomes.ts';
import type { RemedyUse } from '../../remedies/records.ts';
import styles from './DidItHelpSlider.module.css';

export interface DidItHelpSliderProps {
  symptomUuid: string;
  use: RemedyUse;
  name: string;
}

export function DidItHelpSlider({ symptomUuid, use, name }: DidItHelpSliderProps) {
  const answering = useCorrectUse(symptomUuid, use, {
    ifFailed: `Could not save whether ${name} helped.`,
  });
  // While a save is under way the new answer is shown, so the slider does not jump back to the old
  // one.
  const answer = answering.isPending ? answering.variables?.helped : use.helped;
  // No answer and `unsure` both give null, a slider that is not set. They have no place on the
  // scale.
  const position = answer && answer !== 'unsure' ? remedyOutcomes.indexOf(answer) : null;
  const gesture = useSliderGesture(position, (chosen) =>
    answering.mutate({ helped: remedyOutcomes[chosen] ?? 'unsure' }),
  );
  // Without a value the index is -1, which finds nothing, and the text becomes `not set`.
  const shown = remedyOutcomes[gesture.value ?? -1] ?? 'not set';
  return (
    <div className={styles.question}>
      <p>
        Did {name} help? <span className={styles.answer}>{shown}</span>
      </p>
      <GestureSlider
        gesture={gesture}
        fallback={1}
        max={2}
        aria-label={`Did ${name} help`}
        aria-valuetext={shown}
      />
      <div className={styles.scale} aria-hidden="true">
        <span>No</span>
        <span>Partly</span>
        <span>Yes</span>
      </div>
      <HealthSaveFailure saving={answering} />
    </div>
  );
}
