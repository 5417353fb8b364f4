/*
 * Asks for a severity with a slider and shows the word for it alongside. The gesture holds the
 * value to display, and `onCommit` is handed to it to report the choice.
 */
import { GestureSlider } from '#/ui/fields/GestureSlider.tsx';
import { useSliderGesture } from '#/ui/fields/useSliderGesture.ts';
import { intensityWord } from '../records.ts';
import styles from './IntensitySlider.module.css';

export interface IntensitySliderProps {
  symptomName: string;
  when: 'today' | 'now';
  /**
   * Null when there is no reading yet. The word is then "not set", although the slider has 5 as
   * its fallback, so that 5 isn't told as an answer.
   */
  value: number | null;
  onCommit: (intensity: number) => void;
}

/** How bad it is, from 1 to 10. */
export function IntensitySlider({ symptomName, when, value, onCommit }: IntensitySliderProps) {
  const gesture = useSliderGesture(value, onCommit);
  const word = gesture.value === null ? 'not set' : intensityWord(gesture.value);
  return (
    <div className={styles.question}>
      <p>
        <span>How bad {when}</span> <span className={styles.word}>{word}</span>
      </p>
      <GestureSlider
        gesture={gesture}
        fallback={5}
        min={1}
        max={10}
        aria-label={`How bad is ${symptomName} ${when}`}
        aria-valuetext={word}
      />
    </div>
  );
}
