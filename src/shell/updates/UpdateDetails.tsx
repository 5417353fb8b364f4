/*
 * Fills the update dialog: a title, an explanation, warnings and the one button that goes on.
 * Everything is derived from the update state, in which a missing permission takes precedence over
 * the build and the release. The button hands over to `store.action()`, and the only state kept
 * here is whether that call is still running.
 */
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './UpdateDialog.module.css';
import type { UpdateState } from './updateState.ts';
import { appDownloadPage, type UpdateStore } from './updateStore.ts';

interface UpdateDetailsProps {
  store: UpdateStore;
  state: UpdateState;
}

export function UpdateDetails({ store, state }: UpdateDetailsProps) {
  const { release, error, permission, unsaved } = state;
  const onAndroid = usePlatform().info.shell === 'android';
  return (
    <>
      <div className={styles.header}>
        <h2>{updateTitle(state)}</h2>
        {release && <span className={styles.version}>{release}</span>}
      </div>
      {error && <Notice tone="error">{error}</Notice>}
      {permission ? (
        <p>
          Android needs your permission once before Ostrel can update itself. In Settings, switch on{' '}
          <strong>Allow from this source</strong> and come back.
        </p>
      ) : (
        <p>{explain(state, onAndroid)}</p>
      )}
      {unsaved && (
        <Notice tone="warning">What you have not saved on this page would be lost.</Notice>
      )}
      <MainButton store={store} state={state} />
    </>
  );
}

/**
 * With `needs-newer-app` and a release, the title is about the need; the release number then
 * stands beside it in the header.
 */
export function updateTitle({ permission, build, release }: UpdateState): string {
  if (permission) return 'Allow installing';
  if (build === 'needs-newer-app') return 'Ostrel needs an update';
  return release ? 'New version' : 'New interface';
}

/**
 * Joins up to three sentences. On Android, `needs-newer-app` with a release and `notifies` gives
 * the server's sentence, the one about closing and the one about the notification. With `ready`
 * and no release, only the interface sentence remains.
 */
function explain({ build, release, notifies }: UpdateState, onAndroid: boolean): string {
  const sentences: string[] = [];
  if (build === 'needs-newer-app') {
    sentences.push('Your server is newer than this app. Some pages may not work until you update.');
  } else if (!release) {
    sentences.push('The new interface is ready. Ostrel reopens on this page.');
  }
  if (release && onAndroid) {
    sentences.push(
      'Ostrel closes while Android installs it, a few seconds.',
      notifies ? 'A notification brings you back here.' : 'Open Ostrel again in a few seconds.',
    );
  } else if (release) {
    sentences.push('Fedora asks for your password, then Ostrel restarts on this page.');
  }
  return sentences.join(' ');
}

function MainButton({ store, state }: UpdateDetailsProps) {
  const { appUpdates } = usePlatform();
  const { permission, release, build, error, checking } = state;
  const [working, setWorking] = useState(false);
  // The app is too old, but no newer release is known yet, so pressing the button has to find one
  // first.
  const seeksRelease = build === 'needs-newer-app' && !release;
  // The platform can't update the app itself, which leaves only the download page.
  const byHand = seeksRelease && !appUpdates;
  // Without a download page, the button would do nothing.
  if (byHand && !appDownloadPage) return null;

  const goOn = async () => {
    setWorking(true);
    await store.action();
    setWorking(false);
  };

  // The order decides: a missing permission hides the rest, and a running check hides `Try again`.
  // A manual download keeps `Update` even after an error, unless a check is running.
  let label = 'Update';
  if (permission) label = 'Open Settings';
  else if (seeksRelease && checking) label = 'Checking…';
  else if (!byHand && (error || seeksRelease)) label = 'Try again';
  // While a release is sought, `checking` drives the button through `busy`; otherwise `working`
  // does through `loading`, so the two don't show together.
  return (
    <Button
      fullWidth
      busy={seeksRelease && checking}
      loading={working && !seeksRelease}
      onClick={goOn}
    >
      {label}
    </Button>
  );
}
