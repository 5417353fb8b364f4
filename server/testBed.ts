import { vi } from 'vitest';
import { passwordSignIn } from '#/api/iam.ts';
import { storeTokens } from '#/api/tokens.ts';
import { createApp } from './app.ts';

/**
 * Puts the client's real code in front of a small server in memory: `fetch` and the browser's
 * storage are replaced, and the clock stands until a test moves it.
 */
export function connectToTestServer(file = ':memory:') {
  const clock = { now: new Date('2026-03-09T09:30:00Z') };
  const printed: string[] = [];
  const app = createApp({
    file,
    now: () => clock.now,
    accessTokenSeconds: 60,
    say: (line) => printed.push(line),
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
    pass: (seconds: number) => {
      clock.now = new Date(clock.now.getTime() + seconds * 1000);
    },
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
