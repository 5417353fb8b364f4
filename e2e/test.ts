import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import AxeBuilder from '@axe-core/playwright';
import { test as base, expect, type Page } from '@playwright/test';
import type { TokenPair } from '#/api/tokens.ts';

/** The day on which every browser test takes place. */
const testDay = '2026-03-09T10:30:00+01:00';

type Serve = typeof import('#server/serve.ts');

interface Fixtures {
  /** The address of this test's own server, with its own sample data. */
  server: string;
  /** A page on which the sample user is signed in. */
  home: Page;
}

export const test = base.extend<Fixtures>({
  server: async ({ browserName: _ }, use) => {
    const built = pathToFileURL(resolve(process.env.DIST ?? 'dist', 'server/serve.mjs')).href;
    const { startServer }: Serve = await import(built);
    const { port, close } = await startServer({
      file: ':memory:',
      host: '127.0.0.1',
      port: 0,
      now: () => new Date(testDay),
      say: () => {},
    });
    await use(`http://127.0.0.1:${port}`);
    await close();
  },
  baseURL: async ({ server }, use) => use(server),
  page: async ({ page }, use) => {
    await page.clock.setFixedTime(testDay);
    await use(page);
  },
  home: async ({ page, server }, use) => {
    await signIn(page, server);
    await use(page);
  },
});

export { expect };

/** Signs the sample user in without the form. */
export async function signIn(page: Page, server: string): Promise<void> {
  const tokens = await openSession(page, server);
  // A page without scripts: the client must start with the tokens in place.
  await page.goto('/privacypolicy.html');
  await keepTokens(page, tokens);
  await page.goto('/');
}

/** Gives the tokens of a new sign-in, by default the sample user's; the page keeps none. */
export async function openSession(
  page: Page,
  server: string,
  data = { login: 'demo', password: 'demo' },
): Promise<TokenPair> {
  const answer = await page.request.post(`${server}/api/v1/iam/auth/password/sign-in`, { data });
  return (await answer.json()).data;
}

/** Whoever the tokens belong to is signed in from the next page on. */
export function keepTokens(page: Page, tokens: TokenPair): Promise<void> {
  return page.evaluate((pair) => {
    localStorage.setItem('ostrel-auth-token', pair.access_token);
    localStorage.setItem('ostrel-refresh-token', pair.refresh_token);
  }, tokens);
}

/** An open menu or list, like a dialog, needs no landmark around it. */
const regionMatcher = 'dialog, [role=dialog], [role=alertdialog], [role=menu], [role=listbox], svg';
const axeOptions = {
  rules: { region: { enabled: true, checks: { region: { options: { regionMatcher } } } } },
};

/** Fails when the page on view breaks a rule of accessibility. */
export async function expectAccessible(page: Page): Promise<void> {
  const { violations } = await new AxeBuilder({ page }).options(axeOptions).analyze();
  expect(
    violations.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(' ')}`),
  ).toEqual([]);
}
