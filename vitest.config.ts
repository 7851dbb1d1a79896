import { defineConfig } from 'vitest/config';
import { buildConstants } from './tooling/build/constants.ts';
import { findPages } from './tooling/build/pages.ts';

export default defineConfig({
  define: buildConstants(findPages(), {}),
  test: {
    include: ['{web,contract,server,desktop,tooling}/**/*.test.{ts,tsx}'],
    pool: 'threads',
    reporters: ['dot'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
  },
});
