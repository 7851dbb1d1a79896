import path from 'node:path';
import { test as base, expect } from '@playwright/test';
import type { SignedIn } from '#server/platform/signed-in.ts';
import type { RunningServer } from '#server/start-server.ts';
import { startOnDemoData } from '#tooling/demo-data.ts';
import { type Faults, watchForFaults } from './faults.ts';
import { storeSession } from './sign-in.ts';

export { expect };

export const PHONE = { width: 360, height: 740 };

export const WEB_DIR = path.resolve(import.meta.dirname, '../../dist/web');

interface JourneyFixtures {
  /** A fresh company, whose owner is signed in on `page`. */
  company: SignedIn;
  /** The demo company, signed in on `page`. A worker's journeys share it, so only read from it. */
  demo: SignedIn;
  /** Signs `page` in as another member, such as `company.addMember(…)`, optionally with more stored keys. */
  signInAs: (member: SignedIn, stored?: Record<string, string>) => Promise<void>;
  faults: Faults;
}

export const test = base.extend<JourneyFixtures, { server: RunningServer }>({
  server: [
    // oxlint-disable-next-line no-empty-pattern -- Playwright reads a fixture's needs from this pattern
    async ({}, provide) => {
      const server = await startOnDemoData(WEB_DIR);
      await provide(server);
      await server.close();
    },
    { scope: 'worker' },
  ],

  baseURL: ({ server }, provide) => provide(server.url),

  signInAs: ({ context, server }, provide) =>
    provide((member, stored) => storeSession(context, server.url, member, stored)),

  async company({ server, signInAs }, provide) {
    const owner = server.createCompany();
    await signInAs(owner);
    await provide(owner);
  },

  async demo({ server, signInAs }, provide) {
    const owner = await server.demoOwner();
    await signInAs(owner);
    await provide(owner);
  },

  faults: [
    async ({ context }, provide) => {
      const faults = watchForFaults(context);
      await provide(faults);
      expect(faults.unexpected(), 'faults during the journey').toEqual([]);
    },
    { auto: true },
  ],
});
