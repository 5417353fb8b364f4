/*
 * Fills a widget with today's heart rate, the watch status and the permission prompt. It gathers
 * the reads that its children depend on into one loading and one failed state for WidgetCard, so
 * the parts can appear together. The embedded card leaves out its name, link, prompt and empty
 * notice, since those belong to the widget around it.
 */
import { useContext } from 'react';
import type { AppEntry } from '#/ui/app/app.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetFieldLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetContext, widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import section from '../../ChartSection.module.css';
import { useHealthDay } from '../../client.ts';
import { BodyPage } from '../../lazyScreens.ts';
import { useWatchFreshness } from '../../watch/useWatchFreshness.ts';
import { WatchPermissionPrompt } from '../../watch/WatchPermissionPrompt.tsx';
import { WatchStatusBanner } from '../../watch/WatchStatusBanner.tsx';
import { HeartRateCard } from './HeartRateCard.tsx';
import { hasHeartReadings } from './heartDay.ts';

export function HeartRateWidget({ app }: { app: AppEntry }) {
  const today = useToday();
  const day = useHealthDay(today);
  const { freshness, week } = useWatchFreshness(today);
  const { extraRows } = useContext(WidgetContext);
  // The card needs it too, and would change its height if it came later.
  const yesterday = useHealthDay(addDays(today, -1));
  // Yesterday counts for loading but is left out of `failed`: RollingHeartDay carries on without
  // it once its read has ended, so today's readings can still be shown.
  const reads = [day, yesterday, ...week];
  return (
    <WidgetCard
      app={app}
      loading={reads.some((read) => read.isPending)}
      failed={[day, ...week].some((read) => read.isLoadingError)}
      actions={
        <WidgetFieldLink page={BodyPage} to="/health/body?log=1">
          Log measurement
        </WidgetFieldLink>
      }
    >
      <WatchStatusBanner {...freshness} />
      <WatchPermissionPrompt kind="heartRate" />
      {day.data && (
        <HeartRateCard day={day.data} embedded chartHeight={160 + extraRows * widgetRowUnit} />
      )}
      {!hasHeartReadings(day.data?.measures ?? null) && (
        <p className={section.line}>No heart rate readings yet.</p>
      )}
    </WidgetCard>
  );
}
