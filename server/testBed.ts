import { vi } from 'vitest';
import { passwordSignIn } from '#/api/iam.ts';
import { storeTokens } from '#/api/tokens.ts';
import { type AppOptions, createApp } from './app.ts';
import { testClock } from './testClock.ts';

/**
 * Connects the client's real code to a small server in memory: `fetch` and the browser's storage are
 * replaced, and the clock hardly moves until a test advances it.
 */
export function connectToTestServer(options: Partial<AppOptions> = {}) {
  const clock = testClock('2026-03-09T09:30:00Z');
  const printed: string[] = [];
  const app = createApp({
    file: ':memory:',
    now: clock.now,
    wait: clock.wait,
    zone: 'Europe/Berlin',
    accessTokenSeconds: 60,
    say: (line) => printed.push(line),
    ...options,
  });
  const requests: string[] = [];
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    requests.push(`${init?.method ?? 'GET'} ${address}`);
    return app.request(address, init);
  });
  return {
    app,
    requests,
    printed,
    pass: clock.pass,
    hold: clock.hold,
  };
}

/** Signs in through the client, by default as the sample user, who is an administrator. */
export async function signIn(login = 'demo', password = 'demo'): Promise<void> {
  storeTokens((await passwordSignIn({ login, password })).data);
}

export function memoryStorage(): Storage {
  const values = new Map<string, string>();
  return {
    get length() {
      return values.size;
    },
    clear: () => values.clear(),
    key: (index) => [...values.keys()][index] ?? null,
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, String(value)),
    removeItem: (key) => void values.delete(key),
  };
}
