/*
 * Runs the `*.e2e.ts` tests under `e2e` in parallel, after the demo data is set up.
 */
import { defineConfig } from '@playwright/test';
import { findChromium } from './tooling/chromium.ts';

/**
 * The fixed window, locale and time zone keep layout, dates and amounts from depending on the
 * machine.
 */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.e2e.ts',
  globalSetup: './tooling/demo-data.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: '75%',
  reporter: 'line',
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    viewport: { width: 1360, height: 860 },
    locale: 'en-GB',
    timezoneId: 'Africa/Dar_es_Salaam',
    reducedMotion: 'reduce',
    serviceWorkers: 'block',
    actionTimeout: 20_000,
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: findChromium(), args: ['--disable-quic'] },
  },
});
