/*
 * Shows one day's heart rate with an hour picker, a line that reads out the chosen hour and, if
 * asked for, the figures and raised stretches. RolledSection owns the selected position:
 * HeartHourPicker sets it, and the read-out looks it up in the same hours and entries that the
 * picker was given. All of this needs a day with an average; without one, NoHeartReadings takes
 * its place.
 */
import { memo, useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import section from '../../ChartSection.module.css';
import { ChartSection } from '../../ChartSection.tsx';
import type { HealthDay, HeartHour } from '../../records.ts';
import { hourLabel, rollingHourToClock } from '../last24Hours.ts';
import { HeartFigures, HeartValue } from './HeartFigures.tsx';
import { HeartHourPicker, hourNotes } from './HeartHourPicker.tsx';
import styles from './heart.module.css';
import { healthEventTitle, type RolledHeartDay, typedEntries } from './heartDay.ts';
import { NoHeartReadings } from './NoHeartReadings.tsx';
import { RaisedStretches } from './RaisedStretches.tsx';
import { RollingHeartDay } from './RollingHeartDay.tsx';

export interface HeartSectionProps {
  day: HealthDay;
  /** Whether to show the figures here; on a wide screen they have a column of their own. */
  figures: boolean;
}

/** A day's heart rate in a large chart, with one hour selected. */
export const HeartSection = memo(function HeartSection({ day, figures }: HeartSectionProps) {
  return (
    <RollingHeartDay day={day} name="Heart rate" guess={360}>
      {(rolled) => <RolledSection day={day} rolled={rolled} figures={figures} />}
    </RollingHeartDay>
  );
});

function RolledSection({ day, rolled, figures }: HeartSectionProps & { rolled: RolledHeartDay }) {
  // A position along the chart from 0 to 23, not a clock hour. Null means that the whole period
  // stands, with nothing read out.
  const [selected, setSelected] = useState<number | null>(null);
  // No hour is selected on a new day. A `key` would rebuild the chart, which is too slow for a drag.
  const [date, setDate] = useState(day.date);
  // Setting state during render makes React render again before the children, so an old hour never
  // appears on the new day. Without the condition the renders would loop.
  if (date !== day.date) {
    setDate(day.date);
    setSelected(null);
  }
  const { startHour } = rolled;
  // Taken from the rolled day, because today's chart may include hours of yesterday that `day`
  // itself doesn't hold.
  const { measures, timezone: zone } = rolled.day;
  // Only a day rolled to the last 24 hours has a startHour, so its presence serves as the test for
  // today.
  const isToday = startHour !== undefined;
  const entries = typedEntries(rolled);

  const readOut = (position: number) => {
    const clockHour = rollingHourToClock(position, startHour);
    // An entry's minute counts from the chart's left edge, as positions do, so minutes 300 to 359
    // belong to position 5.
    const typed = entries
      .filter(({ minute }) => Math.floor(minute / 60) === position)
      .map(({ event }) => `${healthEventTitle(event)} ${formatClockTime(event.started_at, zone)}`);
    return [
      `${hourLabel(clockHour)}–${hourLabel(clockHour + 1)}`,
      ...hourFigures(measures?.heart_rate_hours.find(({ hour }) => hour === position)),
      ...typed,
    ].join(' · ');
  };

  // Null for a past day makes HeartValue show the low and high, rather than that day's last
  // reading as if it were current.
  const latest = isToday ? measures?.heart_rate_latest : null;
  return (
    <ChartSection
      label="Heart rate"
      heading="Heart rate"
      end={<HeartValue measures={measures} latest={latest} zone={zone} />}
    >
      {measures?.heart_rate_avg == null ? (
        <NoHeartReadings />
      ) : (
        <>
          <HeartHourPicker
            measures={measures}
            startHour={startHour}
            entries={entries}
            zone={zone}
            selected={selected}
            onSelect={setSelected}
          />
          <div className={styles.chosen}>
            <p role="status">{selected !== null && readOut(selected)}</p>
            {selected !== null && (
              <Button variant="ghost" size="sm" onClick={() => setSelected(null)}>
                {isToday ? 'Last 24 hours' : 'Whole day'}
              </Button>
            )}
          </div>
          {figures && (
            <>
              <p className={section.line}>{isToday ? 'Last 24 hours' : 'Day’s figures'}</p>
              <HeartFigures measures={measures} />
              {measures.raised.length > 0 && (
                <section aria-label="Watch raised stretches">
                  <RaisedStretches days={[rolled.day]} />
                </section>
              )}
            </>
          )}
        </>
      )}
    </ChartSection>
  );
}

/**
 * A missing hour still yields text, so the status line says that there is no reading instead of
 * giving the time alone.
 */
const hourFigures = (hour: HeartHour | undefined): string[] =>
  hour
    ? [`${hour.avg} bpm`, `Low ${hour.min}`, `high ${hour.max}`, ...hourNotes(hour)]
    : ['No reading'];
