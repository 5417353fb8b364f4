import { defineConfig } from 'vitest/config';
import { icons } from './build/icons.ts';

export default defineConfig({
  plugins: [icons()],
  test: {
    include: ['{src,server,build,standIns}/**/*.test.ts'],
    environment: 'node',
    env: { TZ: 'Europe/Berlin' },
    // A busy machine is slow, not wrong.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});
