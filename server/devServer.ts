import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import type { Plugin } from 'vite';

/** Runs the small server inside the dev server, so that one command serves both, with live reload. */
export function devServer(): Plugin {
  const { OSTREL_DATA: folder = 'data', DEMO_PASSWORD: demoPassword } = process.env;
  const file = join(folder, 'ostrel.db');
  return {
    name: 'ostrel-dev-server',
    apply: 'serve',
    configureServer: (vite) => {
      // Vitest's own module runner can't load the database.
      if (process.env.VITEST) return;
      mkdirSync(folder, { recursive: true });
      let loaded: unknown;
      let listener: ReturnType<typeof getRequestListener> | undefined;
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(api|shell)\//.test(request.url ?? '')) return next();
        try {
          // The same module comes back until a file of the server has changed.
          const server = await vite.ssrLoadModule('/server/app.ts');
          if (!listener || loaded !== server.createApp) {
            loaded = server.createApp;
            listener = getRequestListener(server.createApp({ file, demoPassword }).fetch);
          }
          await listener(request, response);
        } catch (error) {
          next(error);
        }
      });
    },
  };
}
