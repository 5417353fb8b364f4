/*
 * Draws scheduled doses as list items with a switch, in a fuller form for the list of a day and a
 * compact one for today. Both derive their wording and lateness from the dose and `now` while
 * rendering. The switch takes its position from the dose's status and passes a change to `onTurn`,
 * so a row keeps no copy of whether the dose was taken. The fuller row is memoized with a
 * comparison of its own, which has to be kept in step with what that row shows.
 */
import { memo, useState } from 'react';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { formatClockTime, minutesBetween, toIsoDate } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Switch } from '#/ui/kit/Switch.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { doseAmountText } from '../amounts.ts';
import type { MedicineDose } from '../records.ts';
import rows from '../rows.module.css';
import { momentOf, previousDoseNote } from './doseStates.ts';
import styles from './doses.module.css';
import { SevenDayStrip } from './SevenDayStrip.tsx';
import type { TurnDose } from './useDoseTurns.ts';

export interface DoseRowProps {
  dose: MedicineDose;
  /**
   * Should keep its identity between renders: a new function makes each memoized row render again.
   */
  onTurn: TurnDose;
  now: number;
}

/** One dose in the list of a day. */
export const DoseRow = memo(function DoseRow({ dose, onTurn, now }: DoseRowProps) {
  const { status, day, time, taken_at } = dose;
  const label = nameWithStrength(dose.medicine);
  // A dose without a time is due at `now`, and so is never shown as overdue.
  const due = time ? momentOf(day, time) : now;
  // Depends on the date of `now`, not on its time of day; `looksTheSame` relies on that.
  const note = previousDoseNote(dose, toIsoDate(now));
  // Its line stays when an earlier dose is ticked, and with it the switches below.
  const [hasLine, setHasLine] = useState(note !== null);
  // Setting state while rendering makes React render this row again at once. The check of
  // `hasLine` ends that after one round, and since nothing sets it back to false, a vanished note
  // leaves a blank line of the same height.
  if (note && !hasLine) setHasLine(true);
  return (
    <li className={rows.row}>
      <span className={rows.words}>
        <span className={rows.name}>{label}</span>
        {status === 'taken' ? (
          <span className={rows.note}>Taken at {taken_at ? formatClockTime(taken_at) : time}</span>
        ) : (
          <span className={classes(rows.note, due < now && rows.warning)}>
            Due at {time}
            {due < now && (
              <>
                {' · '}
                <DurationText minutes={minutesBetween(due, now)} /> ago
              </>
            )}
          </span>
        )}
        {hasLine && <span className={rows.note}>{note ?? '\u00a0'}</span>}
      </span>
      <DoseSwitch label={`${label}, ${time}`} dose={dose} onTurn={onTurn} />
    </li>
  );
}, looksTheSame);

/** A week has hundreds of taken doses, and within a day the time changes none of them. */
function looksTheSame(before: DoseRowProps, after: DoseRowProps): boolean {
  // Compared by identity, so a changed dose has to arrive as a new object; one altered in place
  // would not be drawn again.
  if (before.dose !== after.dose || before.onTurn !== after.onTurn) return false;
  if (before.now === after.now) return true;
  // An open dose has to follow the clock, because its "ago" text and its warning depend on it. A
  // taken one is drawn again only when the date changes, for the sake of the note on the previous
  // dose.
  return after.dose.status === 'taken' && toIsoDate(before.now) === toIsoDate(after.now);
}

export interface CompactDoseRowProps extends DoseRowProps {
  withStrip?: boolean;
  /** It needs taking now. */
  urgent?: boolean;
}

/** One dose of today, on the card and in the widget. */
export function CompactDoseRow({ dose, onTurn, now, withStrip, urgent }: CompactDoseRowProps) {
  const { medicine, status, day, time, taken_at } = dose;
  const isTaken = status === 'taken';
  const isSkipped = status === 'skipped';
  // A skipped dose is no longer awaited, so it is not late however long ago it was due.
  const isLate = !isTaken && !isSkipped && time !== null && momentOf(day, time) < now;
  // A taken dose shows when it was taken, and falls back to its scheduled time if that instant is
  // not known.
  const shownTime = isTaken && taken_at ? formatClockTime(taken_at) : time;
  // "2 tablets · 800 mg" becomes "2 tablets" and "800 mg", so that the strength can be kept
  // unbroken. If the strength can't be multiplied, there is no separator and `strength` is
  // undefined.
  const [count, strength] = doseAmountText(dose.amount, medicine).split(' · ');
  // Spoken as part of the switch's label, since lateness is otherwise shown only by style. It is
  // not used for a taken dose.
  const standing = isSkipped ? 'skipped, was due' : isLate ? 'late, was due' : 'due';
  return (
    <li className={classes(rows.row, urgent && styles.urgent)}>
      <div className={rows.words}>
        <span className={styles.what}>
          <strong className={rows.name}>{medicine.name}</strong>{' '}
          <span className={rows.note}>
            {count}
            {strength && (
              <>
                {' · '}
                <span className={styles.unbroken}>{strength}</span>
              </>
            )}
          </span>
        </span>
        {withStrip && <SevenDayStrip dose={dose} />}
      </div>
      <span className={classes(styles.time, isTaken && rows.good, isLate && rows.warning)}>
        {shownTime}
        {isSkipped && ' · Skipped'}
      </span>
      <DoseSwitch
        label={`${medicine.name}, ${isTaken ? 'taken' : standing} at ${shownTime}`}
        late={isLate}
        dose={dose}
        onTurn={onTurn}
      />
    </li>
  );
}

interface DoseSwitchProps extends Omit<DoseRowProps, 'now'> {
  label: string;
  late?: boolean;
}

/**
 * A skipped dose is shown as off, just like a pending one; switching it on reports it as taken.
 */
function DoseSwitch({ label, late, dose, onTurn }: DoseSwitchProps) {
  return (
    <Switch
      label={label}
      className={late ? styles.lateSwitch : undefined}
      checked={dose.status === 'taken'}
      onChange={(on) => onTurn(dose, on)}
    />
  );
}
