/*
 * Lays out the form for a whole schedule: frequency, start or delay, timezone, recurrence and end.
 * It holds no state; each control reports a partial draft, and the draft passed back in decides
 * what is shown. A delay is offered only for a single run, and an end only for a repeating one.
 */
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import parts from './parts.module.css';
import { type DraftFieldsProps, RecurrenceFields, timeUnits } from './RecurrenceFields.tsx';

const frequencies = [
  { value: 'once', label: 'Once' },
  { value: 'daily', label: 'Daily' },
  { value: 'weekly', label: 'Weekly' },
  { value: 'monthly', label: 'Monthly' },
  { value: 'yearly', label: 'Yearly' },
  { value: 'interval', label: 'Interval' },
] as const;

/**
 * The draft has no such value, only the flag isDelayed, so the two choices are mapped to it and
 * back.
 */
const starts = [
  { value: 'time', label: 'At a date and time' },
  { value: 'delay', label: 'After a delay' },
] as const;

/**
 * Picking another ending reports only ends. A date or count entered before stays in the draft and
 * reappears when its ending is chosen again.
 */
const endings = [
  { value: 'never', label: 'Never' },
  { value: 'date', label: 'On a date' },
  { value: 'count', label: 'After a number of runs' },
] as const;

export function ScheduleFields({ value, onChange }: DraftFieldsProps) {
  // Choosing a frequency also resets isDelayed. Without that, going from a delayed single run to
  // daily would leave the delay fields on screen with no choice to switch back to a start time,
  // since that choice shows for once only.
  const isOnce = value.frequency === 'once';
  return (
    <>
      <ChoiceButtons
        label="Frequency"
        options={frequencies}
        value={value.frequency}
        onChange={(frequency) => onChange({ frequency, isDelayed: false })}
      />
      {isOnce && (
        <ChoiceButtons
          label="When it runs"
          options={starts}
          value={value.isDelayed ? 'delay' : 'time'}
          onChange={(start) => onChange({ isDelayed: start === 'delay' })}
        />
      )}
      <div className={parts.roomyPair}>
        {value.isDelayed ? (
          <DelayFields value={value} onChange={onChange} />
        ) : (
          <FormField label="Start date and time">
            {/* Not `required`, or an emptied box would keep its last time without reporting it. */}
            <DateTimeInput value={value.start} onChange={(start) => onChange({ start })} />
          </FormField>
        )}
        <FormField label="Timezone">
          <TextInput
            required
            placeholder="Europe/Athens"
            autoCapitalize="off"
            spellCheck={false}
            value={value.timezone}
            onChange={(timezone) => onChange({ timezone })}
          />
        </FormField>
      </div>
      <RecurrenceFields value={value} onChange={onChange} />
      {!isOnce && <EndFields value={value} onChange={onChange} />}
    </>
  );
}

/**
 * Takes the place of the start time while isDelayed is set. The delay and its unit are separate
 * keys, so changing 30 minutes to hours gives 30 hours, not half an hour.
 */
function DelayFields({ value, onChange }: DraftFieldsProps) {
  return (
    <div className={parts.pair}>
      <FormField label="Delay">
        <NumberInput whole value={value.delay} onChange={(delay) => onChange({ delay })} />
      </FormField>
      <FormField label="Delay unit">
        <Select
          options={timeUnits}
          value={value.delayUnit}
          onChange={(delayUnit) => onChange({ delayUnit })}
        />
      </FormField>
    </div>
  );
}

/**
 * Shows the box that belongs to the chosen ending, and none for never. The boxes aren't marked as
 * required, so an emptied one is left for the preview below the form to report.
 */
function EndFields({ value, onChange }: DraftFieldsProps) {
  return (
    <div className={parts.roomyPair}>
      <FormField label="Ends">
        <Select options={endings} value={value.ends} onChange={(ends) => onChange({ ends })} />
      </FormField>
      {value.ends === 'date' && (
        <FormField label="End date and time">
          <DateTimeInput value={value.end} onChange={(end) => onChange({ end })} />
        </FormField>
      )}
      {value.ends === 'count' && (
        <FormField label="Number of runs">
          <NumberInput whole value={value.count} onChange={(count) => onChange({ count })} />
        </FormField>
      )}
    </div>
  );
}
