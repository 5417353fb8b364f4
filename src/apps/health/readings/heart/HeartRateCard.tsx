/*
 * Shows a compact heart card with a value, the hour chart and the figures, either alone or
 * embedded in a widget. HeartRateCard only passes the day through RollingHeartDay; RolledCard then
 * takes the measures from the rolled day, and the date and time zone from the original one.
 */
import { useNow } from '#/ui/dates/useNow.ts';
import section from '../../ChartSection.module.css';
import { Muted } from '../../ChartSection.tsx';
import { HealthCard } from '../../HealthCard.tsx';
import type { HealthDay } from '../../records.ts';
import { timeWithDay } from '../../watch/freshness.ts';
import { WatchPermissionPrompt } from '../../watch/WatchPermissionPrompt.tsx';
import { HeartByHourChart } from './HeartByHourChart.tsx';
import { HeartFigures, HeartValue } from './HeartFigures.tsx';
import { hasHeartReadings, type RolledHeartDay } from './heartDay.ts';
import { RollingHeartDay } from './RollingHeartDay.tsx';

export interface HeartRateCardProps {
  day: HealthDay;
  /** In a widget, which already has the name, the link and the prompt. */
  embedded?: boolean;
  chartHeight?: number;
}

export function HeartRateCard(props: HeartRateCardProps) {
  return (
    <RollingHeartDay day={props.day} name="Heart rate" guess={200}>
      {(rolled) => <RolledCard {...props} rolled={rolled} />}
    </RollingHeartDay>
  );
}

function RolledCard({
  day,
  rolled: { day: rolled, startHour },
  embedded = false,
  chartHeight,
}: HeartRateCardProps & { rolled: RolledHeartDay }) {
  const now = useNow();
  // Measures with neither hours nor a latest reading become null here, so that the value, the
  // chart and the notice all follow one test.
  const measures = hasHeartReadings(rolled.measures) ? rolled.measures : null;
  const latest = measures?.heart_rate_latest;
  // A reading more than an hour old (3,600,000 ms) isn't presented as the current rate; the card
  // says when it was read instead. At 15:00, a reading from 13:50 shows its time and one from
  // 14:10 its bpm. With no latest reading, HeartValue falls back to the range.
  const value =
    latest && now - Date.parse(latest.at) > 3_600_000 ? (
      <Muted>read {timeWithDay(latest.at, now, day.timezone)}</Muted>
    ) : (
      <HeartValue measures={measures} latest={latest} zone={day.timezone} />
    );
  // The widget itself shows that there is nothing.
  if (embedded && !measures) return null;
  return (
    <HealthCard
      kind="heartRate"
      name="Heart rate"
      href={embedded ? undefined : `/health/heart?date=${day.date}`}
      hideName={embedded}
      value={measures ? value : '—'}
    >
      {!embedded && <WatchPermissionPrompt kind="heartRate" />}
      {measures ? (
        <>
          <HeartByHourChart measures={measures} startHour={startHour} height={chartHeight} />
          <HeartFigures measures={measures} />
        </>
      ) : (
        <p className={section.line}>No heart rate readings yet.</p>
      )}
    </HealthCard>
  );
}
