import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type ServerType, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Context } from 'hono';
import { type AppOptions, createApp } from './app.ts';
import { readShellManifest } from './shellManifest.ts';

/** Serves the built client and the small server on one port; port 0 takes a free one. */
export function startServer(
  options: AppOptions & { host: string; port: number },
): Promise<{ port: number; close(): Promise<void> }> {
  const client = join(dirname(fileURLToPath(import.meta.url)), '../client');
  const app = createApp(options);

  app.get('/shell/manifest.json', (c) => c.json(readShellManifest(client)));
  app.use('*', serveStatic({ root: client, onFound: setLifetime }));
  // What an older page asks for after an update is gone; the start page must not stand in for it.
  app.get('/assets/*', (c) => c.notFound());
  app.get('/privacypolicy', serveStatic({ root: client, path: 'privacypolicy.html' }));
  app.get('*', serveStatic({ root: client, path: 'index.html', onFound: setLifetime }));

  return new Promise((resolve, reject) => {
    const server: ServerType = serve(
      { fetch: app.fetch, hostname: options.host, port: options.port },
      ({ port }) => resolve({ port, close: () => closeServer(server) }),
    );
    server.once('error', reject);
  });
}

/** Files named by their content never change; everything else is asked for again. */
function setLifetime(_path: string, c: Context): void {
  const named = c.req.path.startsWith('/assets/');
  c.header('Cache-Control', named ? 'public, max-age=31536000, immutable' : 'no-cache');
}

function closeServer(server: ServerType): Promise<void> {
  if ('closeAllConnections' in server) server.closeAllConnections();
  return new Promise((resolve) => server.close(() => resolve()));
}
