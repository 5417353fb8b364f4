import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { test as base, expect, type Page } from '@playwright/test';
import axe from 'axe-core';
import type { TokenPair } from '#/api/tokens.ts';
import { testClock } from '#server/testClock.ts';
import { addNewcomer } from './newcomer.js';
import { type Timers, timersOf } from './timers.ts';

/** The present in every browser test. */
const testDay = '2026-03-09T10:30:00+01:00';

type Serve = typeof import('#server/serve.ts');

export interface Options {
  /** Whether screens are prefetched while the page is idle, as they are outside the tests. */
  idleFetching: boolean;
}

interface Fixtures {
  /** This test's own server, in memory, with its own sample data. */
  running: Awaited<ReturnType<Serve['startServer']>>;
  /** Its address. */
  server: string;
  /** The page with the sample user signed in, before anything is opened in it. */
  signedIn: Page;
  /** The same for a user without any records. */
  newcomer: Page;
  /** The sample user's Home, for tests that start there. */
  home: Page;
  timers: Timers;
  /** Moves the clocks of the page and the server forward by this many seconds. No timer fires. */
  moveClocks: (seconds: number) => Promise<void>;
  serverClock: ReturnType<typeof testClock>;
}

export const test = base.extend<Options & Fixtures>({
  idleFetching: [false, { option: true }],
  serverClock: async ({ browserName: _ }, use) => use(testClock(testDay)),
  running: async ({ serverClock, timezoneId }, use) => {
    const built = pathToFileURL(resolve(process.env.DIST ?? 'dist', 'server/serve.mjs')).href;
    const { startServer }: Serve = await import(built);
    const running = await startServer({
      file: ':memory:',
      host: '127.0.0.1',
      port: 0,
      now: serverClock.now,
      wait: serverClock.wait,
      zone: timezoneId,
      say: () => {},
    });
    await use(running);
    await running.close();
  },
  server: async ({ running }, use) => use(`http://127.0.0.1:${running.port}`),
  baseURL: async ({ server }, use) => use(server),
  page: async ({ page, idleFetching }, use, run) => {
    await page.clock.setFixedTime(testDay);
    if (!idleFetching) {
      await page.context().addInitScript(() => {
        window.requestIdleCallback = () => 0;
      });
    }
    const route = page.route.bind(page);
    page.route = async (...given) => {
      const routed = await route(...given);
      // The page hears of its first route only now: what a press sent at once would pass it by. One that is
      // loading anew, where this fails, knows from the start.
      await page.evaluate(() => {}).catch(() => {});
      return routed;
    };
    await use(page);
    // An answer that its test changes can still be under way: it must not fail the test, nor the next one.
    if (!page.isClosed()) await page.unrouteAll({ behavior: 'ignoreErrors' });
    if (run.status !== run.expectedStatus) await printPage(page, run.title);
  },
  signedIn: async ({ page, server }, use) => {
    await keepTokens(page, await openSession(page, server));
    await use(page);
  },
  newcomer: async ({ page, server }, use) => {
    await keepTokens(page, await openSession(page, server, await addNewcomer(server)));
    await use(page);
  },
  home: async ({ signedIn }, use) => {
    await signedIn.goto('/');
    // Before that, the shell doesn't handle any keys.
    await signedIn.getByRole('main').waitFor();
    await use(signedIn);
  },
  timers: async ({ page }, use) => use(timersOf(page)),
  moveClocks: async ({ page, serverClock }, use) => {
    await use(async (seconds) => {
      serverClock.pass(seconds);
      await page.clock.setFixedTime((await page.evaluate(() => Date.now())) + seconds * 1000);
    });
  },
});

export { expect };

/** Prints what was on the page when its test failed: in CI, only the log is left. */
async function printPage(page: Page, title: string): Promise<void> {
  const content = await page.ariaSnapshot({ mode: 'ai', timeout: 5000 }).catch(String);
  console.log(`On view at the end of “${title}”: ${page.url()}\n${content}`);
}

/** Signs the sample user in without the form, and opens Home. */
export async function signIn(page: Page, server: string): Promise<void> {
  await keepTokens(page, await openSession(page, server));
  await page.goto('/');
}

/** Returns the tokens of a new sign-in, by default the sample user's. The page doesn't store them. */
export async function openSession(
  page: Page,
  server: string,
  data = { login: 'demo', password: 'demo' },
): Promise<TokenPair> {
  const answer = await page.request.post(`${server}/api/v1/iam/auth/password/sign-in`, { data });
  return (await answer.json()).data;
}

/** Signs in the owner of these tokens, from the next page load on. */
export async function keepTokens(page: Page, tokens: TokenPair): Promise<void> {
  // A page without scripts: the client must start with the tokens in place.
  await page.goto('/privacypolicy.html');
  await page.evaluate((pair) => {
    localStorage.setItem('ostrel-auth-token', pair.access_token);
    localStorage.setItem('ostrel-refresh-token', pair.refresh_token);
  }, tokens);
}

/** An open menu or list, like a dialog, needs no landmark around it. */
const regionMatcher = 'dialog, [role=dialog], [role=alertdialog], [role=menu], [role=listbox], svg';
const axeOptions = {
  resultTypes: ['violations' as const],
  // Only each element's HTML is reported, and selectors take long to compute.
  selectors: false,
  rules: { region: { enabled: true, checks: { region: { options: { regionMatcher } } } } },
};

/** Fails if the current page breaks a rule of accessibility. */
export async function expectAccessible(page: Page): Promise<void> {
  // Before that the page is still blank.
  await page.locator('main').first().waitFor({ state: 'attached' });
  // A menu or a dialog that is still fading has too little contrast.
  await expect.poll(() => accessibilityFindings(page)).toEqual([]);
}

export async function accessibilityFindings(page: Page): Promise<string[]> {
  // Once per page: loading the script takes longer than a scan.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  return page.evaluate(async (options) => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(options);
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(' ')}`);
  }, axeOptions);
}
