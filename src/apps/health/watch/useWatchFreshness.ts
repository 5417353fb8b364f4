import { addDays } from '#/ui/dates/dates.ts';
import { useHealthDay, useHealthDays } from '../client.ts';
import { useWatchDays, useWatchSummary } from './client.ts';
import { newestHeartDate, watchFreshness } from './freshness.ts';

/** How recent the watch's readings are, with the two queries for the week that ends on `date`. */
export function useWatchFreshness(date: string) {
  const today = useHealthDay(date).data;
  const daysRead = useHealthDays(addDays(date, -6), date);
  const watchRead = useWatchDays(addDays(date, -6), date);
  const { data: summary, isPending: awaitsSummary } = useWatchSummary();
  const watchDays = watchRead.data?.days ?? [];
  const heartRead = useHealthDay(newestHeartDate(watchDays, summary, date));
  const days = daysRead.data?.days ?? [];
  const { hasWatch, newestAt } = watchFreshness({
    date,
    today,
    days,
    watchDays,
    summary,
    heartDay: heartRead.data,
  });
  // Until the newest heart rate is known, the end of the night would look like the newest reading.
  const ready = !(watchRead.isPending || awaitsSummary || heartRead.isPending);
  return {
    freshness: { hasWatch, newestAt: ready ? newestAt : null },
    week: [daysRead, watchRead],
  };
}
