/*
 * Serves a temporary folder through `serveClient` and checks which copy of a file answers, with
 * what status and cache lifetime. The folder is filled before the first request and removed after
 * the last test.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Hono } from 'hono';
import { afterAll, expect, test } from 'vitest';
import { serveClient } from './clientFiles.ts';
import type { Api } from './family.ts';

const root = mkdtempSync(join(tmpdir(), 'ostrel-'));
afterAll(() => rmSync(root, { recursive: true }));
mkdirSync(join(root, 'assets'));
// Each file contains its own name, so the text of an answer shows which copy was sent.
for (const name of ['index.html', 'index.html.gz', 'assets/a.js', 'assets/a.js.br']) {
  writeFileSync(join(root, name), name);
}
const app: Api = new Hono();
serveClient(app, root);

const forGood = 'public, max-age=31536000, immutable';

// `assets/a.js` holds 11 bytes, so a range from 999 starts past its end.
test.each([
  ['/assets/a.js', { 'Accept-Encoding': 'gzip, br' }, 200, 'assets/a.js.br', forGood],
  ['/assets/a.js', { Range: 'bytes=2-999' }, 200, 'assets/a.js', forGood],
  ['/wallet', { 'Accept-Encoding': 'gzip, br' }, 200, 'index.html.gz', 'no-cache'],
  ['/assets/gone.js', {}, 404, '404 Not Found', 'no-cache'],
  ['/assets/a.js', { Range: 'bytes=999-' }, 416, '', null],
  ['/wallet', { Range: 'bytes=5-2' }, 416, '', null],
])('%s with %o answers %i', async (path, headers, status, text, lifetime) => {
  const answer = await app.request(path, { headers });
  expect([answer.status, await answer.text()]).toEqual([status, text]);
  expect(answer.headers.get('Cache-Control')).toBe(lifetime);
});
