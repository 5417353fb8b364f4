/*
 * Shows the state of a recorder that is already set up: a status line, an icon and tone, some
 * facts, and the buttons that fit the state. Everything shown is derived from one check result, so
 * the parts agree with each other. Buttons start work through the shared setup action, whose
 * pending state also shows the loading line.
 */
import { CircleCheck, CloudOff, LoaderCircle, LogIn, TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import type { RecorderCheck, TimeRecorder } from '#/platform/timeRecorder.ts';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import styles from '../time.module.css';
import {
  checkAgoLabel,
  checkDayLabel,
  deviceIcons,
  isServerUnreachable,
  recorderStatusWord,
} from './checkWords.ts';
import { FixButton } from './FixButton.tsx';
import { LoginTimeline } from './LoginTimeline.tsx';
import recording from './recording.module.css';
import { isCalm } from './useRecorderCheck.ts';
import type { RecorderSetupState } from './useRecorderSetup.ts';

interface CheckProps {
  kind: TimeRecorder['kind'];
  check: RecorderCheck;
}
/**
 * The setup card takes the same props, which lets the page swap one card for the other.
 */
export interface RecorderCardProps extends CheckProps {
  setup: RecorderSetupState;
}

export function RecorderStatusCard({ kind, check, setup }: RecorderCardProps) {
  const {
    status: { state },
    installedAt,
    sessionStartedAt,
    checkedAt,
  } = check;
  const { action } = setup;
  const needsLogin = state === 'needs-login';
  const unreachable = isServerUnreachable(check);
  // Parts that do not apply are false or empty and are filtered out before joining with ' · '. A
  // 'needs-login' state with a known install time gets two parts, the status word and 'since' with
  // the day.
  const line = [
    unreachable && 'Recording',
    recorderStatusWord(check),
    needsLogin && installedAt && `since ${checkDayLabel(installedAt, checkedAt)}`,
  ];
  // The buttons do not exclude each other: the suggested fix can stand beside Skip, Later or a
  // link. Later depends on the check's title starting with 'One step left', so a new wording of
  // that title would hide it. The login timeline needs both the session start and the install
  // time, and appears only for computers.
  return (
    <SectionCard label="Recording status">
      <div className={styles.stack}>
        <div
          className={recording.status}
          data-tone={state === 'recording' ? 'success' : isCalm(state) ? 'calm' : 'warning'}
        >
          <span className={recording.badge}>
            <StatusIcon kind={kind} check={check} />
          </span>
          <div className={styles.text}>
            <span className={recording.word}>{line.filter(Boolean).join(' · ')}</span>
            <h2>{check.title}</h2>
            <p className={styles.muted}>{check.body}</p>
          </div>
        </div>
        {kind === 'computer' && needsLogin && sessionStartedAt && installedAt && (
          <LoginTimeline login={sessionStartedAt} install={installedAt} now={checkedAt} />
        )}
        {['starting', 'recording', 'upload-failing', 'importing'].includes(state) && (
          <RecordingFacts kind={kind} check={check} />
        )}
        <div className={styles.buttons}>
          <FixButton setup={setup} />
          {state === 'battery-setup' && (
            <Button variant="ghost" busy={action} onClick={() => action.mutate('skip-battery')}>
              Skip
            </Button>
          )}
          {needsLogin && check.title.startsWith('One step left') && (
            <Button asChild variant="ghost">
              <Link to="/time">Later</Link>
            </Button>
          )}
          {(state === 'starting' || state === 'recording') && (
            <Button asChild variant="ghost">
              {kind === 'phone' ? (
                <Link to="/time">Open Week</Link>
              ) : (
                <Link to="/time/day">Open today</Link>
              )}
            </Button>
          )}
          {needsLogin && (
            <span className={styles.muted}>
              Save your work first. GNOME asks before it closes your apps.
            </span>
          )}
          {kind === 'computer' && unreachable && (
            <span className={styles.muted}>
              If Ostrel in your browser fails too, the server is down.
            </span>
          )}
        </div>
        {action.isPending && <LoadingLine>Setting up recording…</LoadingLine>}
      </div>
    </SectionCard>
  );
}

/**
 * The order of the tests matters. 'needs-login' and 'recording' keep their icons even when the
 * server is unreachable, while 'starting' and 'importing' give way to the cloud icon.
 */
function StatusIcon({ kind, check }: CheckProps) {
  const { state } = check.status;
  if (state === 'needs-login') return <LogIn size={18} />;
  if (state === 'recording') return <CircleCheck size={18} />;
  if (isServerUnreachable(check)) return <CloudOff size={18} />;
  if (state === 'starting' || state === 'importing')
    return <LoaderCircle size={18} className={recording.turning} />;
  // What remains is either calm, shown as the device itself, or a problem, shown as a warning. The
  // card picks its tone with the same `isCalm` test.
  const Icon = isCalm(state) ? deviceIcons[kind] : TriangleAlert;
  return <Icon size={18} />;
}

function RecordingFacts({ kind, check }: CheckProps) {
  // The upload link can have either of two ids. The first match is used, and without one the last
  // run stays unknown.
  const uploader = check.links.find(({ id }) => id === 'uploader' || id === 'upload');
  // A fact holds either an instant in `at` or finished text in `value`. The third one depends on
  // the recorder: a file count, where 0 is still a number and is shown, or else the time of the
  // last uploader run.
  const facts: { label: string; at?: string | null | undefined; value?: string }[] = [
    { label: kind === 'phone' ? 'Last app change' : 'Last window change', at: check.lastSpanAt },
    { label: 'Last upload', at: check.lastUploadAt },
    typeof check.waitingFiles === 'number'
      ? { label: 'Waiting to upload', value: plural(check.waitingFiles, 'file') }
      : {
          label: 'Last uploader run',
          at: uploader?.details.find(({ label }) => label === 'Last run')?.at,
        },
  ];
  // With nothing known yet, the list is left out instead of showing 'Not yet' three times.
  if (!facts.some(({ at, value }) => at || value)) return null;
  // The age is measured from `checkedAt` and not from the current time, so it matches the moment
  // of the check.
  return (
    <dl className={recording.facts}>
      {facts.map(({ label, at, value }) => (
        <div key={label} className={styles.text}>
          <dt className={styles.small}>{label}</dt>
          <dd>{value ?? (at ? formatClockTime(at) : 'Not yet')}</dd>
          {at && <dd className={styles.small}>{checkAgoLabel(at, check.checkedAt)}</dd>}
        </div>
      ))}
    </dl>
  );
}
