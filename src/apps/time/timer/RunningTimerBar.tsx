/*
 * Shows the running timer with its category, start, note and elapsed time, and a button that stops
 * it. The outer component handles the read: undefined means not known yet, so the room is kept,
 * and null means no timer. A failed read is reported above, and an entry that is already known
 * stays visible below it.
 */
import { Square } from 'lucide-react';
import { useFailureText } from '#/api/failureView.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRunningEntry, useStopEntry, useTimeCategories } from '../client.ts';
import { formatClock, formatTracked } from '../formats.ts';
import type { TimeEntry } from '../records.ts';
import { TimeCategoryLabel } from '../TimeCategoryLabel.tsx';
import styles from '../time.module.css';
import timer from './timer.module.css';

export function RunningTimerBar() {
  const { data, isError, refetch } = useRunningEntry();
  return (
    <>
      {isError && (
        <ReadFailure action={{ label: 'Retry', run: refetch }}>
          Could not load the timer.
        </ReadFailure>
      )}
      <KeptRoom name="timer" isWaiting={data === undefined}>
        {data && <RunningTimer key={data.id} entry={data} />}
      </KeptRoom>
    </>
  );
}

function RunningTimer({ entry }: { entry: TimeEntry }) {
  const { index } = useTimeCategories();
  // Gives the elapsed time below a fresh `now` to count from, without reading the entry again.
  const now = useNow(15_000);
  // It is gone at the press, and comes back to say why if that fails.
  const stop = useStopEntry(entry, { source: `stop timer ${entry.id}` });
  // `useFailureText` is a hook, so it is called on each render and an empty result is filtered out
  // later, along with an empty note.
  const line = [
    `Since ${formatClock(entry.started_at)}`,
    entry.note,
    useFailureText(stop, 'Could not stop the timer.'),
  ];
  // The failure text appears inside the polite live region and is read out. The elapsed time is
  // kept outside it, so that its changes are not announced. Dates are in milliseconds, hence the
  // division by 1000.
  return (
    <section aria-label="Running timer" className={timer.bar}>
      <div className={classes(styles.text, timer.what)}>
        <TimeCategoryLabel index={index} id={entry.category_id} />
        <span className={styles.small} aria-live="polite">
          {line.filter(Boolean).join(' · ')}
        </span>
      </div>
      <div className={timer.clock}>
        <span className={timer.elapsed}>
          {formatTracked((now - Date.parse(entry.started_at)) / 1000)}
        </span>
        <Button variant="secondary" size="sm" loading={stop} onClick={() => stop.mutate(entry.id)}>
          <Square size={14} />
          Stop
        </Button>
      </div>
    </section>
  );
}
