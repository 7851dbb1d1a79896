import type { Page } from '@playwright/test';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export function addItem({ api }: SignedIn, item: NewItem): Promise<Item> {
  return api.post<Item>('/api/inventory/items', item);
}

export const rowOf = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });

export async function runRowAction(page: Page, row: string, action: string): Promise<void> {
  await rowOf(page, row).getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

export async function downloadedText(page: Page, start: () => Promise<void>): Promise<string> {
  const [download] = await Promise.all([page.waitForEvent('download'), start()]);
  return Buffer.concat(await (await download.createReadStream()).toArray()).toString();
}
