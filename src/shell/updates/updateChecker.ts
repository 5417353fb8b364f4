/*
 * Compares the running interface with the server's manifest, asks the installer for a newer app
 * release, and reports the findings through `change`. The two checks are independent, and each
 * keeps its pending promise so that overlapping calls share one run. The interface check also
 * remembers which build it has downloaded, while the release check remembers when it last asked.
 * Failures reject the promise and leave the message to the caller.
 */
import type { Platform } from '#/platform/platform.ts';
import { interfaceDate, rememberInterfaceDate } from './interfaceDates.ts';
import { fetchShellManifest, needsNewerShell, runningBuild } from './manifest.ts';
import type { ChangeUpdateState } from './updateState.ts';

const releaseCheckPause = 3_600_000;

/** Checks for a newer interface on the server, and for a newer release of the app itself. */
export function createUpdateChecker(platform: Platform, change: ChangeUpdateState) {
  const { updates, appUpdates, server, info } = platform;
  const { local } = platform.storage;
  let downloadedBuild: string | null = null;
  let interfaceCheck: Promise<void> | null = null;
  let releaseCheck: Promise<void> | null = null;
  let releaseCheckedAt = Number.NEGATIVE_INFINITY;

  async function compareInterface(): Promise<void> {
    const running = runningBuild();
    // Without a known running build or a chosen server there is nothing to compare, so the check
    // resolves and leaves the state as it was.
    if (!running || (server.selectable && server.current() === null)) return;
    const manifest = await fetchShellManifest().catch(() => null);
    if (!manifest) {
      throw new Error('Could not check for a new interface. Check the connection and try again.');
    }
    const rememberDate = () => {
      rememberInterfaceDate(local, running, manifest);
      change({ interfaceDate: interfaceDate(local, running) });
    };

    if (manifest.build === running) {
      rememberDate();
      // Forgotten so that a newer build is downloaded again if the server returns to it.
      downloadedBuild = null;
      change({ build: 'none', current: true });
      await updates.discard?.();
      return;
    }
    change({ current: false });
    if (needsNewerShell(manifest, info)) {
      change({ build: 'needs-newer-app' });
      return;
    }
    if (manifest.build !== downloadedBuild) {
      await updates.download(manifest);
      // Set only after the download has succeeded, so a failed one is tried again at the next
      // check.
      downloadedBuild = manifest.build;
    }
    rememberDate();
    change({ build: 'ready' });
  }

  async function askInstaller(): Promise<void> {
    if (appUpdates) change({ release: await appUpdates.prepare() });
  }

  return {
    /** With `again`, the build is downloaded again even if it has been already. */
    checkInterface: (again = false): Promise<void> => {
      if (again) downloadedBuild = null;
      interfaceCheck ??= compareInterface().finally(() => {
        interfaceCheck = null;
      });
      return interfaceCheck;
    },
    /** Asks the installer at most once an hour, unless `now` is true. */
    checkRelease: async (now = false): Promise<void> => {
      if (!releaseCheck) {
        if (!now && Date.now() - releaseCheckedAt < releaseCheckPause) return;
        // Noted before asking, so a failed attempt also starts the pause.
        releaseCheckedAt = Date.now();
        releaseCheck = askInstaller().finally(() => {
          releaseCheck = null;
        });
      }
      await releaseCheck;
    },
  };
}
