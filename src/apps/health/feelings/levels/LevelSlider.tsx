/*
 * Shows a level as a card with icon, name, current word and slider. The gesture hook takes the
 * value and `onCommit`, and the object it returns drives both the word and the slider, so the two
 * agree. `Scale` is the bare slider with its three words and knows nothing of levels, so it can be
 * used without one.
 */
import { GestureSlider } from '#/ui/fields/GestureSlider.tsx';
import { type SliderGesture, useSliderGesture } from '#/ui/fields/useSliderGesture.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { classes } from '#/ui/kit/classes.ts';
import shared from '../feelings.module.css';
import { type FeelingLevel, levelWord } from '../records.ts';
import { tint } from '../tint.ts';
import styles from './LevelSlider.module.css';

export interface LevelSliderProps {
  level: FeelingLevel;
  /**
   * Null means that no value was set yet, which differs from 0.
   */
  value: number | null;
  hint?: string | undefined;
  onCommit: (value: number) => void;
}

/** A slider for a level, labelled with the level's own words. */
export function LevelSlider({ level, value, hint, onCommit }: LevelSliderProps) {
  const gesture = useSliderGesture(value, onCommit);
  // Compared with null, not tested for truth: 0 is a real value and gets its own word.
  const word = gesture.value === null ? 'Not set' : levelWord(level, gesture.value);
  return (
    <div className={classes(shared.card, styles.level)} style={tint(level.colour)}>
      <div className={classes(styles.head, shared.tinted)}>
        <AppIcon icon={level.icon} color={level.colour} />
        <strong>{level.name}</strong>
        <span>{word}</span>
      </div>
      <Scale
        label={level.name}
        gesture={gesture}
        word={word}
        words={[level.low_word, 'half', level.high_word]}
      />
      {hint && <p className={styles.hint}>{hint}</p>}
    </div>
  );
}

interface ScaleProps {
  label: string;
  gesture: SliderGesture;
  /** For the value shown. */
  word: string;
  /**
   * In the order of the scale, from 0 to 100.
   */
  words: [low: string, middle: string, high: string];
}

/** A slider from 0 to 100 above three words. */
export function Scale({ label, gesture, word, words: [low, middle, high] }: ScaleProps) {
  // Without a value the slider gets 50 as its fallback, while `aria-valuetext` says the word, so a
  // screen reader doesn't announce a bare number as if it were set.
  return (
    <div className={styles.scale}>
      <GestureSlider gesture={gesture} fallback={50} aria-label={label} aria-valuetext={word} />
      <div className={styles.ends}>
        <span>{low}</span>
        <span>{middle}</span>
        <span>{high}</span>
      </div>
    </div>
  );
}
