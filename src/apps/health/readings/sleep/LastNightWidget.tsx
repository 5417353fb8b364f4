/*
 * Shows last night on a card: time asleep, a stage bar and the two clock times, or a line saying
 * there is no reading. Today's record supplies the night, and the fourteen days up to today supply
 * the usual it is compared with. The card waits for both reads.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { addDays, formatClockTime } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { WarningLinkRow } from '#/ui/widgets/WarningLinkRow.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import section from '../../ChartSection.module.css';
import { useHealthDay, useHealthDays } from '../../client.ts';
import { isShortNight, usualNight } from './nights.ts';
import { SleepNightBar } from './SleepNightBar.tsx';
import styles from './sleep.module.css';

export function LastNightWidget({ app }: { app: AppEntry }) {
  const today = useToday();
  const day = useHealthDay(today);
  // Today is within the range, so last night counts towards the usual it is measured against.
  const recent = useHealthDays(addDays(today, -13), today);
  const zone = day.data?.timezone;
  const night = day.data?.totals.sleep;
  // While the range is absent the empty list gives null, as do fewer than three nights, and no
  // warning appears. With a usual of 450 minutes, the warning starts at 360 or less.
  const usual = usualNight(recent.data?.days ?? [], zone);
  // The link to connect a watch needs `day.data`, so that a day still loading isn't taken for one
  // without sleep.
  return (
    <WidgetCard
      app={app}
      loading={day.isPending || recent.isPending}
      failed={day.isLoadingError || recent.isLoadingError}
      actions={
        day.data && !night && <WidgetLink to="/profile/health">Connect your watch</WidgetLink>
      }
    >
      {night && usual && isShortNight(night, usual) && (
        <WarningLinkRow
          title="Short night"
          to="/sleep"
          detail={
            <>
              <DurationText minutes={night.asleep_minutes} /> asleep · usual{' '}
              <DurationText minutes={usual.asleep} />
            </>
          }
        />
      )}
      {night ? (
        <div className={styles.night}>
          <p className={styles.pair}>
            Last night{' '}
            <strong>
              <DurationText minutes={night.asleep_minutes} />
            </strong>
          </p>
          <SleepNightBar night={night} zone={zone} />
          <p className={styles.pair}>
            <span>Fell asleep {formatClockTime(night.started_at, zone)}</span>{' '}
            <span>Got up {formatClockTime(night.ended_at, zone)}</span>
          </p>
        </div>
      ) : (
        <p className={section.line}>No sleep reading yet.</p>
      )}
    </WidgetCard>
  );
}
