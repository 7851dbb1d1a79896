/*
 * Holds the steps that tests of the mail page share: getting in with a token or a password,
 * connecting an outside mailbox, and finding rows, folders and buttons. `openMail` comes before
 * the helpers that work on the page, while `connectOutsideAccount` talks to the server alone.
 */
import type { Page } from '@playwright/test';
import { MAILBOX_PASSWORD } from '#server/mail/testing/hosted-company.ts';
import { expect } from '../harness/test.ts';

/** Opens the mail page with this token on the device. */
export async function openMail(page: Page, token: string): Promise<void> {
  // Local storage belongs to an origin, so something from it has to be loaded before the token can
  // be written. The manifest does that without starting the app, which then finds the token at its
  // first load.
  await page.goto('/mail/manifest.webmanifest');
  await page.evaluate((stored) => localStorage.setItem('vexla_mail_token', stored), token);
  await page.goto('/mail/');
  await page.locator('#whoChip').waitFor();
}

/** Answers its address. The sandbox takes the first password it is given for the true one. */
export async function connectOutsideAccount(page: Page, token: string): Promise<string> {
  const email = 'asha@elsewhere.test';
  const servers = { imapHost: 'imap.elsewhere.test', imapPort: 993, smtpHost: 'smtp.elsewhere.test', smtpPort: 465 };
  const reply = await page.request.post('/api/mail/external-accounts', {
    data: { email, password: 'outside-password', senderName: 'Asha', ...servers },
    headers: { Authorization: `Bearer ${token}` },
  });
  expect(reply.ok()).toBe(true);
  return email;
}

const rail = (page: Page) => page.getByRole('navigation', { name: 'Folders and pages' });
export const railLink = (page: Page, name: string) => rail(page).getByTitle(name, { exact: true });
export const letterRows = (page: Page) => page.locator('.mail-row');
export const letterRow = (page: Page, subject: string) => letterRows(page).filter({ hasText: subject });
export async function signInByPassword(page: Page, mailbox: string): Promise<void> {
  await page.getByLabel('Email address').fill(mailbox);
  await press(page, 'Continue');
  await page.getByLabel('Mailbox password').fill(MAILBOX_PASSWORD);
  await press(page, 'Sign in');
}
/**
 * Takes the last match, so a button in a dialog placed later in the document wins over one of the
 * same name beneath it.
 */
export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
