import { signal } from '@preact/signals';
import { keptOnPage } from '#core/unsaved-work.ts';
import { inventoryData } from '../catalog/inventory-data.ts';

export const wholesaleBook = inventoryData.resource('GET /inventory/wholesale');

/** By item id, what was typed or filled since the last save; null for an emptied field. It outlives paging and tabs. */
export const typedPrices = signal<ReadonlyMap<string, number | null>>(new Map());

keptOnPage.add(() => typedPrices.peek().size > 0);
