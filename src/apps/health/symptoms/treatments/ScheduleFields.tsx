/*
 * Edits the rhythm and the times of a treatment's schedule. The draft belongs to the parent:
 * controls report just the fields they change, and the parent merges them. What is kept here is
 * whether the `Other` choice is open, since the draft alone cannot tell that.
 */
import { Plus, X } from 'lucide-react';
import { useState } from 'react';
import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { ClockTextInput } from '#/ui/fields/ClockTextInput.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { ChoiceButtons, ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import styles from './ScheduleFields.module.css';
import { mostTimes, type ScheduleDraft } from './schedule.ts';

export interface ScheduleFieldsProps {
  schedule: ScheduleDraft;
  onChange: (change: Partial<ScheduleDraft>) => void;
}

/**
 * The first two values are the texts that `every` holds for those rhythms, so `every` can be
 * passed as the chosen value directly.
 */
const rhythms = [
  { value: '1', label: 'Every day' },
  { value: '2', label: 'Every 2 days' },
  { value: 'other', label: 'Other' },
];

const modes = [
  { value: 'every', label: 'Every N days' },
  { value: 'weekdays', label: 'Weekdays' },
] as const;

/**
 * The value is the position in `weekdayShortNames`, counted from 0, and that number is what the
 * draft stores.
 */
const weekdays = weekdayShortNames.map((label, value) => ({ value, label }));

/** The days and times at which a treatment is due. */
export function ScheduleFields({ schedule, onChange }: ScheduleFieldsProps) {
  const { mode, every } = schedule;
  // Sets the first view only: `every` of 3 or a weekday schedule opens `Other`, while 2 selects
  // `Every 2 days`. It is state so that typing 2 into the box under `Other` does not close that
  // box.
  const [isOther, setIsOther] = useState(mode === 'weekdays' || Number(every) > 2);
  return (
    <>
      <ChoiceButtons
        label="How often"
        options={rhythms}
        value={isOther ? 'other' : every}
        onChange={(rhythm) => {
          // Choosing `Other` opens more controls and leaves the schedule as it is until one of
          // them is used.
          setIsOther(rhythm === 'other');
          // The mode is set too, as the schedule may have been on weekdays. The chosen weekdays
          // stay in the draft and are there again if the user goes back to that mode.
          if (rhythm !== 'other') onChange({ mode: 'every', every: rhythm });
        }}
      />
      {isOther && (
        <ChoiceButtons
          label="Schedule"
          options={modes}
          value={mode}
          onChange={(mode) => onChange({ mode })}
        />
      )}
      {isOther && mode === 'every' && (
        <NumberInput
          whole
          label="Every"
          aria-label="Every N days"
          className={styles.short}
          value={every}
          onChange={(every) => onChange({ every })}
        />
      )}
      {isOther && mode === 'weekdays' && (
        <ToggleChips
          label="Days of the week"
          hideLabel
          className={styles.week}
          options={weekdays}
          values={schedule.weekdays}
          onChange={(weekdays) => onChange({ weekdays })}
        />
      )}
      <Times times={schedule.times} onChange={(times) => onChange({ times })} />
    </>
  );
}

/**
 * Reports the whole list after a change. The last remaining time has no remove button, so removing
 * cannot empty the list, and the add button goes away at `mostTimes`.
 */
function Times({ times, onChange }: { times: string[]; onChange: (times: string[]) => void }) {
  // A new time starts as an empty text, which is also what gives its box the focus. Two times can
  // be equal, for example two empty ones, so the keys come from `useKeyedRows` and not from the
  // times themselves.
  return (
    <fieldset className={styles.times}>
      <legend>Time</legend>
      {useKeyedRows(times).map(({ row: time, key }, index) => (
        <div key={key} className={styles.time}>
          <ClockTextInput
            required
            aria-label={`Time ${index + 1}`}
            className={styles.short}
            autoFocus={time === ''}
            value={time}
            onChange={(typed) => onChange(times.with(index, typed))}
          />
          {times.length > 1 && (
            <IconButton
              label={`Remove time ${index + 1}`}
              onClick={() => onChange(times.toSpliced(index, 1))}
            >
              <X size={16} aria-hidden="true" />
            </IconButton>
          )}
        </div>
      ))}
      {times.length < mostTimes && (
        <IconButton label="Add time" onClick={() => onChange([...times, ''])}>
          <Plus size={16} aria-hidden="true" />
        </IconButton>
      )}
    </fieldset>
  );
}
