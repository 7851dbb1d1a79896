import type { Page } from '@playwright/test';

/** Opens the mail page with this token on the device. */
export async function openMail(page: Page, token: string): Promise<void> {
  await page.goto('/mail/manifest.webmanifest');
  await page.evaluate((stored) => localStorage.setItem('vexla_mail_token', stored), token);
  await page.goto('/mail/');
  await page.locator('#whoChip').waitFor();
}

const rail = (page: Page) => page.getByRole('navigation', { name: 'Folders and pages' });
export const railLink = (page: Page, name: string) => rail(page).getByTitle(name, { exact: true });
export const letterRows = (page: Page) => page.locator('.mail-row');
export const letterRow = (page: Page, subject: string) => letterRows(page).filter({ hasText: subject });
export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
