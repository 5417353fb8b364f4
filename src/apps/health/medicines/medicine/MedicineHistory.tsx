/*
 * Draws a medicine's recent doses as a grid of coloured cells, with a count above and a legend
 * below. The doses of all days are first put in one list, which gives the rows and the count; each
 * cell then looks up its own doses by day and time. A scheduled medicine gets a row for each
 * distinct time, any other kind a single row whose time is null.
 */
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { pillColor } from '../PillIcon.tsx';
import type { DoseStatus, MedicineDose, MedicineWithHistory } from '../records.ts';
import rows from '../rows.module.css';
import styles from './medicine.module.css';

/**
 * 'taken' has to stay first: a medicine that isn't scheduled shows only the first entry.
 */
const legend: [DoseStatus, string][] = [
  ['taken', 'Taken'],
  ['skipped', 'Skipped'],
  ['missed', 'Missed'],
  ['pending', 'Still to come'],
];

/** One row per time of the day, one cell for each of the last 14 days. */
export function MedicineHistory({ medicine }: { medicine: MedicineWithHistory }) {
  const { history } = medicine;
  const isScheduled = medicine.kind === 'scheduled';
  // Doses without a time are dropped for a scheduled medicine, so they get no row and don't count
  // either.
  const doses = history.flatMap((day) => day.doses).filter(({ time }) => !isScheduled || time);
  // The times are sorted as text, which is the order of the day as long as hours have two digits:
  // '08:00' comes before '20:00'. The single null row is there even without doses, so only a
  // scheduled medicine can reach the text for an empty history.
  const times = isScheduled ? [...new Set(doses.map(({ time }) => time))].sort() : [null];
  const counts = historyCounts(doses, isScheduled);
  // Splits off the first dose, so three doses of an unscheduled medicine are one and two more, '3
  // taken'. For a scheduled one the first dose alone decides the words.
  const wordsFor = ([first, ...more]: MedicineDose[]) => {
    if (!first) return 'nothing planned';
    if (!isScheduled) return `${more.length + 1} taken`;
    return first.status === 'pending' ? 'still to come' : first.status;
  };
  return (
    <SectionCard
      label="Last 14 days"
      title="Last 14 days"
      action={<span className={rows.line}>{counts}</span>}
    >
      <div className={rows.stack} style={{ color: pillColor(medicine.color) }}>
        {times.length === 0 ? (
          <p className={rows.line}>Nothing was planned in the last 14 days.</p>
        ) : (
          <div role="img" aria-label={`Last 14 days: ${counts}`} className={styles.grid}>
            {times.map((time) => (
              <div key={time ?? ''}>
                <span className={rows.note}>{time ?? 'Taken'}</span>
                {history.map(({ day, doses: ofDay }) => {
                  // Should several doses share a time, the cell takes its colour from the first.
                  // Without a match the status is undefined and the attribute is left out.
                  const own = ofDay.filter((dose) => dose.time === time);
                  const title = `${formatDayLabel(day)}: ${wordsFor(own)}`;
                  return (
                    <span
                      key={day}
                      className={styles.cell}
                      data-status={own[0]?.status}
                      title={title}
                    />
                  );
                })}
              </div>
            ))}
          </div>
        )}
        <ul className={styles.legend}>
          {legend.slice(0, isScheduled ? undefined : 1).map(([status, word]) => (
            <li key={status}>
              <span className={styles.cell} data-status={status} />
              <span className={rows.note}>{word}</span>
            </li>
          ))}
        </ul>
      </div>
    </SectionCard>
  );
}

/**
 * Pending doses are left out of the total, so that doses still to come don't look missed: 10
 * taken, 2 skipped, 1 missed and 1 pending give '10 of 13 taken'.
 */
function historyCounts(doses: readonly MedicineDose[], isScheduled: boolean): string {
  const taken = doses.filter(({ status }) => status === 'taken').length;
  const answered = doses.filter(({ status }) => status !== 'pending').length;
  return isScheduled ? `${taken} of ${answered} taken` : `${taken} taken`;
}
