/*
 * Draws seven marks for one dose time, one for each day ending with the dose's own day. The
 * medicine's history is read by uuid and handed on deferred, and until it is there a paragraph
 * with the same class takes the strip's place. `Marks` then matches each day's dose by its time.
 */
import { memo, useDeferredValue } from 'react';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { addDays, formatDayLabel } from '#/ui/dates/dates.ts';
import { useMedicine } from '../client.ts';
import type { MedicineDose, MedicineWithHistory } from '../records.ts';
import styles from './doses.module.css';

/** The status of the dose at this time of day, on each of the seven days up to this one. */
export const SevenDayStrip = memo(function SevenDayStrip({ dose }: { dose: MedicineDose }) {
  const { data, isFetched } = useMedicine(dose.medicine.uuid);
  // The answers for all medicines arrive at once.
  const history = useDeferredValue(data?.history, null);
  if (history) return <Marks dose={dose} history={history} />;
  // The paragraph is empty while the first read is under way. The failure text needs a finished
  // fetch that left no data, so a failed refetch doesn't replace marks that are already there.
  return <p className={styles.strip}>{isFetched && !data && 'Could not load dose history.'}</p>;
});

type MarksProps = { dose: MedicineDose } & Pick<MedicineWithHistory, 'history'>;

const Marks = memo(function Marks({ dose, history }: MarksProps) {
  // The dose's own day uses the `dose` prop instead of the history. Past days match on the exact
  // time, so a dose that was moved from 08:00 to 09:00 has no match on the days before the move.
  const markOf = (day: string) => {
    const found =
      day === dose.day
        ? dose
        : history.find((past) => past.day === day)?.doses.find(({ time }) => time === dose.time);
    if (!found) return 'not planned';
    if (found.status === 'taken') return 'taken';
    // `found === dose` holds just for the dose's own day, where a pending dose can still be taken.
    // A pending dose of a past day counts as missed, and so does a skipped one on any day.
    return found === dose && found.status === 'pending' ? 'still to take' : 'missed';
  };
  return (
    <fieldset
      className={styles.strip}
      aria-label={`${dose.medicine.name}, ${dose.time}, last seven days`}
    >
      {daysFrom(addDays(dose.day, -6), 7).map((day) => {
        const mark = markOf(day);
        const label = `${formatDayLabel(day)}: ${mark}`;
        return <span key={day} role="img" aria-label={label} title={label} data-mark={mark} />;
      })}
    </fieldset>
  );
});
