import { useState } from 'react';
import { Link } from 'react-router';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { RecorderCheck, TimeRecorder } from '#/platform/timeRecorder.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from '../time.module.css';
import { FixButton } from './FixButton.tsx';
import { needsRecordingAttention } from './useRecorderCheck.ts';
import { useRecorderSetup } from './useRecorderSetup.ts';

export function RecordingBannerSlot() {
  const { timeRecorder } = usePlatform();
  return timeRecorder && <RecordingProblemBanner recorder={timeRecorder} />;
}

function RecordingProblemBanner({ recorder }: { recorder: TimeRecorder }) {
  const { server, storage } = usePlatform();
  const key = `time:recording-alert:${server.current()}:${useCurrentUser()?.id}`;
  const [hiddenOn, setHiddenOn] = useState(() => storage.local.get(key));
  const setup = useRecorderSetup(recorder, false);
  const check = setup.check.data;
  if (!check || !needsRecordingAttention(check) || hiddenOn === toIsoDate()) return null;
  const hide = () => {
    storage.local.set(key, toIsoDate());
    setHiddenOn(toIsoDate());
  };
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
              onClick={hide}
            >
              ×
            </Button>
          </div>
        </div>
      </Notice>
      {setup.action.isError && (
        <Notice tone="error">
          Could not update recording. Open the recording check to try again.
        </Notice>
      )}
    </section>
  );
}

function headline({ title, status }: RecorderCheck): string {
  if (title.startsWith('One step left')) return 'One step left to record this computer';
  return status.state === 'needs-login' ? 'This computer isn’t recording' : title;
}
