/*
 * Lays out switches as rows with words beside them, and builds the two reminder switches of a
 * medicine from such rows.
 */
import { Switch, type SwitchProps } from '#/ui/kit/Switch.tsx';
import type { MedicineFields } from './records.ts';
import rows from './rows.module.css';

/** A switch with its name and, below that, what it does. */
export function SwitchRow({ note, ...control }: SwitchProps & { note?: string | undefined }) {
  // `control` still contains the label, so the same text is drawn in the row and passed to the
  // `Switch`.
  return (
    <div className={rows.row}>
      <span className={rows.words}>
        <span className={rows.name}>{control.label}</span>
        {note && <span className={rows.note}>{note}</span>}
      </span>
      <Switch {...control} />
    </div>
  );
}

export interface ReminderSwitchesProps {
  reminders: MedicineFields['reminders'];
  /**
   * Receives only the switch that was turned, such as `{ snooze: true }`; the caller has to merge
   * it with the other.
   */
  onChange: (turned: Partial<MedicineFields['reminders']>) => void;
}

/**
 * Holds no state: a switch moves only once the caller passes the changed `reminders` back.
 */
export function ReminderSwitches({ reminders, onChange }: ReminderSwitchesProps) {
  return (
    <div className={rows.list}>
      <SwitchRow
        label="Snooze"
        note="The phone repeats the reminder and offers Snooze."
        checked={reminders.snooze}
        onChange={(snooze) => onChange({ snooze })}
      />
      <SwitchRow
        label="Last call"
        note="The last repeat rings as an alarm. Off: it is an ordinary reminder."
        checked={reminders.last_call}
        onChange={(last_call) => onChange({ last_call })}
      />
    </div>
  );
}
