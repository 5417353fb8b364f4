import type { Platform } from '#/platform/platform.ts';
import { apiUrl, setApiBase } from './serverBase.ts';
import { installTokenStore, parseStoredTokens, type TokenPair, type TokenStore } from './tokens.ts';

/** Points the client at the chosen server and, in a shell, restores the sign-in stored for it. */
export async function restoreShellSignIn(platform: Platform): Promise<void> {
  setApiBase(platform.server.current() ?? '');
  if (platform.info.shell === 'web') return;
  const stored = await platform.secrets
    .get(sessionSecretKey(platform.server.current()))
    .catch((error: unknown) => {
      console.error('Could not read the sign-in on this device.', error);
      return null;
    });
  installTokenStore(new ShellTokenStore(platform, parseStoredTokens(stored)));
}

/** Each server has its own entry, so that their sign-ins don't mix. */
export function sessionSecretKey(serverOrigin: string | null): string {
  return `session:${serverOrigin ?? ''}`;
}

/** Holds the tokens in memory and copies every change, in order, to the shell's secret store. */
export class ShellTokenStore implements TokenStore {
  private readonly platform: Platform;
  private pair: TokenPair | null;
  private savedKey: string | null;
  private writes: Promise<void> = Promise.resolve();

  constructor(platform: Platform, pair: TokenPair | null) {
    this.platform = platform;
    this.pair = pair;
    this.savedKey = pair && this.currentKey();
  }

  getToken() {
    return this.pair?.access_token ?? null;
  }

  getRefreshToken() {
    return this.pair?.refresh_token ?? null;
  }

  setTokens({ access_token, refresh_token }: TokenPair) {
    const pair = { access_token, refresh_token };
    const key = this.currentKey();
    this.pair = pair;
    this.write(async () => {
      await this.platform.secrets.set(key, JSON.stringify(pair));
      if (this.savedKey !== null && this.savedKey !== key) {
        await this.platform.secrets.remove(this.savedKey);
      }
      this.savedKey = key;
    });
  }

  clearToken() {
    const key = this.currentKey();
    this.pair = null;
    this.write(async () => {
      // Their sync services also stop them, but a sign-in can end while the apps are not mounted.
      const { appointmentReminders, feelingsPhone } = this.platform;
      await appointmentReminders?.stop().catch(() => {});
      await feelingsPhone?.stop().catch(() => {});
      await this.platform.secrets.remove(key);
      if (this.savedKey !== null && this.savedKey !== key) {
        await this.platform.secrets.remove(this.savedKey);
      }
      this.savedKey = null;
    });
  }

  /** Based on the server in use: a renewal during a change of server is stored under the old one. */
  private currentKey() {
    return sessionSecretKey(apiUrl(''));
  }

  private write(change: () => Promise<void>) {
    this.writes = this.writes.then(change).catch((error: unknown) => {
      console.error('Could not save the sign-in on this device.', error);
    });
  }
}
