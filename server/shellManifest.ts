import { createHash } from 'node:crypto';
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { ShellManifest } from '#/platform/platform.ts';

/** The lowest bridge version of each shell with which this interface works. */
const requires = { desktop: 1, android: 1 };

const fileList = 'ota-builtin-hashes.json';

/**
 * Describes the built interface in a folder for the shells. Its bundle is the list of files with their
 * digests: a shell downloads those that it doesn't have yet.
 */
export function readShellManifest(client: string): ShellManifest {
  const startPage = join(client, 'index.html');
  const mainScript = /<script type="module"[^>]* src="([^"]+)"/.exec(
    readFileSync(startPage, 'utf8'),
  );
  const list = readFileSync(join(client, fileList));
  return {
    build: mainScript?.[1] ?? '',
    builtAt: statSync(startPage).mtime.toISOString(),
    requires,
    bundle: {
      url: `/${fileList}`,
      sha256: createHash('sha256').update(list).digest('hex'),
      size: list.length,
    },
  };
}
