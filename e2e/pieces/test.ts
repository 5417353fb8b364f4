import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { icons } from '../../build/icons.ts';
import { expect, expectAccessible, test as withServer } from '../test.ts';

interface Fixtures {
  /** Opens `<name>.page.tsx` of this folder, on the address of the test's own server. */
  openPieces: (name: string) => Promise<void>;
}

export const test = withServer.extend<Fixtures, { builtPieces: string }>({
  builtPieces: [
    async ({ browserName: _ }, use) => {
      const outDir = await mkdtemp(join(tmpdir(), 'ostrel-pieces-'));
      await build({
        configFile: false,
        root: import.meta.dirname,
        base: '/pieces/',
        plugins: [react(), icons()],
        build: { outDir, emptyOutDir: true, minify: false, reportCompressedSize: false },
        logLevel: 'warn',
      });
      await use(outDir);
      await rm(outDir, { recursive: true });
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  openPieces: async ({ page, server, builtPieces }, use) => {
    await page.route(`${server}/pieces/**`, (route) => {
      const { pathname } = new URL(route.request().url());
      return route.fulfill({ path: join(builtPieces, pathname.slice('/pieces/'.length)) });
    });
    await use(async (name) => {
      await page.goto(`/pieces/index.html?${name}`);
    });
  },
});

export { expect, expectAccessible };
