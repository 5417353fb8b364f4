import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Sample } from '#server/family.ts';
import { test as base } from '../e2e/test.ts';

export { signIn } from '../e2e/test.ts';

type Serve = typeof import('#server/serve.ts');

interface Fixtures {
  /** Adds years of records to the sample account, through the family's own rules. */
  fill(write: Sample): void;
}

/** As in real use: with real clocks, and a page that prefetches while it is idle. */
export const test = base.extend<Fixtures>({
  running: async ({ timezoneId }, use) => {
    const built = pathToFileURL(resolve(process.env.DIST ?? 'dist', 'server/serve.mjs')).href;
    const { startServer }: Serve = await import(built);
    const running = await startServer({
      file: ':memory:',
      host: '127.0.0.1',
      port: 0,
      zone: timezoneId,
      say: () => {},
    });
    await use(running);
    await running.close();
  },
  page: async ({ context }, use) => use(await context.newPage()),
  fill: async ({ running: { services, userId } }, use) =>
    use((write) => services.store.together(() => write(services, userId))),
});
