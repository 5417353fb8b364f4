import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type ServerType, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Context } from 'hono';
import { type AppOptions, createApp, type Inside } from './app.ts';
import { readShellManifest } from './shellManifest.ts';

/** Serves the built client and the small server on one port; port 0 takes a free one. */
export async function startServer(
  options: AppOptions & { host: string; port: number },
): Promise<Inside & { port: number; close(): Promise<void> }> {
  const client = join(dirname(fileURLToPath(import.meta.url)), '../client');
  const app = createApp(options);
  const { services, userId } = app;

  app.get('/shell/manifest.json', (c) => c.json(readShellManifest(client)));
  app.use('*', serveStatic({ root: client, onFound: setLifetime }));
  // What an older page asks for after an update is gone; the start page must not stand in for it.
  app.get('/assets/*', (c) => c.notFound());
  app.get('/privacypolicy', serveStatic({ root: client, path: 'privacypolicy.html' }));
  app.get('*', serveStatic({ root: client, path: 'index.html', onFound: setLifetime }));

  const isPrivate = isThisMachine(options.host);
  const answer: typeof app.fetch = (request, ...rest) => {
    if (isPrivate && !isThisMachine(new URL(request.url).hostname)) {
      return new Response('Only this machine may use this server. The setting HOST opens it.', {
        status: 403,
      });
    }
    return app.fetch(request, ...rest);
  };

  return new Promise((resolve, reject) => {
    const server: ServerType = serve(
      { fetch: answer, hostname: options.host, port: options.port },
      ({ port }) => resolve({ services, userId, port, close: () => closeServer(server) }),
    );
    server.once('error', reject);
  });
}

/**
 * Any web page can give its own name the address of this machine, and would then be served like the
 * client. So a server that listens only here also answers only to the names of here.
 */
function isThisMachine(host: string): boolean {
  return /^((.+\.)?localhost|127(\.\d+){3}|\[?::1\]?)$/.test(host);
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
