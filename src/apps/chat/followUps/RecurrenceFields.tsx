/*
 * Edits how a schedule repeats: the step, its unit and the details that depend on the frequency.
 * Nothing is stored here; changes go to the caller as partial drafts, and the draft that comes
 * back decides which fields appear. A schedule that runs once has no such fields. The props type
 * and the time units are shared with the other schedule fields.
 */
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import parts from './parts.module.css';
import type { ScheduleDraft } from './scheduleDraft.ts';

export interface DraftFieldsProps {
  value: ScheduleDraft;
  /**
   * Takes only the changed keys, which the caller merges into the draft. Fields hidden by another
   * choice keep their values there.
   */
  onChange: (changed: Partial<ScheduleDraft>) => void;
}

export const timeUnits = [
  { value: 'minutes', label: 'Minutes' },
  { value: 'hours', label: 'Hours' },
  { value: 'days', label: 'Days' },
] as const;

/**
 * Covers the frequencies with a fixed unit. The two others never reach the lookup: once returns
 * early, and interval has a select for its unit.
 */
const unitWords = { daily: 'days', weekly: 'weeks', monthly: 'months', yearly: 'years' };

/**
 * The value is the day's index in weekdayNames, so reordering those names would change what saved
 * schedules mean. Two letters are shown, while screen readers get the full name.
 */
const weekdayToggles = weekdayNames.map((name, value) => ({
  value,
  label: (
    <>
      <span aria-hidden="true">{name.slice(0, 2)}</span>
      <span className="visuallyHidden">{name}</span>
    </>
  ),
}));

/** How a schedule repeats. */
export function RecurrenceFields({ value, onChange }: DraftFieldsProps) {
  const { frequency } = value;
  // Also narrows the type, so that unitWords can be indexed below without a case for once.
  if (frequency === 'once') return null;
  return (
    <>
      <div className={parts.pair}>
        <FormField label="Every">
          <NumberInput
            whole
            required
            value={value.every}
            onChange={(every) => onChange({ every })}
          />
        </FormField>
        {frequency === 'interval' ? (
          <FormField label="Interval unit">
            <Select
              options={timeUnits}
              value={value.interval_unit}
              onChange={(interval_unit) => onChange({ interval_unit })}
            />
          </FormField>
        ) : (
          <span className={parts.unit}>{unitWords[frequency]}</span>
        )}
      </div>
      {frequency === 'weekly' && (
        <div className={forms.fieldBox}>
          On these days
          <ToggleChips
            label="Days of the week"
            hideLabel
            className={parts.weekdays}
            options={weekdayToggles}
            values={value.weekdays}
            onChange={(weekdays) => onChange({ weekdays })}
          />
        </div>
      )}
      {frequency === 'monthly' && <MonthlyFields value={value} onChange={onChange} />}
      {frequency === 'yearly' && (
        <p className={parts.note}>Repeats on the month and day of the start date.</p>
      )}
      {frequency === 'interval' && (
        <p className={parts.note}>
          Uses elapsed time. The local clock time may change across daylight saving time.
        </p>
      )}
    </>
  );
}

const monthlyPatterns = [
  { value: 'date', label: 'Day of the month' },
  { value: 'nth_weekday', label: 'Nth or last weekday' },
  { value: 'last_day', label: 'Last day of the month' },
] as const;

/**
 * Select values are strings here, and the draft holds numbers, so MonthlyFields converts the
 * choice back. First has index 0 and gets 1, Fifth has index 4 and gets 5, and Last is -1 instead
 * of 6.
 */
const occurrences = ['First', 'Second', 'Third', 'Fourth', 'Fifth', 'Last'].map((label, index) => ({
  value: String(label === 'Last' ? -1 : index + 1),
  label,
}));

/**
 * The first choice stands for null in the draft, meaning no weekday of its own. The others are
 * indexes as strings; 0 is a real weekday, and as the string it is truthy, so it is stored as the
 * number 0 and not as null.
 */
const weekdayChoices = [
  { value: '', label: 'From start date' },
  ...weekdayNames.map((label, index) => ({ value: String(index), label })),
];

/**
 * Shows a day box for the date pattern, two selects for the weekday pattern and nothing more for
 * the last day. Changing the pattern reports only monthly_mode, so a day typed earlier is still in
 * the draft on switching back.
 */
function MonthlyFields({ value, onChange }: DraftFieldsProps) {
  return (
    <>
      <FormField label="Monthly pattern">
        <Select
          options={monthlyPatterns}
          value={value.monthly_mode}
          onChange={(monthly_mode) => onChange({ monthly_mode })}
        />
      </FormField>
      {value.monthly_mode === 'date' && (
        <FormField label="Day of month">
          <NumberInput
            whole
            placeholder="From start date"
            value={value.monthDay}
            onChange={(monthDay) => onChange({ monthDay })}
          />
        </FormField>
      )}
      {value.monthly_mode === 'nth_weekday' && (
        <div className={parts.pair}>
          <FormField label="Occurrence">
            <Select
              options={occurrences}
              value={value.ordinal}
              onChange={(ordinal) => onChange({ ordinal: Number(ordinal) })}
            />
          </FormField>
          <FormField label="Weekday">
            <Select
              options={weekdayChoices}
              value={value.weekday ?? ''}
              onChange={(day) => onChange({ weekday: day ? Number(day) : null })}
            />
          </FormField>
        </div>
      )}
      <p className={parts.note}>Months without this date or weekday occurrence are skipped.</p>
    </>
  );
}
