import { buildOwnPages, type OwnPages } from '../ownPages.ts';
import { expect, expectAccessible, test as withServer } from '../test.ts';

interface Fixtures {
  /** Opens `<name>.page.tsx` of this folder, on the address of the test's own server. */
  openPieces: (name: string) => Promise<void>;
}

export const test = withServer.extend<Fixtures, { pieces: OwnPages }>({
  pieces: [
    ({ browserName: _ }, use) => buildOwnPages(import.meta.dirname, '/pieces/', use),
    { scope: 'worker', timeout: 60_000 },
  ],
  openPieces: async ({ context, page, server, pieces }, use) => {
    await pieces.serve(context, server);
    await use(async (name) => {
      await page.goto(`/pieces/index.html?${name}`);
    });
  },
});

export { expect, expectAccessible };
