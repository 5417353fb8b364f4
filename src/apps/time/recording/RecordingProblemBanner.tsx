/*
 * Warns about a recording problem, and offers a fix, a link to the full check and a button to hide
 * the warning for the day. The slot renders the banner only when the platform has a recorder, so
 * the hooks further down can count on one. A single `useRecorderSetup` result feeds the rest: its
 * check decides whether the warning shows, and its action drives the fix button and the failure
 * notice. Hiding is stored as a date, so it lapses by itself.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { RecorderCheck, TimeRecorder } from '#/platform/timeRecorder.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import styles from '../time.module.css';
import { FixButton } from './FixButton.tsx';
import { needsRecordingAttention } from './useRecorderCheck.ts';
import { type RecorderSetupState, useRecorderSetup } from './useRecorderSetup.ts';

export function RecordingBannerSlot() {
  const { timeRecorder } = usePlatform();
  return timeRecorder && <RecordingProblemBanner recorder={timeRecorder} />;
}

function RecordingProblemBanner({ recorder }: { recorder: TimeRecorder }) {
  const { server, storage } = usePlatform();
  // Server and user are part of the key, so hiding the warning for one account leaves it in place
  // for another.
  const key = `time:recording-alert:${server.current()}:${useCurrentUser()?.id}`;
  const [hiddenOn, setHiddenOn] = useState(() => storage.local.get(key));
  // `false` turns off the faster polling, so the banner asks for a new check every 30 seconds.
  const setup = useRecorderSetup(recorder, false);
  const { data: check } = setup.check;
  // Storage keeps the choice across reloads; the state makes the banner vanish at once.
  const hide = () => {
    storage.local.set(key, toIsoDate());
    setHiddenOn(toIsoDate());
  };
  // Hidden only while the stored date is today's: a warning hidden on 9 March is back on 10 March
  // if the problem persists. A missing date matches no day.
  const isShown = check && needsRecordingAttention(check) && hiddenOn !== toIsoDate();
  return (
    <KeptRoom name="recording problem" isWaiting={!check}>
      {isShown && <Problem check={check} setup={setup} onHide={hide} />}
    </KeptRoom>
  );
}

interface ProblemProps {
  check: RecorderCheck;
  setup: RecorderSetupState;
  onHide: () => void;
}

function Problem({ check, setup, onHide }: ProblemProps) {
  return (
    <section aria-label="Recording problem" className={styles.tight}>
      <Notice tone="warning">
        <div className={styles.tight}>
          <div className={styles.text}>
            <strong>{headline(check)}</strong>
            {check.body}
          </div>
          <div className={styles.buttons}>
            <FixButton setup={setup} size="sm" />
            <Button asChild variant="ghost" size="sm">
              <Link to="/time/settings/computer">See what’s wrong</Link>
            </Button>
            <Button
              variant="ghost"
              size="sm"
              aria-label="Hide until tomorrow"
              title="Hide until tomorrow"
              onClick={onHide}
            >
              ×
            </Button>
          </div>
        </div>
      </Notice>
      <FixFailure setup={setup} />
    </section>
  );
}

/** The recording check shows the reason, with everything needed to understand it. */
function FixFailure({ setup: { action } }: { setup: RecorderSetupState }) {
  // The text from `useFailureText` only tells whether there is a failure to show. The fixed
  // sentence is displayed in its place.
  const sentence = 'Could not update recording. Open the recording check to try again.';
  return useFailureText(action, sentence) && <Notice tone="error">{sentence}</Notice>;
}

/**
 * The title is tested before the state, so an unfinished setup keeps its own headline even in
 * `needs-login`. Other titles are used as they are.
 */
function headline({ title, status }: RecorderCheck): string {
  if (title.startsWith('One step left')) return 'One step left to record this computer';
  return status.state === 'needs-login' ? 'This computer isn’t recording' : title;
}
