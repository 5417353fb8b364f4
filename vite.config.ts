import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { chunks } from './build/chunks.ts';
import { compressedCopies } from './build/compressedCopies.ts';
import { fileDigests } from './build/fileDigests.ts';
import { icons } from './build/icons.ts';
import { startPage } from './build/startPage.ts';
import { devServer } from './server/devServer.ts';
import { devShell } from './standIns/devShell.ts';

const { DIST = 'dist', HOST = '127.0.0.1', PORT = '4600' } = process.env;

export default defineConfig(({ isSsrBuild }) => ({
  plugins: [
    react(),
    startPage(),
    icons(),
    devServer(),
    devShell(),
    ...(isSsrBuild ? [] : [fileDigests(), compressedCopies()]),
  ],
  publicDir: isSsrBuild ? false : 'public',
  build: {
    outDir: isSsrBuild ? `${DIST}/server` : `${DIST}/client`,
    emptyOutDir: true,
    assetsInlineLimit: 0,
    // The oldest versions with URL.canParse, showPopover and checkVisibility.
    ...(!isSsrBuild && { target: ['chrome120', 'firefox125', 'safari17.4'] }),
    // In KB before compression, which makes the first script four times smaller.
    chunkSizeWarningLimit: 600,
    license: { fileName: 'licenses.md' },
    rolldownOptions: isSsrBuild
      ? {
          input: { main: 'server/main.ts', serve: 'server/serve.ts' },
          output: { entryFileNames: '[name].mjs', chunkFileNames: '[name].mjs' },
        }
      : { output: chunks },
  },
  server: { host: HOST, port: Number(PORT), strictPort: true },
  // Several dev servers of one checkout must not share their pre-bundled dependencies.
  cacheDir: `node_modules/.vite-${PORT}`,
}));
