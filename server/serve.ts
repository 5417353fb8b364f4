import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type ServerType, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { type AppOptions, createApp } from './app.ts';
import { readShellManifest } from './shellManifest.ts';

/** Serves the built client and the small server on one port; port 0 takes a free one. */
export function startServer(
  options: AppOptions & { host: string; port: number },
): Promise<{ port: number; close(): Promise<void> }> {
  const client = join(dirname(fileURLToPath(import.meta.url)), '../client');
  const app = createApp(options);

  // Files named by their content never change; the start page must always be asked for again.
  app.use('/assets/*', async (c, next) => {
    await next();
    if (c.res.ok) c.header('Cache-Control', 'public, max-age=31536000, immutable');
  });
  app.get('/shell/manifest.json', (c) => c.json(readShellManifest(client)));
  app.use('*', serveStatic({ root: client }));
  app.get('*', serveStatic({ root: client, path: 'index.html' }));

  return new Promise((resolve) => {
    const server: ServerType = serve(
      { fetch: app.fetch, hostname: options.host, port: options.port },
      ({ port }) => resolve({ port, close: () => closeServer(server) }),
    );
  });
}

function closeServer(server: ServerType): Promise<void> {
  if ('closeAllConnections' in server) server.closeAllConnections();
  return new Promise((resolve) => server.close(() => resolve()));
}
