import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext } from '@playwright/test';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { icons } from '../build/icons.ts';

/** Pages that only the tests have: a folder with an index.html, built like the client itself. */
export interface OwnPages {
  /** Where the built files are. */
  folder: string;
  /** Serves them on the server's address, under the path that they were built for. */
  serve(context: BrowserContext, server: string): Promise<void>;
}

/** Builds the pages of a folder for as long as `use` runs: once for all tests of a worker. */
export async function buildOwnPages(
  source: string,
  path: string,
  use: (pages: OwnPages) => Promise<void>,
): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'ostrel-pages-'));
  await build({
    configFile: false,
    root: source,
    base: path,
    plugins: [react(), icons()],
    build: { outDir: folder, emptyOutDir: true, minify: false, reportCompressedSize: false },
    logLevel: 'warn',
  });
  await use({
    folder,
    serve: async (context, server) => {
      await context.route(`${server}${path}**`, (route) => {
        const { pathname } = new URL(route.request().url());
        return route.fulfill({ path: join(folder, pathname.slice(path.length)) });
      });
    },
  });
  await rm(folder, { recursive: true });
}
