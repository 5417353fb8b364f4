import { memo, useDeferredValue } from 'react';
import { addDays, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { useMedicineDay } from '../client.ts';
import { DoseRow } from '../doses/DoseRow.tsx';
import { doseKey } from '../doses/doseStates.ts';
import { useDoseActions } from '../doses/useDoseActions.ts';
import rows from '../rows.module.css';
import { GrowingRows } from './GrowingRows.tsx';
import styles from './list.module.css';

export const RecentDoses = memo(function RecentDoses() {
  const now = useNow();
  const length = useFrameByFrame(7);
  const days = Array.from({ length }, (_day, ago) => addDays(toIsoDate(now), -ago));
  return (
    <section aria-label="Recent scheduled doses" className={styles.recent}>
      <h2 className={styles.heading}>Last seven days</h2>
      {days.map((day) => (
        <DayDoses key={day} day={day} now={now} />
      ))}
    </section>
  );
});

function DayDoses({ day, now }: { day: string; now: number }) {
  const { data, isError } = useMedicineDay(day);
  // Seven long days are drawn between the frames, and not all before the first.
  const doses = useDeferredValue(data?.doses, null);
  const actions = useDoseActions();
  if (data?.doses.length === 0) return null;
  const label = formatDayLabel(day);
  return (
    <section aria-label={`Scheduled doses, ${label}`} className={styles.day}>
      <h3>{day === toIsoDate(now) ? 'Today' : label}</h3>
      {/* Said quietly: the days mostly fail together, under a notice that has said it already. */}
      {isError && <p className={rows.problem}>Could not load doses.</p>}
      {doses ? (
        <GrowingRows of={doses}>
          {(dose) => <DoseRow key={doseKey(dose)} dose={dose} actions={actions} now={now} />}
        </GrowingRows>
      ) : (
        !isError && <p className={rows.note}>Loading doses…</p>
      )}
    </section>
  );
}
