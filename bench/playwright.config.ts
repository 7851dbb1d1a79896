import { defineConfig } from '@playwright/test';
import { findChromium } from '#tooling/chromium.ts';

export default defineConfig({
  testMatch: '**/*.bench.ts',
  globalSetup: '../tooling/demo-data.ts',
  outputDir: '../test-results/bench',
  // One at a time, so that no benchmark slows another.
  workers: 1,
  reporter: 'list',
  timeout: 300_000,
  expect: { timeout: 60_000 },
  use: {
    viewport: { width: 1360, height: 860 },
    reducedMotion: 'reduce',
    serviceWorkers: 'block',
    launchOptions: { executablePath: findChromium() },
  },
});
