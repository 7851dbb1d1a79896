import { defineConfig } from 'vitest/config';
import { buildConstants } from './tooling/build/constants.ts';
import { findPages } from './tooling/build/pages.ts';

export default defineConfig({
  define: buildConstants(findPages(), {}),
  test: {
    pool: 'threads',
    fsModuleCache: true,
    reporters: ['dot'],
    // What is entered in every order, a hundred times over, takes a busy machine half a minute.
    testTimeout: 180_000,
    hookTimeout: 60_000,
    restoreMocks: true,
    unstubGlobals: true,
    projects: [
      // Page code keeps state in its modules, so each file gets them afresh.
      { extends: true, test: { name: 'pages', include: ['web/**/*.test.{ts,tsx}'] } },
      // Server code keeps its state in the store, which each file gets afresh, so the modules can stay loaded.
      {
        extends: true,
        test: { name: 'server', include: ['{server,contract,desktop,tooling}/**/*.test.ts'], isolate: false },
      },
    ],
  },
});
