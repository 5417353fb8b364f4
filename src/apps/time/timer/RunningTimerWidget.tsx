/*
 * Shows the timer as a widget card, with a warning when recording needs attention and a way to
 * start a timer in place. The running entry decides between the bar and a plain line, and
 * `starting` swaps the start button for the form until that form reports that it is done.
 */
import { useState } from 'react';
import type { AppEntry } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { WarningLinkRow } from '#/ui/widgets/WarningLinkRow.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { useRunningEntry } from '../client.ts';
import { needsRecordingAttention, useRecorderCheck } from '../recording/useRecorderCheck.ts';
import styles from '../time.module.css';
import { RunningTimerBar } from './RunningTimerBar.tsx';
import { StartTimerSection } from './StartTimer.tsx';

export function RunningTimerWidget({ app }: { app: AppEntry }) {
  const { data, isPending, isLoadingError } = useRunningEntry();
  const check = useRecorderCheck().data;
  const [starting, setStarting] = useState(false);
  // The start button needs `data === null`, a known absence; while `data` is undefined it is not
  // offered. The line for no timer also covers undefined, where `loading` and `failed` tell the
  // card how the read stands. A check in the state 'needs-login' gets a title of its own here, but
  // keeps the check's body.
  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      actions={
        starting ? (
          <StartTimerSection onDone={() => setStarting(false)} />
        ) : (
          data === null && (
            <Button variant="link" size="sm" onClick={() => setStarting(true)}>
              Start a timer
            </Button>
          )
        )
      }
    >
      <div className={styles.tight}>
        {check && needsRecordingAttention(check) && (
          <WarningLinkRow
            to="/time/settings/computer"
            title={
              check.status.state === 'needs-login' ? 'This computer isn’t recording' : check.title
            }
            detail={check.body}
          />
        )}
        {data ? (
          <RunningTimerBar />
        ) : (
          <Text color="subtle" size="sm">
            No timer running.
          </Text>
        )}
      </div>
    </WidgetCard>
  );
}
