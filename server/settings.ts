import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { AppOptions } from './app.ts';

/** The environment variables for the records, for the built server and the dev server. */
export function recordSettings(): Pick<AppOptions, 'file' | 'demoPassword'> {
  const { OSTREL_DATA: folder = 'data', DEMO_PASSWORD: demoPassword } = process.env;
  // Other accounts on this machine must not be able to read a person's records.
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  return { file: join(folder, 'ostrel.db'), demoPassword };
}
