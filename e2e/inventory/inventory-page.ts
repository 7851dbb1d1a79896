import type { Page } from '@playwright/test';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { rowAction, rowOf } from '#e2e/harness/controls.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export function addItem({ api }: SignedIn, item: NewItem): Promise<Item> {
  return api.post<Item>('/api/inventory/items', item);
}

export function runRowAction(page: Page, row: string, action: string): Promise<void> {
  return rowAction(rowOf(page, row), action);
}
