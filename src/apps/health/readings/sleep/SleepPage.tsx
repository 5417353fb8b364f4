/*
 * Shows the sleep of the chosen day beside the nights leading up to today. The day comes from the
 * page frame, while the recent nights are read here and stay tied to today whichever date is
 * selected. One range of fourteen days feeds the bars and the usual figures, and seven single-day
 * reads add the naps to the chart of nights. Both charts read and set the same date parameter, so
 * a choice in either changes the whole page.
 */
import { useQueries } from '@tanstack/react-query';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { minutesToClock } from '#/ui/dates/clock.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { addDays, formatClockTime, formatMinutes, minutesBetween } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useDateParam, useSetDateParam } from '#/ui/frame/dateParam.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import section from '../../ChartSection.module.css';
import { ChartSection } from '../../ChartSection.tsx';
import { healthDayQuery, useHealthDays } from '../../client.ts';
import { DayValueBars } from '../../DayValueBars.tsx';
import { FadesWhileOld } from '../../FadesWhileOld.tsx';
import type { HealthDay, SleepNight } from '../../records.ts';
import { NoReading } from '../NoReading.tsx';
import { ReadingPage } from '../ReadingPage.tsx';
import { sleepStageColors, type UsualNight, usualNight } from './nights.ts';
import { RecentNightsChart } from './RecentNightsChart.tsx';
import { SleepNightBar } from './SleepNightBar.tsx';
import styles from './sleep.module.css';

export function SleepPage() {
  return <ReadingPage kind="sleep">{(day) => <SleepSection day={day} />}</ReadingPage>;
}

/**
 * Shared by both charts, since both depend on the read of recent days.
 */
const recentTexts = { loading: 'Loading recent nights…', failed: 'Could not load recent nights.' };

function SleepSection({ day }: { day: HealthDay }) {
  const today = useToday();
  const wide = useWideScreen();
  const recent = useHealthDays(addDays(today, -13), today);
  // A range of days may be read without their events, and so without naps.
  const whole = useQueries({ queries: daysFrom(addDays(today, -6), 7).map(healthDayQuery) });
  // `isFetched` also becomes true after a failed read, so one failing day can't keep the chart
  // loading for good. Until all seven have been tried, the chart gets no data, which avoids
  // showing nights first and adding naps later.
  const isWhole = whole.every(({ isFetched }) => isFetched);
  // Falls back to the day from the range, whose night can still be drawn when the single read
  // failed.
  const wholeDay = (one: HealthDay) =>
    whole.find(({ data }) => data?.date === one.date)?.data ?? one;
  const choosing = { selected: useDateParam(), onSelect: useSetDateParam() };
  // Based on the fourteen days up to today, even when an older day is open, but with clock times
  // in that day's zone. Without data it is null and the section of usual figures is left out.
  const usual = usualNight(recent.data?.days ?? [], day.timezone);
  // When this is absent, `isFirst` is true only if the loaded range has no night at all; while the
  // range is loading it stays false.
  const night = day.totals.sleep;
  return (
    <div className={section.columns}>
      <div className={section.column}>
        <FadesWhileOld date={day.date}>
          {night ? (
            <ChartSection
              label="Night's sleep"
              heading={day.date === today ? 'Last night' : 'Night’s sleep'}
              end={<DurationText minutes={night.asleep_minutes} />}
            >
              <SleepNightBar night={night} zone={day.timezone} wide={wide} />
              <SleepStageBars night={night} />
              <NightFigures night={night} zone={day.timezone} />
            </ChartSection>
          ) : (
            <NoReading isFirst={recent.data?.days.every(({ totals }) => !totals.sleep) ?? false}>
              No sleep reading
            </NoReading>
          )}
        </FadesWhileOld>
        <ChartSection heading="Recent nights" note="When you slept">
          <Loaded read={{ ...recent, data: isWhole ? recent.data : undefined }} {...recentTexts}>
            {({ days }) => <RecentNightsChart days={days.slice(-7).map(wholeDay)} {...choosing} />}
          </Loaded>
        </ChartSection>
      </div>
      {wide && (
        <div className={section.column}>
          <ChartSection heading="Hours asleep, last fourteen nights">
            <Loaded read={recent} {...recentTexts}>
              {({ days }) => (
                <DayValueBars
                  days={days.map(({ date, totals }) => ({
                    date,
                    value: totals.sleep?.asleep_minutes ?? null,
                  }))}
                  label="Hours asleep over fourteen nights"
                  unit="asleep"
                  format={formatMinutes}
                  durationValues
                  {...choosing}
                />
              )}
            </Loaded>
          </ChartSection>
          {usual && <YourUsual usual={usual} />}
        </div>
      )}
    </div>
  );
}

function SleepStageBars({ night }: { night: SleepNight }) {
  // A night may come without stage totals, and then the list is left out rather than shown as
  // zeros.
  const { stages } = night.details;
  if (!stages) return null;
  // The first three come from the stage totals, but the awake time comes from the night itself,
  // the same value that the figures below the bars show.
  const rows = [
    { name: 'Deep', minutes: stages.deep_minutes, background: sleepStageColors.deep },
    { name: 'REM', minutes: stages.rem_minutes, background: sleepStageColors.rem },
    { name: 'Light', minutes: stages.light_minutes, background: sleepStageColors.light },
    { name: 'Awake', minutes: night.awake_minutes, background: sleepStageColors.awake },
  ];
  // Bars are relative to the longest stage, not to the night: with 240 light minutes as the
  // longest, 60 deep minutes fill 25%. The 1 prevents 0 / 0 when every stage is zero.
  const longest = Math.max(1, ...rows.map(({ minutes }) => minutes));
  return (
    <ul className={styles.stages}>
      {rows.map(({ name, minutes, background }) => (
        <li key={name}>
          {name}
          <span
            className={styles.stage}
            style={{ width: `${(minutes / longest) * 100}%`, background }}
          />
          <DurationText minutes={minutes} />
        </li>
      ))}
    </ul>
  );
}

function NightFigures({ night, zone }: { night: SleepNight; zone: string }) {
  // The whole span between the two clock times, waking included: 23:00 to 07:00 is 480 minutes
  // however much of it was slept.
  const inBed = minutesBetween(night.started_at, night.ended_at);
  return (
    <SummaryList
      items={[
        { label: 'Fell asleep', value: formatClockTime(night.started_at, zone) },
        { label: 'Got up', value: formatClockTime(night.ended_at, zone) },
        { label: 'Time awake', value: <DurationText minutes={night.awake_minutes} /> },
        { label: 'Time in bed', value: <DurationText minutes={inBed} /> },
      ]}
    />
  );
}

function YourUsual({ usual }: { usual: UsualNight }) {
  // `usual.start` can be negative, such as -30 for 23:30, so its formatter must accept minutes
  // before midnight. The medians may draw on all fourteen days, while `recorded` counts only the
  // last seven, hence the "of 7".
  return (
    <ChartSection label="Your usual" heading="Your usual">
      <SummaryList
        items={[
          { label: 'Asleep', value: <DurationText minutes={usual.asleep} /> },
          { label: 'Falls asleep', value: minutesToClock(usual.start) },
          { label: 'Gets up', value: minutesToClock(usual.end) },
          { label: 'Nights recorded', value: `${usual.recorded} of 7` },
        ]}
      />
    </ChartSection>
  );
}
