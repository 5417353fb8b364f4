/*
 * Shows a day's step count against the usual of the six days before it. The week is assembled
 * first, because both the usual and the small weekly chart come from it. Screen width and the
 * presence of hourly data then choose between three layouts: hourly bars, a large count with the
 * exercise sessions, or the week.
 */
import { daysFrom } from '#/ui/dates/calendar.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { addDays, formatClockTime, formatDayLabel } from '#/ui/dates/dates.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import section from '../../ChartSection.module.css';
import { Muted } from '../../ChartSection.tsx';
import drawing from '../../Drawing.module.css';
import { Drawing } from '../../Drawing.tsx';
import { countText } from '../../figures.ts';
import { HealthCard } from '../../HealthCard.tsx';
import type { WatchExerciseSession } from '../../records.ts';
import type { WatchDay } from '../../watch/records.ts';
import { WatchPermissionPrompt } from '../../watch/WatchPermissionPrompt.tsx';
import { StepsByHourChart } from './StepsByHourChart.tsx';
import { StepsProgress } from './StepsProgress.tsx';
import styles from './steps.module.css';
import { usualSteps } from './steps.ts';
import type { StepHours } from './useStepsLast24Hours.ts';

export interface StepsCardProps {
  date: string;
  steps: number | null;
  days: readonly WatchDay[];
  exercise: readonly WatchExerciseSession[];
  rolled: StepHours;
}

/** A day's steps compared with the usual day: by hour on a wide screen, else within their week. */
export function StepsCard({ date, steps, days, exercise, rolled }: StepsCardProps) {
  const wide = useWideScreen();
  // Seven days ending with `date`. The day's own count comes from `steps` rather than from `days`,
  // so the chart agrees with the headline. A day without a record becomes null, not 0, because 0
  // counts as a reading.
  const week = daysFrom(addDays(date, -6), 7).map((one) => ({
    date: one,
    steps: one === date ? steps : (days.find(({ day }) => day === one)?.steps ?? null),
  }));
  // The day itself is left out, so an unfinished count can't lower the usual it is compared with.
  const usual = usualSteps(week.slice(0, 6).map((day) => day.steps));
  const hourly = wide && rolled.hours.length > 0;
  // A wide card without hourly data has room for the large count. The check for null also lets
  // `steps` be used as a number wherever this is true.
  const isLarge = wide && !hourly && steps !== null;
  // False when either number is unknown, and then no comparison is rendered.
  const ofUsual =
    steps !== null && usual !== null && `${hourly ? 'of' : 'of your usual'} ${countText(usual)}`;
  const value = (
    <>
      {steps === null ? '—' : countText(steps)} {ofUsual && <Muted>{ofUsual}</Muted>}
    </>
  );
  return (
    <HealthCard
      kind="steps"
      name="Steps"
      href={`/exercise/steps?date=${date}`}
      value={isLarge ? undefined : value}
    >
      <WatchPermissionPrompt kind="steps" />
      {isLarge && (
        <div>
          <strong className={styles.count}>{countText(steps)}</strong>
          {ofUsual && <p className={section.line}>{ofUsual}</p>}
        </div>
      )}
      <StepsProgress steps={steps} usual={usual} />
      {hourly && <StepsByHourChart {...rolled} />}
      {isLarge &&
        exercise.map(({ external_id, kind, started_at, minutes }) => (
          <p key={external_id} className={section.line}>
            {kind} · {formatClockTime(started_at)} · <DurationText minutes={minutes} />
          </p>
        ))}
      {!wide && steps !== null && <WeekOfSteps week={week} usual={usual} />}
    </HealthCard>
  );
}

interface WeekOfStepsProps {
  week: { date: string; steps: number | null }[];
  usual: number | null;
}

function WeekOfSteps({ week, usual }: WeekOfStepsProps) {
  // Includes the usual so that its dashed line stays inside the plot even when every day was below
  // it. The 1 prevents a division by zero.
  const top = Math.max(1, usual ?? 0, ...week.map(({ steps }) => steps ?? 0));
  const line = usual === null ? '' : `; dashed line: usual ${countText(usual)} steps`;
  const spoken = week.map(
    ({ date, steps }) =>
      `${formatDayLabel(date)}: ${steps === null ? 'no reading' : `${countText(steps)} steps`}`,
  );
  return (
    <Drawing width={300} height={104} label={`Steps over seven days${line}. ${spoken.join('; ')}`}>
      {week.map(({ date, steps }, index) => {
        const x = 12 + index * 42;
        // Bars stand on y = 80 and reach at most 64 up. With a top of 10,000, 5,000 steps are 32
        // tall and begin at 48. A count of 0 keeps a stub of 2, distinct from the short dash that
        // marks a missing reading.
        const tall = Math.max(2, ((steps ?? 0) / top) * 64);
        // The week ends with the card's own day, which is drawn in full strength.
        const isOwn = index === week.length - 1;
        return (
          <g key={date}>
            {steps === null ? (
              <path d={`M${x + 8} 80h8`} stroke={colorTokens.fgMuted} />
            ) : (
              <rect
                x={x}
                y={80 - tall}
                width={24}
                height={tall}
                rx={3}
                fill={colorTokens.primary}
                opacity={isOwn ? 1 : 0.45}
              />
            )}
            <text
              x={x + 12}
              y={100}
              textAnchor="middle"
              className={isOwn ? drawing.marked : undefined}
            >
              {formatDayLabel(date)[0]}
            </text>
          </g>
        );
      })}
      {usual !== null && (
        <path className={drawing.dashed} d={`M4 ${80 - (usual / top) * 64}H296`} />
      )}
    </Drawing>
  );
}
