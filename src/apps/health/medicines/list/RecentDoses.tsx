/*
 * Lists the doses of the last seven days, today first, and puts the children below. `RecentDoses`
 * starts the reads and decides how many days may show, while each `DayDoses` gets the data of its
 * own day through `useMedicineDay`. Two frame-by-frame counters spread the work: `asked` for the
 * reads and `shown` for the rendered days, which can't get ahead of the first unfinished read.
 */
import { useQueries } from '@tanstack/react-query';
import { memo, type ReactNode } from 'react';
import { addDays, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { medicineDayQuery, useMedicineDay } from '../client.ts';
import { DoseRow } from '../doses/DoseRow.tsx';
import { doseKey } from '../doses/doseStates.ts';
import { useDoseTurns } from '../doses/useDoseTurns.ts';
import rows from '../rows.module.css';
import { GrowingRows } from './GrowingRows.tsx';
import styles from './list.module.css';

/**
 * The past week's doses, followed by `children`. Each day is rendered once all the days above it have
 * loaded, one per frame, in the height that they had last time.
 */
export function RecentDoses({ children }: { children: ReactNode }) {
  const now = useNow();
  const today = toIsoDate(now);
  const { height, contents } = useRoom('Recent doses');
  const asked = useFrameByFrame(7);
  const days = Array.from({ length: asked }, (_day, ago) => addDays(today, -ago));
  const reads = useQueries({ queries: days.map((day) => medicineDayQuery(day)) });
  // `isFetched` is also true after a failed read, so a day that fails doesn't hold back the days
  // below it.
  const waiting = reads.findIndex(({ isFetched }) => !isFetched);
  // If days 0, 1 and 3 have answered but day 2 hasn't, `waiting` is 2 and two days show; day 3
  // waits, as day 2 would push it down later. When nothing is waiting the index is -1, and every
  // asked day may show.
  const shown = useFrameByFrame(waiting < 0 ? asked : waiting);
  // This has to be the same number as in `asked`, or the list would never count as complete. The
  // reserved height is given up once all seven days show and have data. The children may come
  // sooner if a height is known, since their place is then already held.
  const isComplete = shown === 7;
  return (
    <>
      <div
        ref={contents}
        style={{ minHeight: isComplete && reads.every(({ data }) => data) ? undefined : height }}
      >
        <section aria-label="Recent scheduled doses" className={styles.recent}>
          <h2 className={styles.heading}>Last seven days</h2>
          {days.slice(0, shown).map((day) => (
            <DayDoses key={day} day={day} now={now} />
          ))}
        </section>
      </div>
      {reads.some((read) => read.isRefetchError) && (
        <ReadFailure>Could not load doses.</ReadFailure>
      )}
      {(isComplete || height !== undefined) && children}
    </>
  );
}

const DayDoses = memo(function DayDoses({ day, now }: { day: string; now: number }) {
  const { data, isFetched } = useMedicineDay(day);
  const doses = data?.doses;
  const turnDose = useDoseTurns();
  // A day without doses gets no heading. Missing data passes this check, because undefined isn't
  // 0, so a failed day keeps its heading and its failure text.
  if (doses?.length === 0) return null;
  const label = formatDayLabel(day);
  return (
    <section aria-label={`Scheduled doses, ${label}`} className={styles.day}>
      <h3>{day === toIsoDate(now) ? 'Today' : label}</h3>
      {/* A plain text, since the days mostly fail together, and a notice above has already reported it. */}
      {isFetched && !data && <p className={rows.problem}>Could not load doses.</p>}
      {doses && (
        <GrowingRows of={doses}>
          {(dose) => <DoseRow key={doseKey(dose)} dose={dose} onTurn={turnDose} now={now} />}
        </GrowingRows>
      )}
    </section>
  );
});
