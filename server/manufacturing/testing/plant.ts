/*
 * Posts to the API as whoever is signed in: one helper logs a manufacturing action and unwraps it
 * from the answer, the other creates a goods item and keeps just its id.
 */
import type { Item } from '#contract/inventory/item.ts';
import type { Details, ManufacturingAction } from '#contract/manufacturing/action.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export async function record({ api }: SignedIn, actionType: string, details: Details): Promise<ManufacturingAction> {
  return (await api.post<{ action: ManufacturingAction }>('/api/manufacturing/actions', { actionType, details }))
    .action;
}

export async function stockedItem({ api }: SignedIn, name: string): Promise<string> {
  return (await api.post<Item>('/api/inventory/items', { name, itemType: 'goods' })).itemId;
}
