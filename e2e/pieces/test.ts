import { serveOwnPages } from '../ownPages.ts';
import { expect, expectAccessible, test as withServer } from '../test.ts';

interface Fixtures {
  /** Opens `<name>.page.tsx` of this folder, on the address of the test's own server. */
  openPieces: (name: string) => Promise<void>;
}

export const test = withServer.extend<Fixtures>({
  openPieces: [
    async ({ context, page, server }, use) => {
      await serveOwnPages(context, server, { source: import.meta.dirname, path: '/pieces/' });
      await use(async (name) => {
        await page.goto(`/pieces/index.html?${name}`);
        await page.locator('main').waitFor();
        // The browser drops a tap that a busy page takes too long to answer.
        await page.evaluate(async () => {
          let started: number;
          do {
            started = performance.now();
            await new Promise((goOn) => requestAnimationFrame(goOn));
          } while (performance.now() - started > 50);
        });
      });
    },
    // The first test builds the pages, which must not count towards its own timeout.
    { scope: 'test', timeout: 120_000 },
  ],
});

export { expect, expectAccessible };
