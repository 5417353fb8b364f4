import { defineConfig } from '@playwright/test';
import type { Options } from '../e2e/test.ts';
import config from '../playwright.config.ts';

/** Measures the production build, one test at a time. No figure makes a test fail. */
export default defineConfig<Options>({
  testDir: '.',
  testMatch: '*.bench.ts',
  workers: 1,
  timeout: 60_000,
  reporter: [['./tableReporter.ts']],
  use: { ...config.use, idleFetching: true, trace: 'off', viewport: { width: 1280, height: 800 } },
});
