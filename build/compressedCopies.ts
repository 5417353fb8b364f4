import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Plugin } from 'vite';

/** Writes `.br` and `.gz` copies beside each built text file, for a server to send instead. */
export function compressedCopies(): Plugin {
  let folder = '';
  return {
    name: 'ostrel-compressed-copies',
    apply: 'build',
    configResolved: (config) => {
      folder = resolve(config.root, config.build.outDir);
    },
    closeBundle: {
      // After the list of digests, which only names the plain files.
      order: 'post',
      sequential: true,
      handler: async () => {
        const texts = (await readdir(folder, { recursive: true })).filter((path) =>
          /\.(js|css|html|svg|json|webmanifest)$/.test(path),
        );
        await Promise.all(texts.map((path) => writeCopies(join(folder, path))));
      },
    },
  };
}

async function writeCopies(path: string): Promise<void> {
  const bytes = await readFile(path);
  if (bytes.length < smallest) return;
  const quality = bytes.length > largestAtBest ? 9 : 11;
  const params = { [constants.BROTLI_PARAM_QUALITY]: quality };
  await writeFile(`${path}.br`, await promisify(brotliCompress)(bytes, { params }));
  await writeFile(`${path}.gz`, await promisify(gzip)(bytes, { level: 9 }));
}

/** Smaller files gain nothing. */
const smallest = 256;
/** Brotli's highest level takes seconds per megabyte: too long for icon sets, which are rarely fetched. */
const largestAtBest = 600_000;
