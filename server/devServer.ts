import { getRequestListener } from '@hono/node-server';
import type { Plugin } from 'vite';
import { recordSettings } from './settings.ts';

/** Runs the small server inside the dev server, so that one command starts both, with live reload. */
export function devServer(): Plugin {
  return {
    name: 'ostrel-dev-server',
    apply: 'serve',
    configureServer: (vite) => {
      const settings = recordSettings();
      let loaded: unknown;
      let listener: ReturnType<typeof getRequestListener> | undefined;
      let store: { close(): void } | undefined;
      const closeStore = () => {
        store?.close();
        store = undefined;
        listener = undefined;
      };
      vite.httpServer?.once('close', closeStore);
      vite.middlewares.use(async (request, response, next) => {
        if (!/^\/(api|shell)\//.test(request.url ?? '')) return next();
        try {
          // Vite returns the same module until a file of the server has changed.
          const server = await vite.ssrLoadModule('/server/app.ts');
          if (!listener || loaded !== server.createApp) {
            closeStore();
            const app = server.createApp(settings);
            store = app.services.store;
            loaded = server.createApp;
            listener = getRequestListener(app.fetch);
          }
          await listener(request, response);
        } catch (error) {
          next(error);
        }
      });
    },
  };
}
