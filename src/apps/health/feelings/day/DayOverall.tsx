import { useState } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useSliderGesture } from '#/ui/fields/useSliderGesture.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useAnswerDay } from '../client.ts';
import styles from '../feelings.module.css';
import { Scale } from '../levels/LevelSlider.tsx';
import { dayOverallWord, type OverallAnswer } from '../records.ts';
import { Section } from '../Section.tsx';

/** The answer for a day as a whole. Use the day as its `key`. */
export function DayOverall({ date, known }: { date: string; known: OverallAnswer | null }) {
  const save = useAnswerDay(date);
  const [typed, setTyped] = useState<string>();
  // Without an answer, a note can't be sent yet. It stays until it is, also if the day was answered elsewhere.
  const early = useForm({ note: '' }, { keptAs: `note on ${date}` });
  const isEarly = early.isBegun || !known;
  const note = typed ?? (isEarly ? early.draft.note : (known.note ?? ''));

  const send = (value: number) => {
    const from = { value: known?.value ?? null, note: (!isEarly && known.note) || null };
    // Once it is stored, the field follows the record again.
    const whenSaved = () => setTyped((newer) => (newer === note ? undefined : newer));
    if (isEarly) {
      setTyped(note);
      early.discard();
    }
    save.mutateForAnswer({ from, to: { value, note: note || null } }, whenSaved);
  };
  const saveNote = () => {
    if (known && note !== (known.note ?? '')) send(known.value);
  };
  // Leaving is no answer to why a note was refused.
  const isRefused = save.error && save.variables.to.note === (note || null);
  const leave = () => isRefused || saveNote();
  const gesture = useSliderGesture(known?.value ?? null, send);
  useSaveOnLeaving(() => typed === undefined || leave());

  return (
    <Section title="The day overall" framed>
      <Scale
        label="The day overall"
        gesture={gesture}
        word={dayOverallWord(gesture.value)}
        words={['rough', 'fine', 'good']}
      />
      <TextInput
        aria-label="Note on the day"
        placeholder="A word about the day"
        maxLength={2000}
        value={note}
        onChange={(text) => {
          setTyped(isEarly ? undefined : text);
          if (isEarly) early.change({ note: text });
        }}
        onBlur={leave}
        onKeyDown={({ key, nativeEvent, currentTarget }) => {
          if (key !== 'Enter' || nativeEvent.isComposing) return;
          if (isRefused) saveNote();
          currentTarget.blur();
        }}
      />
      {early.isBegun && (
        <p className={styles.quiet}>Move the bar to keep your note with the day.</p>
      )}
      <CancelButton form={early} size="sm" className={styles.start} />
      <HealthSaveFailure saving={save} again={save.again} />
    </Section>
  );
}
