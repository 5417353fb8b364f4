/*
 * Lets the user choose on which days a medicine is taken, and shows the further field that the
 * chosen mode needs. It keeps no state: each choice goes to `change` as a part of the draft.
 */
import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { ChoiceButtons, ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import rows from '../rows.module.css';
import type { MedicineDraft } from './draft.ts';

/**
 * `change` takes just the fields that differ. Switching the mode therefore leaves the chosen
 * weekdays and the interval in the draft, and they are back when the user returns to that mode.
 */
export interface DraftProps {
  draft: MedicineDraft;
  change: (part: Partial<MedicineDraft>) => void;
}

/**
 * `as const` keeps the values as literals, so that `onChange` hands on a mode and not just any
 * string.
 */
const daysModeOptions = [
  { value: 'daily', label: 'Every day' },
  { value: 'weekdays', label: 'Weekdays' },
  { value: 'interval', label: 'Every N days' },
] as const;

/**
 * A weekday is stored as its position in `weekdayShortNames`, so the order of that list gives the
 * stored numbers their meaning.
 */
const weekdayOptions = weekdayShortNames.map((label, value) => ({ value, label }));

export function DaysPicker({ draft, change }: DraftProps) {
  return (
    <>
      <ChoiceButtons
        label="Days"
        hideLabel
        options={daysModeOptions}
        value={draft.daysMode}
        onChange={(daysMode) => change({ daysMode })}
      />
      {draft.daysMode === 'weekdays' && (
        <ToggleChips
          label="Weekdays"
          hideLabel
          options={weekdayOptions}
          className={rows.oneRow}
          values={draft.weekdays}
          onChange={(weekdays) => change({ weekdays })}
        />
      )}
      {draft.daysMode === 'interval' && (
        <div className={rows.inline}>
          Every
          <div className={rows.number}>
            <NumberInput
              whole
              aria-label="Every how many days"
              value={draft.every}
              onChange={(every) => change({ every })}
            />
          </div>
          days, counted from the start date
        </div>
      )}
    </>
  );
}
