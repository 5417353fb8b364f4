import { join } from 'node:path';
import { buildOwnPages, type OwnPages } from '../ownPages.ts';
import { expect, expectAccessible, signIn, test as withServer } from '../test.ts';

/** Pages on which every path is drawn by the shell with the sample apps of this folder. */
export const test = withServer.extend<object, { sampleShell: OwnPages }>({
  sampleShell: [
    ({ browserName: _ }, use) => buildOwnPages(import.meta.dirname, '/sample-shell/', use),
    { scope: 'worker', timeout: 60_000 },
  ],
  context: async ({ context, server, sampleShell }, use) => {
    await context.route(`${server}/**`, (route) => {
      const { pathname } = new URL(route.request().url());
      // These files are no build that the server could offer.
      if (pathname === '/shell/manifest.json') return route.fulfill({ status: 404 });
      const opensPage = route.request().isNavigationRequest() && !pathname.includes('.');
      if (!opensPage) return route.fallback();
      return route.fulfill({ path: join(sampleShell.folder, 'index.html') });
    });
    await sampleShell.serve(context, server);
    await use(context);
  },
});

export { expect, expectAccessible, signIn };
