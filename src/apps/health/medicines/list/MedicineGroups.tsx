/*
 * Sorts the medicines into sections, in the order of `medicineGroups`, and leaves out the empty
 * ones. The 'As needed' group goes to `AsNeededRows`; in the other groups each medicine is a
 * `MedicineRow` that links to its page. A single read of today supplies both: it tells which
 * medicines are treatments for a flare, and `dosesOf` picks each row's own doses from it. The
 * sections don't wait for that read, so every use of `day` has to cope with undefined.
 */
import { memo, useDeferredValue } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import { useMedicineDay } from '../client.ts';
import { AsNeededRows } from '../doses/AsNeededRows.tsx';
import { type DoseStateEntry, doseStates, doseStateWords } from '../doses/doseStates.ts';
import { PillIcon } from '../PillIcon.tsx';
import { medicinePagePath } from '../paths.ts';
import {
  dosesOf,
  isRunningLow,
  type Medicine,
  type MedicineDose,
  medicineGroup,
  medicineGroups,
} from '../records.ts';
import rows from '../rows.module.css';
import { courseText, scheduleText } from '../scheduleTexts.ts';
import { stockSummary } from '../stock/stockTexts.ts';
import { GrowingRows } from './GrowingRows.tsx';
import styles from './list.module.css';

export interface MedicineGroupsProps {
  medicines: readonly Medicine[];
  steps: readonly number[];
}

export const MedicineGroups = memo(function MedicineGroups({
  medicines,
  steps,
}: MedicineGroupsProps) {
  const now = useNow();
  const today = toIsoDate(now);
  // Deferred, so that a new answer re-renders the rows in the background while more urgent updates
  // go first.
  const day = useDeferredValue(useMedicineDay(today).data);
  // Treatments due today because of a flare are ticked off on the card above.
  const isTreatment = ({ uuid }: Medicine) =>
    day?.flare.some(({ remedy }) => remedy.medicine_uuid === uuid);

  return medicineGroups.map((group) => {
    // Only the 'As needed' group drops treatments: a medicine of another group stays in its
    // section even when a flare calls for it. While `day` is undefined nothing counts as a
    // treatment, so such a medicine can be listed until the day has loaded.
    const members = medicines.filter(
      (medicine) =>
        medicineGroup(medicine) === group && !(group === 'As needed' && isTreatment(medicine)),
    );
    // Checked after the filter, so that a group whose only members are treatments loses its
    // heading too.
    if (members.length === 0) return null;
    // Links the section to its heading, for example `medicines-as-needed`. A space would split
    // `aria-labelledby` into two ids, and `replace` with a string changes just the first one, so a
    // group name may contain one space at most.
    const id = `medicines-${group.toLowerCase().replace(' ', '-')}`;
    return (
      <section key={group} aria-labelledby={id}>
        <h2 id={id} className={styles.heading}>
          {group}
        </h2>
        {group === 'As needed' ? (
          <AsNeededRows medicines={members} logged={day?.as_needed} />
        ) : (
          <GrowingRows of={members}>
            {(medicine) => (
              <li key={medicine.uuid}>
                <MedicineRow
                  medicine={medicine}
                  today={today}
                  entries={doseStates(dosesOf(day?.doses, medicine), now, steps)}
                  logged={dosesOf(day?.as_needed, medicine)}
                />
              </li>
            )}
          </GrowingRows>
        )}
      </section>
    );
  });
});

interface MedicineRowProps {
  medicine: Medicine;
  today: string;
  entries: readonly DoseStateEntry[];
  /** Today's doses without a set time. */
  logged: readonly MedicineDose[];
}

function MedicineRow({ medicine, today, entries, logged }: MedicineRowProps) {
  // False for a paused medicine, which leaves the course line out.
  const course = !medicine.paused && courseText(medicine, today);
  // Takes the last entry as the latest, so `logged` has to run from the oldest dose to the newest.
  // An empty list gives undefined, and the line is left out.
  const lastTaken = logged.at(-1)?.taken_at;
  const { count, note } = stockSummary(medicine);
  // The pips are empty spans inside an image role, so these words are all that a screen reader
  // gets from them. They keep the order of the pips.
  const states = entries.map(({ state }) => doseStateWords[state]).join(', ');
  return (
    <Link
      to={medicinePagePath(medicine.uuid)}
      className={rows.pressable}
      inert={isUnsaved(medicine.uuid)}
    >
      <PillIcon form={medicine.form} color={medicine.color} />
      <span className={rows.words}>
        <span className={styles.title}>
          <span className={rows.name}>{medicine.name}</span>{' '}
          {medicine.strength && <span className={rows.note}>{medicine.strength}</span>}
          {entries.length > 0 && (
            <span role="img" aria-label={`Current day: ${states}`} className={styles.pips}>
              {entries.map(({ key, state }) => (
                <span key={key} data-state={state} />
              ))}
            </span>
          )}
        </span>
        <span className={rows.note}>{scheduleText(medicine)}</span>
        {course && <span className={rows.note}>{course}</span>}
        {lastTaken && (
          <span className={rows.note}>Taken today at {formatClockTime(lastTaken)}</span>
        )}
      </span>
      <span className={styles.stock}>
        <span className={note ? rows.name : rows.note}>{count}</span>{' '}
        {note && (
          <span className={classes(rows.note, isRunningLow(medicine) && rows.warning)}>{note}</span>
        )}
      </span>
    </Link>
  );
}
