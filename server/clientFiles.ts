import { serveStatic } from '@hono/node-server/serve-static';
import type { MiddlewareHandler } from 'hono';
import type { Api } from './family.ts';
import { readShellManifest } from './shellManifest.ts';

/** Serves the built client from a folder, as compressed copies if the browser accepts them. */
export function serveClient(app: Api, root: string): void {
  const file = (path?: string) => serveStatic({ root, path, precompressed: true });
  app.get('/shell/manifest.json', (c) => c.json(readShellManifest(root)));
  app.get('*', wholeFiles, lifetimes, file());
  // Files that an older page requests after an update are gone; they must not return the start page.
  app.get('/assets/*', (c) => c.notFound());
  app.get('/privacypolicy', file('privacypolicy.html'));
  app.get('*', file('index.html'));
}

/** Files with a hash of their content in the name never change; all others are revalidated. */
const lifetimes: MiddlewareHandler = async (c, next) => {
  await next();
  const named = c.res.ok && c.req.path.startsWith('/assets/');
  c.res.headers.set('Cache-Control', named ? 'public, max-age=31536000, immutable' : 'no-cache');
  c.res.headers.set('Vary', 'Accept-Encoding');
};

/**
 * No file here is worth requesting in parts, so a `Range` returns the whole file, as HTTP allows. A
 * range that can't be satisfied is rejected: `serveStatic` would fail on it.
 */
const wholeFiles: MiddlewareHandler = async (c, next) => {
  const range = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('Range') ?? '');
  c.req.raw.headers.delete('Range');
  await next();
  if (!range || !c.res.ok) return;
  const [first, last] = [Number(range[1]), Number(range[2] || Infinity)];
  const size = Number(c.res.headers.get('Content-Length'));
  if (first < size && first <= last) return;
  await c.res.body?.cancel();
  // Cleared first, or the new response would inherit the file's headers.
  c.res = undefined;
  c.res = new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } });
};
