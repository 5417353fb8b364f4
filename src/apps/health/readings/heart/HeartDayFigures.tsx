/*
 * Renders two stacked sections for one day: its figures with the mean while asleep, and under them
 * the stretches marked as raised over seven days. The first goes through RollingHeartDay, so for
 * today it covers the last 24 hours, while the sleeping mean is worked out here from the day as
 * passed in and the one before it. The second waits for its own read, so neither section holds up
 * the other.
 */
import { memo } from 'react';
import { addDays } from '#/ui/dates/dates.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import section from '../../ChartSection.module.css';
import { ChartSection } from '../../ChartSection.tsx';
import { useHealthDay, useHealthDays } from '../../client.ts';
import type { HealthDay } from '../../records.ts';
import { HeartFigures } from './HeartFigures.tsx';
import { heartWhileAsleep } from './heartDay.ts';
import { RaisedStretches } from './RaisedStretches.tsx';
import { RollingHeartDay } from './RollingHeartDay.tsx';

/** The column of figures beside the large chart. */
export const HeartDayFigures = memo(function HeartDayFigures({ day }: { day: HealthDay }) {
  // A night may begin on the evening before, so yesterday's hours are needed too. Until they load,
  // the mean rests on this day's hours alone and may still change.
  const asleep = heartWhileAsleep(day, useHealthDay(addDays(day.date, -1)).data);
  // Six days back plus the day itself make the seven of the note below: for the 10th, the 4th to
  // the 10th.
  const week = useHealthDays(addDays(day.date, -6), day.date);
  return (
    <div className={section.column}>
      <RollingHeartDay day={day} name="Heart figures" guess={160}>
        {({ day: rolled, startHour }) => (
          <ChartSection
            label={startHour === undefined ? "Day's heart figures" : 'Last 24 hours heart figures'}
            heading={startHour === undefined ? 'Day’s figures' : 'Last 24 hours'}
          >
            <HeartFigures measures={rolled.measures} />
            {asleep !== null && (
              <SummaryList items={[{ label: 'While asleep', value: `${asleep} bpm` }]} />
            )}
          </ChartSection>
        )}
      </RollingHeartDay>
      <Loaded
        read={week}
        loading="Loading raised stretches…"
        failed="Could not load raised stretches."
      >
        {({ days }) =>
          days.some(({ measures }) => measures?.raised.length) && (
            <ChartSection
              label="Watch raised stretches"
              heading="Raised while still"
              note="Last 7 days"
            >
              <RaisedStretches days={days} />
            </ChartSection>
          )
        }
      </Loaded>
    </div>
  );
});
