/*
 * Picks an option from a picker's menu, and builds an in-memory file for an upload.
 */
import type { Locator } from '@playwright/test';

/** Chooses in a `SelectField` or any picker: `choose(dialog.getByLabel('Status'), 'Paid')`. */
export async function choose(control: Locator, option: string): Promise<void> {
  await control.click();
  // Playwright can fill an input but not a button, so a control of the latter kind is just clicked
  // open.
  if (await control.evaluate((element) => element instanceof HTMLInputElement)) await control.fill(option);
  const list = control.page().locator('.option-menu');
  await list.locator('[role=option][data-i]').filter({ hasText: option }).first().click();
}

/** For `setInputFiles`. */
export function fileOf(name: string, content: string | Uint8Array, mimeType = 'application/octet-stream') {
  return { name, mimeType, buffer: Buffer.from(content) };
}
