import { defineConfig } from 'vitest/config';
import { buildConstants } from './tooling/build/constants.ts';
import { findPages } from './tooling/build/pages.ts';

export default defineConfig({
  define: buildConstants(findPages(), {}),
  test: {
    pool: 'threads',
    reporters: ['dot'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
    projects: [
      // Page code keeps state in its modules, so each file gets them afresh.
      { extends: true, test: { name: 'pages', include: ['web/**/*.test.{ts,tsx}'] } },
      // Server tests keep apart by each founding a company, so their files can share one loaded server.
      { extends: true, test: { name: 'server', include: ['{server,contract,desktop}/**/*.test.ts'], isolate: false } },
    ],
  },
});
