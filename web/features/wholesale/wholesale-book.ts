/*
 * Keeps the wholesale customers and prices in memory so that other code can look them up without
 * waiting. `loadWholesaleBook` fills one shared signal, and the lookups read only that signal, so
 * until a load has succeeded no customer counts as wholesale.
 */
import { type ReadonlySignal, signal } from '@preact/signals';
import type { ReplyOf } from '#contract/requests.ts';
import { companyData } from '#core/session/company-data.ts';

const FRESH_FOR_MS = 60_000;

interface PriceBook {
  customers: ReadonlySet<string>;
  /** By item id, in the item's own currency. */
  prices: ReadonlyMap<string, number>;
}

const ADDRESS = 'GET /inventory/wholesale/document-pricing';

type Reply = ReplyOf<typeof ADDRESS>;

const book = signal<PriceBook>({ customers: new Set(), prices: new Map() });
/**
 * Zero makes the first load count as stale.
 */
let readAt = 0;
let inFlight: Promise<void> | undefined;

export const wholesaleBook: ReadonlySignal<PriceBook> = book;

function bookOf(reply: Reply): PriceBook {
  const { customers = [], prices = [] }: Reply = reply.enabled === true ? reply : {};
  // A price of 0 is kept, while -5 or a missing price is dropped, so the lookup for that item
  // gives undefined.
  const usable = prices.flatMap(({ itemId, wholesalePrice }) =>
    typeof wholesalePrice === 'number' && wholesalePrice >= 0 ? [[itemId, wholesalePrice] as const] : [],
  );
  return { customers: new Set(customers.map(({ customerId }) => customerId)), prices: new Map(usable) };
}

async function read(): Promise<void> {
  const result = await companyData.call(ADDRESS);
  // Cleared on failure too, so the next call can start a new read; `readAt` stays old and does not
  // hold it back.
  inFlight = undefined;
  // A failed read keeps the book in hand, or open wholesale lines would fall back to retail.
  if (!result.ok) return;
  readAt = Date.now();
  book.value = bookOf(result.data);
}

export async function loadWholesaleBook(force = false): Promise<void> {
  if (!force && Date.now() - readAt < FRESH_FOR_MS) return;
  // Overlapping callers, forced ones included, share one request.
  inFlight ??= read();
  await inFlight;
}

export function isWholesaleCustomer(customerId: string | undefined): boolean {
  return book.value.customers.has(customerId ?? '');
}

export function wholesalePrice(customerId: string | undefined, itemId: string | undefined): number | undefined {
  return isWholesaleCustomer(customerId) ? book.value.prices.get(itemId ?? '') : undefined;
}
