import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { icons } from '../../build/icons.ts';
import { expect, expectAccessible, signIn, test as withServer } from '../test.ts';

/** Pages on which every path is drawn by the shell with the sample apps of this folder. */
export const test = withServer.extend<object, { builtShell: string }>({
  builtShell: [
    async ({ browserName: _ }, use) => {
      const outDir = await mkdtemp(join(tmpdir(), 'ostrel-shell-'));
      await build({
        configFile: false,
        root: import.meta.dirname,
        base: '/sample-shell/',
        plugins: [react(), icons()],
        build: { outDir, emptyOutDir: true, minify: false, reportCompressedSize: false },
        logLevel: 'warn',
      });
      await use(outDir);
      await rm(outDir, { recursive: true });
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  context: async ({ context, server, builtShell }, use) => {
    await context.route(`${server}/**`, async (route) => {
      const { pathname } = new URL(route.request().url());
      if (pathname.startsWith('/sample-shell/')) {
        return route.fulfill({ path: join(builtShell, pathname.slice('/sample-shell/'.length)) });
      }
      // These files are no build that the server could offer.
      if (pathname === '/shell/manifest.json') return route.fulfill({ status: 404 });
      const opensPage = route.request().isNavigationRequest() && !pathname.includes('.');
      if (!opensPage) return route.fallback();
      const body = await readFile(join(builtShell, 'index.html'), 'utf8');
      return route.fulfill({ contentType: 'text/html', body });
    });
    await use(context);
  },
});

export { expect, expectAccessible, signIn };
