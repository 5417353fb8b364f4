import { memo, useDeferredValue } from 'react';
import { addDays, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useMedicineDay } from '../client.ts';
import { DoseRow } from '../doses/DoseRow.tsx';
import { doseKey } from '../doses/doseStates.ts';
import { useDoseActions } from '../doses/useDoseActions.ts';
import { GrowingRows } from './GrowingRows.tsx';
import styles from './list.module.css';

export const RecentDoses = memo(function RecentDoses() {
  const now = useNow();
  const days = Array.from({ length: 7 }, (_day, ago) => addDays(toIsoDate(now), -ago));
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
  const { data, isError, refetch } = useMedicineDay(day);
  // Seven long days are drawn between the frames, and not all before the first.
  const doses = useDeferredValue(data?.doses, null) ?? undefined;
  const actions = useDoseActions();
  if (data?.doses.length === 0) return null;
  const label = formatDayLabel(day);
  return (
    <section aria-label={`Scheduled doses, ${label}`} className={styles.day}>
      <h3>{day === toIsoDate(now) ? 'Today' : label}</h3>
      <Loaded
        read={{ data: doses, isError, refetch }}
        loading="Loading doses…"
        failed="Could not load doses."
      >
        {(all) => (
          <GrowingRows of={all}>
            {(dose) => <DoseRow key={doseKey(dose)} dose={dose} actions={actions} now={now} />}
          </GrowingRows>
        )}
      </Loaded>
    </section>
  );
}
