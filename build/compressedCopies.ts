import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Plugin } from 'vite';

/** Writes `.br` and `.gz` beside each built text file, for a server to send in its place. */
export function compressedCopies(): Plugin {
  let folder = '';
  return {
    name: 'ostrel-compressed-copies',
    apply: 'build',
    configResolved: (config) => {
      folder = resolve(config.root, config.build.outDir);
    },
    closeBundle: {
      // After the list of digests, which names the plain files only.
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

/** Below this, nothing is gained. */
const smallest = 256;
/** Brotli's best takes seconds a megabyte: too long for the sets of icons, which few ever fetch. */
const largestAtBest = 600_000;
