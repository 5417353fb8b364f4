/*
 * Shows the watch connection and lets the user read, connect or remove data. Two sources meet
 * here: the reader's store, for what this device may read and its progress, and the server's
 * summary, for what is saved. `enabled` and the allowed kinds choose between the list of readings,
 * the invitation to connect and, where reading isn't enabled, the saved totals or a hint. Removal
 * takes two steps, with a question in between, and is offered only where reading is enabled.
 */
import { useEffect, useState } from 'react';
import { addDays, formatClockTime, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import grid from '#/ui/page/pageGrid.module.css';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import section from '../ChartSection.module.css';
import { Muted } from '../ChartSection.tsx';
import { HealthTypeIcon } from '../HealthTypeIcon.tsx';
import styles from '../settingRows.module.css';
import { useRemoveWatchData, useWatchSummary } from '../watch/client.ts';
import { watchDataKinds } from '../watch/records.ts';
import { useWatchReader } from '../watch/useWatchReader.ts';

/**
 * Keyed by the entries of `watchDataKinds`, which also sets the order of the rows; a kind added
 * there needs a text here.
 */
const kindTexts = {
  sleep: { name: 'Sleep', detail: 'Bed and wake time, with sleep stages' },
  heartRate: { name: 'Heart rate', detail: 'Daily minimum, average and maximum' },
  steps: { name: 'Steps', detail: 'Daily total' },
  exercise: { name: 'Exercise', detail: 'Sessions with duration' },
};

/** On a phone, the allowed readings and the time of the last read; elsewhere, what the server has. */
export function WatchSettings() {
  const { store, state, enabled } = useWatchReader();
  const summary = useWatchSummary();
  const [confirming, setConfirming] = useState(false);
  // The device's own last read takes precedence over the server's below, so it has to be forgotten
  // along with the data, or the old time would still show.
  const removal = useRemoveWatchData(() => store.forgetLastRead());
  const cancel = () => {
    // The failure message stands outside the question, so closing the question alone would not
    // clear it.
    removal.reset();
    setConfirming(false);
  };
  // Refreshes the store on mount and again when `enabled` turns true. The promise isn't awaited,
  // so the first render uses the state that the store already has.
  useEffect(() => {
    if (enabled) void store.refresh();
  }, [store, enabled]);

  // Until the summary arrives, both totals are 0, which looks the same as an empty server. The
  // hint to connect therefore also checks `summary.data`, so that it doesn't appear while loading.
  const { sleeps = 0, days = 0, watch_synced_at } = summary.data ?? {};
  // Without a read known to this device, the server's time is used; with neither, the line about
  // the last read is left out.
  const lastRead = state.lastRead ?? watch_synced_at;
  // One allowed kind is enough for the list of readings; the others then show as "Not allowed".
  const isAllowed = state.allowed.length > 0;
  // Either kind of record is enough: 0 nights and 3 days still count as data. This keeps removal
  // on offer after access to every kind has been withdrawn.
  const holdsData = sleeps + days > 0;
  // Shared by "Read now" and "Remove", so each shows as busy while the other's work is running.
  const busy = state.pending || removal.isPending;
  return (
    <section className={styles.block} aria-label="Watch">
      <h3>Watch</h3>
      {enabled && isAllowed && (
        <>
          {watchDataKinds.map((kind) => (
            <div key={kind} className={styles.row}>
              <HealthTypeIcon type={kind} />
              <span className={styles.words}>
                {kindTexts[kind].name} <Muted>{kindTexts[kind].detail}</Muted>
              </span>
              {state.allowed.includes(kind) ? (
                <Badge variant="success">Allowed</Badge>
              ) : (
                <Badge variant="muted">Not allowed</Badge>
              )}
            </div>
          ))}
          {lastRead && !state.error && (
            <p className={section.line}>Last read {formatLastRead(lastRead)}</p>
          )}
          <div className={styles.buttons}>
            <Button size="sm" busy={busy} onClick={() => store.read(true)}>
              {state.pending ? 'Reading…' : 'Read now'}
            </Button>
            <Button size="sm" variant="ghost" onClick={store.openSettings}>
              Change what Ostrel may read
            </Button>
          </div>
        </>
      )}
      {enabled && !isAllowed && (
        <div className={section.nothing}>
          <p className={section.line}>
            Read sleep, steps, heart rate and exercise from Health Connect while Ostrel is open.
            Readings go to your chosen Ostrel server.
          </p>
          <Button size="sm" busy={state.pending} onClick={store.connect}>
            Connect
          </Button>
        </div>
      )}
      {!enabled && holdsData && (
        <p className={section.line}>
          {plural(sleeps, 'night')} · {plural(days, 'day')}
          {lastRead && ` · last read ${formatLastRead(lastRead)}`}
        </p>
      )}
      {!enabled && summary.data && !holdsData && (
        <p className={section.line}>
          Connect your watch from the Ostrel app on your Android phone.
        </p>
      )}
      {enabled &&
        (isAllowed || holdsData) &&
        (confirming ? (
          <fieldset className={grid.boxedStack} aria-label="Remove watch data">
            <p className={section.line}>
              Remove all watch nights and daily readings from this server? Typed records stay. To
              stop future reads, change access in Health Connect.
            </p>
            <div className={styles.buttons}>
              <Button
                size="sm"
                variant="danger"
                busy={busy}
                onClick={() => removal.mutate(undefined, () => setConfirming(false))}
              >
                Remove
              </Button>
              <Button size="sm" variant="ghost" autoFocus onClick={cancel}>
                Cancel
              </Button>
            </div>
          </fieldset>
        ) : (
          <div>
            <Button
              size="sm"
              variant="ghost"
              busy={state.pending}
              onClick={() => setConfirming(true)}
            >
              Remove watch data…
            </Button>
          </div>
        ))}
      {state.error && <Notice tone="error">Could not read your watch: {state.error}</Notice>}
      {summary.isError && <ReadFailure>Could not load saved watch data. Try again.</ReadFailure>}
      <SaveFailure saving={removal}>Could not remove watch data. Try again.</SaveFailure>
    </section>
  );
}

/** "yesterday at 07:05" */
function formatLastRead(instant: string): string {
  const day = toIsoDate(instant);
  const today = toIsoDate();
  // Any other day is missing from this object and gets its date label. With today as 2026-03-09, a
  // read on 2026-03-08 at 07:05 gives "yesterday at 07:05".
  const near = { [today]: 'today', [addDays(today, -1)]: 'yesterday' };
  return `${near[day] ?? formatDayLabel(day)} at ${formatClockTime(instant)}`;
}
