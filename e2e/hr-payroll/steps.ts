/*
 * Opens a menu by its button, then clicks the entry with that name.
 */
import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';

export async function chooseFromMenu(page: Page, menu: string, entry: string): Promise<void> {
  await press(page, menu);
  await page.getByRole('menuitem', { name: entry }).click();
}
