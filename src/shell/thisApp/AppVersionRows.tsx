/*
 * Shows which app and which interface are running, with a row below that checks for updates or
 * offers one. `AppVersionRows` works out whether the interface went back to an earlier one and
 * passes that to `UpdateRow`, whose title and line come from two functions that test the update
 * state in order of priority. Without an update store, that row is left out and the interface is
 * shown as included with the app.
 */
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { deviceDateText, formatClockTime } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { SettingRow } from '../profile/SettingRow.tsx';
import { UpdateButton } from '../updates/UpdateButton.tsx';
import type { UpdateState } from '../updates/updateState.ts';
import type { UpdateStore } from '../updates/updateStore.ts';
import { useUpdates } from '../updates/useUpdates.ts';
import styles from './thisApp.module.css';

/** The versions of the app and of its interface, and any available updates. */
export function AppVersionRows() {
  const { info } = usePlatform();
  const updates = useUpdates();
  // A failed build counts only while the state has no `current`. Without a store, `failedBuild`
  // decides alone.
  const wentBack = Boolean(info.failedBuild) && !updates?.state.current;
  const builtAt = updates?.state.interfaceDate;
  return (
    <>
      <SettingRow title="Version" line={info.shell === 'android' ? 'Android app' : 'Desktop app'}>
        <span className={styles.value}>{info.shellVersion}</span>
      </SettingRow>
      <SettingRow
        title="Interface"
        line={
          wentBack
            ? 'An interface did not start, so Ostrel went back to this one'
            : 'Updates by itself when Ostrel opens'
        }
      >
        <span className={styles.value}>
          {builtAt ? deviceDateText(builtAt, buildDate) : 'Included with this app'}
        </span>
      </SettingRow>
      {updates && <UpdateRow {...updates} wentBack={wentBack} />}
    </>
  );
}

const buildDate = {
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
} as const;

interface UpdateRowProps {
  store: UpdateStore;
  state: UpdateState;
  wentBack: boolean;
}

function UpdateRow({ store, state, wentBack }: UpdateRowProps) {
  const { build, release, checking, checkError } = state;
  // Either kind of update replaces the manual check with the update button.
  const hasUpdate = Boolean(release) || build !== 'none';
  return (
    <>
      <SettingRow title={updateLabel(state, wentBack)} line={updateLine(state, hasUpdate)}>
        {hasUpdate ? (
          <UpdateButton always appearance="action" />
        ) : (
          <Button variant="ghost" size="sm" busy={checking} onClick={() => store.check()}>
            Check now
          </Button>
        )}
      </SettingRow>
      {checkError && (
        <Notice tone="error" className={styles.inset}>
          {checkError}
        </Notice>
      )}
    </>
  );
}

/**
 * The first match wins, so the order matters: with `needs-newer-app` and a release, the title
 * states the need and doesn't name the release; with `ready` and a release, it names the release
 * and not the interface.
 */
function updateLabel({ build, release }: UpdateState, wentBack: boolean): string {
  if (build === 'needs-newer-app') return 'Ostrel needs an update';
  if (release) return `${release} is ready`;
  if (build === 'ready') return 'New interface is ready';
  return wentBack ? 'Waiting for a newer one' : 'Up to date';
}

/**
 * A running check comes first, so `Checking…` also replaces the line of an update that was found
 * before.
 */
function updateLine({ checking, checkedAt }: UpdateState, hasUpdate: boolean): string {
  if (checking) return 'Checking…';
  if (hasUpdate) return 'Downloaded';
  return checkedAt
    ? `Checked at ${formatClockTime(checkedAt)}`
    : 'Check for new versions and interfaces';
}
