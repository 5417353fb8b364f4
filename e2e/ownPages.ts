import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext } from '@playwright/test';

/** Kept here rather than in a worker fixture: each set of those starts a browser of its own. */
const built = new Map<string, Promise<string>>();

/**
 * Serves pages that only exist for the tests, under a path of the server's address: a folder with an
 * index.html, built like the client itself on first use. Returns where the built files are.
 */
export async function serveOwnPages(
  context: BrowserContext,
  server: string,
  { source, path }: { source: string; path: string },
): Promise<string> {
  const building = built.get(source) ?? buildPages(source, path);
  built.set(source, building);
  const folder = await building;
  await context.route(`${server}${path}**`, (route) => {
    const { pathname } = new URL(route.request().url());
    return route.fulfill({ path: join(folder, pathname.slice(path.length)) });
  });
  return folder;
}

async function buildPages(source: string, path: string): Promise<string> {
  const { build } = await import('vite');
  const { default: react } = await import('@vitejs/plugin-react');
  const { icons } = await import('../build/icons.ts');
  const folder = mkdtempSync(join(tmpdir(), 'ostrel-pages-'));
  process.once('exit', () => rmSync(folder, { recursive: true }));
  await build({
    configFile: false,
    root: source,
    base: path,
    plugins: [react(), icons()],
    build: { outDir: folder, emptyOutDir: true, minify: false, reportCompressedSize: false },
    logLevel: 'warn',
  });
  return folder;
}
