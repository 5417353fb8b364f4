import { defineConfig, devices } from '@playwright/test';
import { findChromium } from './e2e/chromium.js';

/** Milliseconds to wait after every action, to reveal tests that depend on the machine's speed. */
const stall = Number(process.env.STALL ?? 0);

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // A test that only passes on the second run is listed as flaky, and must be fixed: in CI it fails.
  retries: 1,
  failOnFlakyTests: Boolean(process.env.CI),
  reporter: [['list']],
  // A busy machine is slow, not wrong.
  timeout: 60_000 + 100 * stall,
  expect: { timeout: 15_000 },
  use: {
    launchOptions: {
      executablePath: findChromium(),
      slowMo: stall,
      // No test may reach another host. A route isn't needed for that, and would disable the cache.
      args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE *localhost'],
    },
    actionTimeout: 20_000 + 10 * stall,
    locale: 'en-GB',
    timezoneId: 'Europe/Berlin',
    trace: 'on-first-retry',
  },
  projects: [
    {
      name: 'computer',
      use: { viewport: { width: 1280, height: 800 } },
      grepInvert: /@phone/,
    },
    {
      name: 'phone',
      use: { ...devices['Pixel 7'], viewport: { width: 390, height: 844 } },
      grep: /@phone|@everywhere/,
    },
  ],
});
