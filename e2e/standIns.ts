import { resolve } from 'node:path';
import type { Page } from '@playwright/test';
import type { ShellState } from '../standIns/standIn.ts';
import { expect, openSession, test as withServer } from './test.ts';

type Shell = 'desktop' | 'phone';

interface Fixtures {
  /** Opens a path inside a stand-in shell, signed in unless the state says otherwise. */
  openShell: (shell: Shell, path: string, state?: Partial<ShellState>) => Promise<void>;
}

/** Each is built on first use. */
const scripts: Partial<Record<Shell, Promise<string>>> = {};

export const test = withServer.extend<Fixtures>({
  openShell: async ({ page, server }, use) => {
    await use(async (shell, path, state = {}) => {
      const tokens = await openSession(page, server);
      const secrets = { [`session:${server}`]: JSON.stringify(tokens) };
      await page.addInitScript(
        (given) => {
          window.standInState = given;
        },
        { secrets, ...state },
      );
      scripts[shell] ??= bundle(shell);
      await page.addInitScript({ content: await scripts[shell] });
      await page.goto(path);
    });
  },
});

export { expect };

/** One classic script, so that the shell is there before the page's own scripts run. */
async function bundle(shell: Shell): Promise<string> {
  const { build } = await import('vite');
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      lib: { entry: resolve(`standIns/${shell}.ts`), formats: ['iife'], name: 'shell' },
    },
  });
  const [output] = [result].flat();
  if (!output || !('output' in output)) throw new Error(`No ${shell} shell was built.`);
  return output.output[0].code;
}

/** The arguments of each call that the page has made to this operation of the shell. */
export function askedOf(page: Page, operation: string): Promise<unknown[][]> {
  return page.evaluate(
    (name) =>
      (window.standIn?.calls ?? []).filter(([asked]) => asked === name).map(([, ...sent]) => sent),
    operation,
  );
}

/** Makes an operation of the shell fail with an error text, or work again. */
export function letFail(page: Page, operation: string, text?: string): Promise<void> {
  return page.evaluate(
    ([name, failure]) => {
      if (window.standIn) window.standIn.failures[name] = failure;
    },
    [operation, text] as const,
  );
}
