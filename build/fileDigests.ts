/*
 * Hashes the finished output folder once the bundle is closed, and writes the result into that
 * same folder as JSON. The folder is known only after Vite has resolved its configuration, so
 * `closeBundle` depends on `configResolved` having run.
 */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import type { Plugin } from 'vite';

const listName = 'ota-builtin-hashes.json';

/** Lists every file of the built client with its digest and size, for the phone shell's updates. */
export function fileDigests(): Plugin {
  let folder = '';
  return {
    name: 'ostrel-file-digests',
    apply: 'build',
    configResolved: (config) => {
      folder = resolve(config.root, config.build.outDir);
    },
    closeBundle: () => {
      // Leaves out the list itself, which an earlier build may have left there. Backslashes become
      // forward slashes, so that paths are the same on Windows, and sorting makes the order
      // independent of the file system.
      const files = readdirSync(folder, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && entry.name !== listName)
        .map((entry) => relative(folder, join(entry.parentPath, entry.name)).replaceAll('\\', '/'))
        .sort();
      const digests = Object.fromEntries(
        files.map((path) => {
          const bytes = readFileSync(join(folder, path));
          return [
            path,
            { sha256: createHash('sha256').update(bytes).digest('hex'), size: bytes.length },
          ];
        }),
      );
      writeFileSync(join(folder, listName), `${JSON.stringify({ files: digests }, null, 2)}\n`);
    },
  };
}
