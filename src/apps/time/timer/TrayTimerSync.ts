import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { backgroundRepeats } from '../backgroundRepeats.ts';
import { useRunningEntry, useStopEntry, useTimeCategories } from '../client.ts';

/** Shows the running timer in the desktop's tray, from where it can be stopped. */
export function TrayTimerSync() {
  // `desktop` may be absent; each effect then does nothing.
  const { desktop, notifications } = usePlatform();
  const tray = desktop?.tray;
  const entry = useRunningEntry({ refetchInterval: 60_000, ...backgroundRepeats }).data;
  const { index } = useTimeCategories();
  const stop = useStopEntry(entry ?? undefined).mutateAsync;

  useEffect(() => {
    // Undefined means not known yet, so the tray is left as it is. Null goes on to `setTimer` and
    // clears it.
    if (entry === undefined) return;
    // `||` also skips an empty path or note, so the label is not blank.
    const label = index.byId.get(entry?.category_id ?? '')?.path || entry?.note || 'Timer';
    tray?.setTimer(
      entry && { entryId: entry.id, label: label.slice(0, 200), startedAt: entry.started_at },
    );
  }, [tray, entry, index]);
  useEffect(
    () =>
      tray?.onStopTimer((id) =>
        stop(id).catch(() => {
          // The shell reports this in its window, but that may be hidden.
          if (document.visibilityState === 'visible') return;
          const body = 'It is still running. Open Ostrel to try again.';
          return notifications.show({ id: 'tray-stop', title: 'Could not stop the timer', body });
        }),
      ),
    [tray, stop, notifications],
  );
  // Kept apart from the effect that sets the timer: as its cleanup, this would clear the tray at
  // each change of the entry, not just on unmount or a new tray.
  useEffect(() => () => tray?.setTimer(null), [tray]);
  return null;
}
