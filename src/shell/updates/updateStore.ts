import { errorText } from '#/api/ApiError.ts';
import { nextFrame } from '#/platform/nextFrame.ts';
import type { Platform } from '#/platform/platform.ts';
import { clearUpdateReturnPath, saveUpdateReturnPath } from '#/platform/updateReturnPath.ts';
import { dropInstallWish, hasInstallWish, writeInstallWish } from './installWish.ts';
import { interfaceDate } from './interfaceDates.ts';
import { runningBuild } from './manifest.ts';
import { createUpdateChecker } from './updateChecker.ts';
import type { ChangeUpdateState, UpdateState } from './updateState.ts';

export type UpdateStore = ReturnType<typeof createUpdateStore>;

/**
 * The shared state of updates: what is available, and the actions to install it. `losesWork` returns
 * whether a restart would lose unsaved work.
 */
export function createUpdateStore(platform: Platform, losesWork: () => boolean) {
  const { appUpdates, updates } = platform;
  const { local } = platform.storage;
  const listeners = new Set<() => void>();
  let state: UpdateState = {
    build: 'none',
    release: null,
    interfaceDate: interfaceDate(local, runningBuild()),
    checkedAt: null,
    checkError: null,
    checking: false,
    current: false,
    open: false,
    busy: null,
    error: null,
    permission: false,
    notifies: false,
    unsaved: false,
  };
  let trigger: HTMLElement | null = null;
  let installing = false;

  const change: ChangeUpdateState = (changed) => {
    state = { ...state, ...changed };
    for (const tell of listeners) tell();
  };
  const checker = createUpdateChecker(platform, change);

  const rememberPlace = () => {
    const { pathname, search, hash } = window.location;
    saveUpdateReturnPath(local, pathname + search + hash);
  };
  const giveUp = (failure: unknown) => {
    dropInstallWish(local);
    clearUpdateReturnPath(local);
    change({ busy: null, open: true, error: updateErrorText(failure) });
  };

  /** Checks for all updates; asks the installer more than once an hour only if `now` is true. */
  async function check(now = true): Promise<void> {
    change({ checking: true, checkError: null });
    const results = await Promise.allSettled([checker.checkInterface(), checker.checkRelease(now)]);
    const failures = results
      .filter((result) => result.status === 'rejected')
      .map((result) => updateErrorText(result.reason));
    change({ checking: false, checkedAt: Date.now(), checkError: failures.join(' ') || null });
    await resumeInstall();
  }

  /** Restarts the page with the newer interface. */
  async function apply(): Promise<void> {
    if (state.busy) return;
    rememberPlace();
    change({ busy: 'interface', open: false, error: null });
    try {
      // The busy screen is to be visible before the shell takes over.
      await nextFrame();
      await updates.apply();
    } catch (failure) {
      giveUp(failure);
    }
  }

  /** Installs the newer app. If `resumed`, only while the user still wants it. */
  async function install(resumed = false): Promise<void> {
    const { release } = state;
    if (!appUpdates || !release || state.busy || installing) return;
    installing = true;
    try {
      if (!(await mayInstall())) {
        change({ open: true });
        return;
      }
      if (resumed && !hasInstallWish(local, release)) return;
      dropInstallWish(local);
      rememberPlace();
      change({ busy: 'app', open: false, error: null });
      await nextFrame();
      await appUpdates.install();
    } catch (failure) {
      giveUp(failure);
    } finally {
      installing = false;
    }
  }

  /** Continues an installation after the user has left to allow it. */
  async function resumeInstall(): Promise<void> {
    const { release, busy } = state;
    if (!appUpdates?.installation || !release || busy || !hasInstallWish(local, release)) return;
    try {
      const allowed = await mayInstall();
      change({ open: !allowed });
      if (allowed) await install(true);
    } catch (failure) {
      change({ error: updateErrorText(failure), open: true });
    }
  }

  /** Checks whether the system allows the installation, and updates the state for the dialog. */
  async function mayInstall(): Promise<boolean> {
    const installation = await appUpdates?.installation?.status();
    if (installation) {
      change({ notifies: installation.notifies, permission: !installation.canInstall });
    }
    return installation?.canInstall ?? true;
  }

  async function openInstallSettings(release: string): Promise<void> {
    writeInstallWish(local, release);
    rememberPlace();
    try {
      await appUpdates?.installation?.openSettings();
    } catch (failure) {
      giveUp(failure);
    }
  }

  async function lookForRelease(): Promise<void> {
    change({ error: null });
    await check();
    if (state.release || !state.open) return;
    change({ error: state.checkError ?? 'No newer Ostrel app has been published yet.' });
  }

  return {
    getSnapshot: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    /** The element that last opened the dialog. */
    trigger: () => trigger,
    check,
    apply,
    install,
    resumeInstall,

    close: () => {
      change({ open: false, error: null });
      dropInstallWish(local);
      clearUpdateReturnPath(local);
    },

    /** Called when an update button is pressed: applies a ready interface at once if that loses no work. */
    press: async (button: HTMLElement | null = null): Promise<void> => {
      trigger = button;
      const { build, release, error } = state;
      const unsaved = losesWork();
      if (build === 'ready' && !release && !error && !unsaved) return apply();
      change({ open: true, unsaved });
      try {
        const installation = await appUpdates?.installation?.status();
        if (!installation) return;
        const { notifies, canInstall } = installation;
        change({ notifies, permission: state.permission && !canInstall });
      } catch (failure) {
        change({ error: updateErrorText(failure) });
      }
    },

    /** Called when the main button of the dialog is pressed. */
    action: async (): Promise<void> => {
      const { permission, release, build, error } = state;
      if (permission && appUpdates?.installation && release) return openInstallSettings(release);
      if (release) return install();
      if (build === 'ready') {
        try {
          if (error) await checker.checkInterface(true);
        } catch (failure) {
          change({ error: updateErrorText(failure) });
          return;
        }
        // Don't restart if the user has closed the dialog meanwhile.
        if (!state.open) return;
        if (state.build === 'ready') return apply();
        // The server now offers the running build again, or one that this app can't run.
        change({ error: null, open: state.build !== 'none' });
        return;
      }
      if (appUpdates) return lookForRelease();
      platform.navigation.openExternal(appDownloadPage);
    },
  };
}

/** A build setting: the page for downloading a newer app manually. */
export const appDownloadPage: string = import.meta.env.VITE_APP_DOWNLOAD_PAGE ?? '';

const updateErrorText = (failure: unknown) => errorText(failure, 'Could not update Ostrel.');
