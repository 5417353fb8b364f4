import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: { include: ['{src,server,build}/**/*.test.ts'], environment: 'node' },
});
