import type { Page } from '@playwright/test';
import { expect } from '#e2e/harness/test.ts';
import type { RunningServer } from '#server/start-server.ts';

/** Sets the flag by which a home-screen app is known. */
export async function runAsInstalledApp(page: Page): Promise<void> {
  await page.addInitScript(() => Object.defineProperty(navigator, 'standalone', { value: true }));
}

export async function askForCode(page: Page, identifier: string): Promise<void> {
  await page.getByLabel('Email or phone number').fill(identifier);
  await page.getByRole('button', { name: 'Send sign-in code' }).click();
}

/** Types the outbox's code as a person reads it out, with a blank in the middle. */
export async function signInWithCode(page: Page, server: RunningServer, email: string): Promise<void> {
  await askForCode(page, email);
  await expect(page.getByLabel('Sign-in code')).toBeFocused();
  const text = server.outbox().findLast(({ to }) => to === email)?.text ?? '';
  await page.keyboard.type(`${text.slice(0, 3)} ${text.slice(3, 6)}`);
  await page.locator('#verifyBtn').click();
}
