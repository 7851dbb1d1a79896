import { signal } from '@preact/signals';
import type { WholesaleBook } from '#contract/inventory/catalog.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

export const wholesaleBook = createResource(() => tenantApi.get<WholesaleBook>('/inventory/wholesale'));

/** By item id, what was typed or filled since the last save; null for an emptied field. It outlives paging and tabs. */
export const typedPrices = signal<ReadonlyMap<string, number | null>>(new Map());
