/*
 * Shows today's card: the scheduled doses by time, then the treatments for a flare, with the phone
 * reminder warning above it. `MedicinesToday` takes the time once and uses it both to choose the
 * day to read and for the dose rows, so the two can't disagree about the date. `MedicinesCard` is
 * rendered only with a loaded day.
 */
import { Check } from 'lucide-react';
import { memo } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { HealthCard } from '../../HealthCard.tsx';
import { TreatmentsBySymptom } from '../../remedies/TreatmentsBySymptom.tsx';
import { useMedicineDay } from '../client.ts';
import { CompactDoseRow } from '../doses/DoseRow.tsx';
import { byTime, doseKey } from '../doses/doseStates.ts';
import { useDoseTurns } from '../doses/useDoseTurns.ts';
import type { MedicineDay } from '../records.ts';
import { PhoneReminderWarning } from '../reminders/PhoneReminderWarning.tsx';
import rows from '../rows.module.css';
import { GrowingRows } from './GrowingRows.tsx';
import styles from './list.module.css';

export const MedicinesToday = memo(function MedicinesToday() {
  // When `now` passes midnight, `toIsoDate` gives the next date and the card reads that day
  // instead.
  const now = useNow();
  return (
    <>
      <PhoneReminderWarning />
      <Loaded
        read={useMedicineDay(toIsoDate(now))}
        loading="Loading doses…"
        failed="Could not load medicines."
        canRetry
        guess={300}
      >
        {(day) => (
          <div className={styles.card}>
            <MedicinesCard day={day} now={now} />
          </div>
        )}
      </Loaded>
    </>
  );
});

function MedicinesCard({ day: { doses, flare }, now }: { day: MedicineDay; now: number }) {
  const turnDose = useDoseTurns();
  // `every` is true for an empty list, so without the length check a day with no doses would get
  // the check mark. Three taken doses and one skipped give no mark, and flare treatments don't
  // count towards it.
  const isDone = doses.length > 0 && doses.every(({ status }) => status === 'taken');
  const done = (
    <Check size={18} className={rows.good} role="img" aria-label="Every scheduled dose taken" />
  );
  return (
    <HealthCard kind="medicine" name="Medicines" href="/medicine" value={isDone ? done : null}>
      {doses.length + flare.length === 0 && <p className={rows.line}>No scheduled doses.</p>}
      {doses.length > 0 && (
        <GrowingRows of={byTime(doses)}>
          {(dose) => (
            <CompactDoseRow key={doseKey(dose)} dose={dose} onTurn={turnDose} now={now} withStrip />
          )}
        </GrowingRows>
      )}
      <TreatmentsBySymptom items={flare} />
    </HealthCard>
  );
}
