/*
 * Shows the steps of the chosen day beside those of the last fourteen days. ReadingPage hands over
 * the day, while a separate query reads the fourteen days that end today, whichever day is chosen.
 * From that query come the bars, the week's summary and the week's exercise sessions. The usual
 * day is worked out once from it and shared by the progress bar, the chart's reference line and
 * the summary, so the three agree.
 */
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { addDays, formatClockTime, formatDayLabel } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useDateParam, useSetDateParam } from '#/ui/frame/dateParam.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import section from '../../ChartSection.module.css';
import { ChartSection, Muted } from '../../ChartSection.tsx';
import { useHealthDays } from '../../client.ts';
import { DayValueBars } from '../../DayValueBars.tsx';
import { FadesWhileOld } from '../../FadesWhileOld.tsx';
import { countText } from '../../figures.ts';
import { HealthTypeLabel } from '../../HealthTypeLabel.tsx';
import type { HealthDay } from '../../records.ts';
import { NoReading } from '../NoReading.tsx';
import { ReadingPage } from '../ReadingPage.tsx';
import { StepsByHourChart } from './StepsByHourChart.tsx';
import { StepsProgress } from './StepsProgress.tsx';
import { shortStepsText, usualSteps } from './steps.ts';
import { useStepsLast24Hours } from './useStepsLast24Hours.ts';

export function StepsPage() {
  return <ReadingPage kind="steps">{(day) => <StepsSection day={day} />}</ReadingPage>;
}

/**
 * Null stands both for a day without measures and for measures without a count, so a missing day
 * stays distinct from a day of 0 steps.
 */
const stepsOf = (day: HealthDay) => day.measures?.steps ?? null;
const countOrDash = (count: number | null) => (count === null ? '—' : countText(count));

function StepsSection({ day }: { day: HealthDay }) {
  const today = useToday();
  const wide = useWideScreen();
  // Both ends count, so -13 gives fourteen days: for 2026-03-14 the first is 2026-03-01.
  const recent = useHealthDays(addDays(today, -13), today);
  const rolled = useStepsLast24Hours(day);
  const choosing = { selected: useDateParam(), onSelect: useSetDateParam() };
  // Empty until the days have been read; the usual day and the sessions below then have nothing to
  // show.
  const week = recent.data?.days.slice(-7) ?? [];
  // The seventh day of a complete week is today, whose count is still growing, so it is left out.
  // Counts of 4000, null, 6000, 9000, null and null leave three known ones and a usual day of
  // 6000.
  const usual = usualSteps(week.slice(0, 6).map(stepsOf));
  const steps = stepsOf(day);
  return (
    <section className={section.mainAndSide} aria-label="Day's steps">
      <div className={section.column}>
        {rolled.hours.length > 0 && (
          <FadesWhileOld date={day.date}>
            <ChartSection heading={<HealthTypeLabel type="steps">Steps by hour</HealthTypeLabel>}>
              <StepsByHourChart {...rolled} expanded />
            </ChartSection>
          </FadesWhileOld>
        )}
        <ChartSection
          heading="Last fourteen days"
          end={<FadesWhileOld date={day.date}>{countOrDash(steps)}</FadesWhileOld>}
        >
          <FadesWhileOld date={day.date}>
            {steps === null && (
              <NoReading isFirst={recent.data?.days.every((one) => stepsOf(one) === null) ?? false}>
                No steps recorded for this day
              </NoReading>
            )}
            <StepsProgress steps={steps} usual={usual} />
          </FadesWhileOld>
          <Loaded
            read={recent}
            loading="Loading recent readings…"
            failed="Could not load recent readings."
          >
            {({ days }) => (
              <DayValueBars
                days={days.map((one) => ({ date: one.date, value: stepsOf(one) }))}
                label="Steps over fourteen days"
                unit="steps"
                format={countText}
                valueLabel={shortStepsText}
                reference={usual}
                referenceLabel="usual"
                {...choosing}
              />
            )}
          </Loaded>
        </ChartSection>
      </div>
      <div className={section.column}>
        {wide && recent.data && <ThisWeek week={week} usual={usual} />}
        <WeekSessions week={week} zone={day.timezone} />
      </div>
    </section>
  );
}

function ThisWeek({ week, usual }: { week: HealthDay[]; usual: number | null }) {
  // An empty array adds nothing to the result, so days without a count drop out, while a count of
  // 0 stays and is a recorded day.
  const counts = week.flatMap((day) => stepsOf(day) ?? []);
  // The figures are computed before this is asked. With no counts the sum is 0 and Math.max() is
  // -Infinity, and the dash replaces both.
  const known = (figure: number) => countOrDash(counts.length > 0 ? figure : null);
  return (
    <ChartSection label="This week" heading="This week">
      <SummaryList
        items={[
          { label: 'Total', value: known(counts.reduce((sum, count) => sum + count, 0)) },
          { label: 'Most in a day', value: known(Math.max(...counts)) },
          { label: 'Usual day', value: countOrDash(usual) },
          { label: 'Days recorded', value: `${counts.length} of 7` },
        ]}
      />
    </ChartSection>
  );
}

function WeekSessions({ week, zone }: { week: HealthDay[]; zone: string }) {
  // A session takes the date of the day that lists it, so its label follows the server's division
  // into days and is not derived from its start.
  const sessions = week.flatMap(({ date, measures }) =>
    (measures?.exercise_sessions ?? []).map((session) => ({ ...session, date })),
  );
  // Also the case while the week is still being read, as this stands outside Loaded.
  if (sessions.length === 0) return null;
  return (
    <ChartSection label="Exercise your watch recorded" heading="Exercise your watch recorded">
      <ul className={section.list}>
        {sessions.map(({ external_id, date, started_at, kind, minutes }) => (
          <li key={external_id}>
            <strong>
              {formatDayLabel(date)} · {formatClockTime(started_at, zone)}
            </strong>{' '}
            <Muted>
              {kind} · <DurationText minutes={minutes} />
            </Muted>
          </li>
        ))}
      </ul>
    </ChartSection>
  );
}
