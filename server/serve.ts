import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type ServerType, serve } from '@hono/node-server';
import { type AppOptions, createApp, type Inside } from './app.ts';
import { serveClient } from './clientFiles.ts';

/** Serves the built client and the small server on one port; port 0 selects a free one. */
export async function startServer(
  options: AppOptions & { host: string; port: number },
): Promise<Inside & { port: number; close(): Promise<void> }> {
  const client = join(dirname(fileURLToPath(import.meta.url)), '../client');
  const app = createApp(options);
  const { services, userId } = app;

  serveClient(app, client);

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
 * Any website can point its own domain at this machine, and would then be treated like the client. So
 * a server that only listens locally also only answers to local host names.
 */
function isThisMachine(host: string): boolean {
  return /^((.+\.)?localhost|127(\.\d+){3}|\[?::1\]?)$/.test(host);
}

function closeServer(server: ServerType): Promise<void> {
  if ('closeAllConnections' in server) server.closeAllConnections();
  return new Promise((resolve) => server.close(() => resolve()));
}
