import type { Page } from '@playwright/test';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { rowOf } from '#e2e/harness/controls.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export function addItem({ api }: SignedIn, item: NewItem): Promise<Item> {
  return api.post<Item>('/api/inventory/items', item);
}

export async function runRowAction(page: Page, row: string, action: string): Promise<void> {
  await rowOf(page, row).getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('menuitem', { name: action }).click();
}
