import type { Page, Request, Route } from '@playwright/test';

/**
 * Selects requests by their path after `/api/v1` and, where it matters, their method:
 * `GET /wallet/goals`, `DELETE /wallet/transactions/*` (one segment), `/wallet/**` (any number). The
 * query string is ignored.
 */
export type Requests = `/${string}` | `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;

/** Makes requests fail until the returned function is called: without an answer, or with an error. */
export function failRequests(
  page: Page,
  requests: Requests,
  refusal?: { status: number; json?: unknown },
): Promise<() => void> {
  return intercept(page, requests, (route) =>
    refusal ? route.fulfill({ json: {}, ...refusal }) : route.abort(),
  );
}

/** Holds requests back until the returned function is called. */
export function holdRequests(page: Page, requests: Requests): Promise<() => void> {
  return intercept(page, requests, (route, ended) => ended.then(() => route.fallback()));
}

/** The server answers at once, but the page gets the answer only when the returned function is called. */
export function holdAnswers(page: Page, requests: Requests): Promise<() => void> {
  return intercept(page, requests, async (route, ended) => {
    const response = await route.fetch();
    await ended;
    await route.fulfill({ response });
  });
}

/** The server handles the request, but the connection breaks before the page gets the answer. */
export function loseAnswers(page: Page, requests: Requests): Promise<() => void> {
  return intercept(page, requests, async (route) => {
    await route.fetch();
    await route.abort();
  });
}

/** The JSON bodies of all requests from now on, in order; `null` for one without a body. */
export function sentBodies(page: Page, requests: Requests): unknown[] {
  const sent: unknown[] = [];
  page.on('request', (request) => {
    if (isAmong(requests, request)) sent.push(request.postDataJSON());
  });
  return sent;
}

/** Sends a request as the page's user would from another device, and returns the answer's `data`. */
export async function requestElsewhere<Data>(
  page: Page,
  request: Requests,
  data?: unknown,
): Promise<Data> {
  const [path, method = 'GET'] = request.split(' ').reverse();
  const token = await page.evaluate(() => localStorage.getItem('ostrel-auth-token'));
  const headers = { Authorization: `Bearer ${token}` };
  const options = { method, data, headers, failOnStatusCode: true };
  const answer = await page.request.fetch(`/api/v1${path}`, options);
  return JSON.parse((await answer.text()) || '{}').data;
}

async function intercept(
  page: Page,
  requests: Requests,
  handle: (route: Route, ended: Promise<void>) => Promise<void>,
): Promise<() => void> {
  let isOver = false;
  let end = () => {};
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });
  await page.route('**/api/v1/**', async (route, request) => {
    if (isOver || !isAmong(requests, request)) return route.fallback();
    await handle(route, ended).catch((failure) => {
      // One that is still under way at the end of its test would fail the next one.
      if (!page.isClosed()) throw failure;
    });
  });
  return () => {
    isOver = true;
    end();
  };
}

function isAmong(requests: Requests, request: Request): boolean {
  const [path = '', method = request.method()] = requests.split(' ').reverse();
  const pattern = path.replaceAll(/\*\*?/g, (stars) => (stars === '*' ? '[^/]+' : '.*'));
  const { pathname } = new URL(request.url());
  return method === request.method() && new RegExp(`^/api/v1${pattern}$`).test(pathname);
}

/** What the device keeps of saves that are on their way. */
export const keptSaves = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const opening = indexedDB.open('ostrel-saves');
        opening.onsuccess = () => {
          const { result } = opening;
          if (!result.objectStoreNames.contains('saves')) return resolve('');
          const reading = result.transaction('saves').objectStore('saves').getAll();
          reading.onsuccess = () => resolve(JSON.stringify(reading.result));
        };
      }),
  );
