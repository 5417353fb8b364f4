import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { backgroundRepeats } from '../backgroundRepeats.ts';
import { useRunningEntry, useStopEntry, useTimeCategories } from '../client.ts';

/** Shows the running timer in the desktop's tray, and stops it from there. */
export function TrayTimerSync() {
  const tray = usePlatform().desktop?.tray;
  const entry = useRunningEntry({ refetchInterval: 60_000, ...backgroundRepeats }).data;
  const { index } = useTimeCategories();
  const stop = useStopEntry().mutate;

  useEffect(() => {
    if (entry === undefined) return;
    const label = index.byId.get(entry?.category_id ?? '')?.path || entry?.note || 'Timer';
    tray?.setTimer(
      entry && { entryId: entry.id, label: label.slice(0, 200), startedAt: entry.started_at },
    );
  }, [tray, entry, index]);
  useEffect(() => tray?.onStopTimer((id) => stop(id)), [tray, stop]);
  useEffect(() => () => tray?.setTimer(null), [tray]);
  return null;
}
