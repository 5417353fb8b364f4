import { errorText } from '#/api/ApiError.ts';
import type { Platform } from '#/platform/platform.ts';
import { clearUpdateReturnPath, saveUpdateReturnPath } from '#/platform/updateReturnPath.ts';
import { dropInstallWish, hasInstallWish, writeInstallWish } from './installWish.ts';
import { interfaceDate } from './interfaceDates.ts';
import { runningBuild } from './manifest.ts';
import { createUpdateChecker } from './updateChecker.ts';
import type { ChangeUpdateState, UpdateState } from './updateState.ts';

export type UpdateStore = ReturnType<typeof createUpdateStore>;

/**
 * Everything about updates that the screens share: what is there to update, and the steps to it.
 * `losesWork` tells whether a restart now would lose what the user is doing.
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

  /** Looks for everything new; the installer is asked again within the hour only when `now`. */
  async function check(now = true): Promise<void> {
    change({ checking: true, checkError: null });
    const results = await Promise.allSettled([checker.checkInterface(), checker.checkRelease(now)]);
    const failures = results
      .filter((result) => result.status === 'rejected')
      .map((result) => updateErrorText(result.reason));
    change({ checking: false, checkedAt: Date.now(), checkError: failures.join(' ') || null });
    await resumeInstall();
  }

  /** Restarts the page on the newer interface. */
  async function apply(): Promise<void> {
    if (state.busy) return;
    rememberPlace();
    change({ busy: 'interface', open: false, error: null });
    try {
      await nextFrameDrawn();
      await updates.apply();
    } catch (failure) {
      giveUp(failure);
    }
  }

  /** Installs the newer app. `resumed` goes on only while the user still wishes it. */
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
      await nextFrameDrawn();
      await appUpdates.install();
    } catch (failure) {
      giveUp(failure);
    } finally {
      installing = false;
    }
  }

  /** Goes on with an install that the user left to allow it. */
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

  /** Asks whether the system lets the app install, and shows what the user has to know about it. */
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
    /** The element that opened the dialog last. */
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

    /** A press on an update button: a ready interface is applied at once when nothing is lost by it. */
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

    /** The main button of the dialog. */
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
        // Whoever closed the dialog meanwhile expects no restart any more.
        if (!state.open) return;
        if (state.build === 'ready') return apply();
        // The server has gone back to the running build, or on to one that this app can't run.
        change({ error: null, open: state.build !== 'none' });
        return;
      }
      if (appUpdates) return lookForRelease();
      platform.navigation.openExternal(appDownloadPage);
    },
  };
}

/** Where a newer app is downloaded by hand: a setting of the build. */
export const appDownloadPage: string = import.meta.env.VITE_APP_DOWNLOAD_PAGE ?? '';

const updateErrorText = (failure: unknown) => errorText(failure, 'Could not update Ostrel.');

/** Lets the busy screen show before the shell takes over. */
function nextFrameDrawn(): Promise<void> {
  return new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
}
