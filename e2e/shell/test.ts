import { join } from 'node:path';
import { dashboardsOf } from '#server/home/stored.ts';
import { serveOwnPages } from '../ownPages.ts';
import { expect, expectAccessible, signIn, test as withServer } from '../test.ts';

/** Pages on which the shell renders every path with the sample apps of this folder. */
export const test = withServer.extend({
  /** The sample user has arranged a Home of the real apps; these tests start with a default one. */
  running: async ({ running }, use) => {
    const { services, userId } = running;
    services.store.together(() => dashboardsOf(services.store, userId).remove('all'));
    await use(running);
  },
  context: [
    async ({ context, server }, use) => {
      const pages = { source: import.meta.dirname, path: '/sample-shell/' };
      const folder = await serveOwnPages(context, server, pages);
      await context.route(`${server}/**`, (route) => {
        const { pathname } = new URL(route.request().url());
        // These files aren't a build that the server could offer.
        if (pathname === '/shell/manifest.json') return route.fulfill({ status: 404 });
        const opensPage = route.request().isNavigationRequest() && !pathname.includes('.');
        if (!opensPage) return route.fallback();
        return route.fulfill({ path: join(folder, 'index.html') });
      });
      await use(context);
    },
    // The first test builds the pages, which must not count towards its own timeout.
    { scope: 'test', timeout: 120_000 },
  ],
});

export { expect, expectAccessible, signIn };
