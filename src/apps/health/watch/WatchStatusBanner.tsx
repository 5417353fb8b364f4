/*
 * Picks at most one message about the watch from the platform, the reader's state and the age of
 * the newest reading. Without health data on the device it can only explain; with it, the message
 * is a button. The order of the checks matters: missing access comes first, then a failed read,
 * then old readings. The banner itself only refreshes what is allowed, and reads when the user
 * asks for it.
 */
import { ChevronRight } from 'lucide-react';
import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useNow } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import callout from '#/ui/page/CalloutLink.module.css';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { timeWithDay, type WatchFreshness } from './freshness.ts';
import { useWatchReader } from './useWatchReader.ts';
import styles from './watch.module.css';

/**
 * Six hours, in milliseconds.
 */
const oldAfter = 6 * 3_600_000;

/** Shown when readings are missing or old; on a phone it offers the one step that fixes it. */
export function WatchStatusBanner({ hasWatch, newestAt }: WatchFreshness) {
  const { healthData } = usePlatform();
  const { store, state, enabled } = useWatchReader();
  const now = useNow();
  useEffect(() => {
    if (enabled) void store.refresh();
  }, [store, enabled]);
  // Access may have been changed in the phone's settings while the app was in the background.
  useWhenVisible(() => {
    if (enabled) void store.refresh();
  });

  // Falsy unless the newest reading is more than six hours old. At 14:00, one from 07:30 gives
  // "07:30", and one from 08:00 gives nothing yet.
  const since = newestAt && now - Date.parse(newestAt) > oldAfter && timeWithDay(newestAt, now);
  if (!healthData) {
    if (!hasWatch || !since) return null;
    const message = `No readings since ${since}. They are sent when Ostrel is open on your phone.`;
    return (
      <div className={classes(callout.callout, styles.plain)}>
        <Words message={message} />
      </div>
    );
  }

  // Disabled during a read, so that a second tap can't start another step.
  const offer = (message: string, action: string, run: () => unknown) => (
    <button
      type="button"
      className={classes(callout.callout, styles.banner)}
      disabled={state.pending}
      onClick={run}
    >
      <Words message={message} action={action} />
      <ChevronRight size={16} aria-hidden="true" />
    </button>
  );
  // `allowed` is also empty before the phone has answered, so `checked` must be tested with it.
  if (state.checked && state.allowed.length === 0) {
    return offer('Ostrel is not allowed to read Health Connect.', 'Allow', store.connect);
  }
  // Shown however new the readings are, until another read starts and clears the error.
  if (state.error)
    return offer('Could not read Health Connect.', 'Try again', () => store.read(true));
  // Before a first completed read, old readings on the server say nothing about what Health
  // Connect holds.
  if (!state.checked || !state.lastRead || !since) return null;
  const { samsungHealth } = healthData;
  // If Samsung Health is absent, or opening it fails or yields false, the settings open instead.
  return offer(
    `Health Connect has nothing newer than ${since}.`,
    samsungHealth ? 'Open Samsung Health' : 'Open Health Connect',
    async () => (await samsungHealth?.open().catch(() => false)) || store.openSettings(),
  );
}

function Words({ message, action }: { message: string; action?: string }) {
  return (
    <span className={callout.text}>
      <span className={callout.label}>Watch</span>{' '}
      <span className={callout.message}>{message}</span>{' '}
      {action && <span className={callout.action}>{action}</span>}
    </span>
  );
}
