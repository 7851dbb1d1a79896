import { computed, signal } from '@preact/signals';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { formatQuantity } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { pause } from '#core/time/pause.ts';
import { randomUuid } from '#core/uuid.ts';
import { inventoryData, type StockPlace } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import type { CountAdjustment } from './stock-take-history.ts';

/** One read of the stock serves the counts that are typed within this time. */
const GATHER_MS = 1000;

/** A count that waits longer for its comparison, as without a network, would put back what was sold meanwhile. */
const LATE_MS = 2 * 60_000;

export function signedText(quantity: number): string {
  return (quantity > 0 ? '+' : '') + formatQuantity(quantity);
}

/** `typing` tells apart two that are equal, such as the same count before and after a delivery. */
function postAdjustment(
  typing: string,
  { branchId, warehouseId }: StockPlace,
  { itemId, systemQty, physicalQty, variance }: CountAdjustment,
) {
  const body = {
    branchId,
    ...(warehouseId && { warehouseId }),
    itemId,
    movementType: variance > 0 ? ('adjustment_in' as const) : ('adjustment_out' as const),
    quantity: Math.abs(variance),
    narration: `Stock take adjustment: system ${systemQty}, counted ${physicalQty}`,
    createdByUserId: actingUserId(),
  };
  // The same key on a second try, in case the first was recorded and only its reply was lost.
  const key = [typing, itemId, systemQty, physicalQty].join(':');
  const headers = { ...headersAt({ branchId, warehouseId }), 'idempotency-key': key };
  return inventoryData.call('POST /inventory/stock-movements', { body, headers });
}

interface Count {
  counted: number;
  typedAt: number;
  /** What the system held when this was typed; absent until it has been read. */
  systemQty?: number;
  /** The stock could be read only long after the typing, so this is to be confirmed or typed again. */
  isLate?: boolean;
}

export type ReadQuantities = () => Promise<Result<ReadonlyMap<string, number>>>;

/**
 * One count of one place. Each count is held against the stock of the moment when it was typed, so that what is sold
 * before or after comes out right. What the server has recorded is remembered: a second submission sends only the rest.
 * The counts outlive the page.
 */
export function startCount(place: StockPlace, readQuantities: ReadQuantities) {
  const sheet = signal<{ id: string; counts: [string, Count][] } | null>(null);
  const { isRestored } = keepSignals(`stock-take:${place.branchId}:${place.warehouseId ?? ''}`, { sheet });
  const sheetId = sheet.peek()?.id ?? randomUuid();
  // Another tab that counts the same place fills in the same sheet.
  const counts = computed((): ReadonlyMap<string, Count> => new Map(sheet.value?.counts));
  const fillIn = (next: ReadonlyMap<string, Count>) =>
    void (sheet.value = next.size > 0 ? { id: sheetId, counts: [...next] } : null);
  const recorded = signal<readonly CountAdjustment[]>([]);
  const readFailed = signal(false);
  let gathering: Promise<void> | undefined;

  const isUnread = ([, { systemQty, isLate }]: [string, Count]) => systemQty === undefined && !isLate;
  const isLate = (itemId: string) => counts.value.get(itemId)?.isLate === true;

  function adjustmentOf({ itemId }: StockItem): CountAdjustment | undefined {
    const { counted: physicalQty, systemQty } = counts.value.get(itemId) ?? {};
    if (physicalQty === undefined || systemQty === undefined) return undefined;
    return { itemId, systemQty, physicalQty, variance: roundQuantity(physicalQty - systemQty) };
  }

  /** Holds the counts typed so far against the stock as it is now. Answers whether none is left without. */
  async function compare(): Promise<boolean> {
    const typed = [...counts.value].filter(isUnread);
    if (typed.length === 0) return ![...counts.value.keys()].some(isLate);
    const held = await readQuantities();
    readFailed.value = !held.ok;
    if (!held.ok) return false;
    const next = new Map(counts.value);
    for (const [itemId, count] of typed) {
      const isTimely = Date.now() - count.typedAt < LATE_MS;
      const compared = isTimely ? { systemQty: held.data.get(itemId) ?? 0 } : { isLate: true };
      if (next.get(itemId) === count) next.set(itemId, { ...count, ...compared });
    }
    fillIn(next);
    return compare();
  }

  /** The late counts are still what is on the shelf. */
  function confirmLate(): Promise<boolean> {
    const typedAt = Date.now();
    fillIn(
      new Map(
        [...counts.value].map(([itemId, count]) => [
          itemId,
          count.isLate ? { counted: count.counted, typedAt } : count,
        ]),
      ),
    );
    return compare();
  }

  async function gather(): Promise<void> {
    await pause(GATHER_MS);
    gathering = undefined;
    await compare();
  }

  function enter(itemId: string, counted: number | null): void {
    const next = new Map(counts.value);
    if (counted === null) next.delete(itemId);
    else next.set(itemId, { counted, typedAt: Date.now() });
    fillIn(next);
    if (counted !== null) gathering ??= gather();
  }

  /** Answers whether every variance is now recorded. */
  async function submit(items: readonly StockItem[]): Promise<boolean> {
    const due = items.flatMap((item) => adjustmentOf(item) ?? []).filter(({ variance }) => variance !== 0);
    const typingOf = (itemId: string) => `${sheetId}:${counts.value.get(itemId)?.typedAt}`;
    const results = await Promise.all(
      due.map((adjustment) => postAdjustment(typingOf(adjustment.itemId), place, adjustment)),
    );
    const done = due.filter((_adjustment, index) => results[index]?.ok);
    recorded.value = [...recorded.value, ...done];
    const next = new Map(counts.value);
    for (const { itemId, physicalQty } of done) {
      next.set(itemId, { counted: physicalQty, typedAt: Date.now(), systemQty: physicalQty });
    }
    fillIn(next);
    return results.every(({ ok }) => ok);
  }

  // The page may have closed before they were compared.
  if ([...counts.peek()].some(isUnread)) gathering = gather();
  const reset = () => fillIn(new Map());

  return { counts, isRestored, reset, recorded, readFailed, isLate, confirmLate, adjustmentOf, enter, compare, submit };
}

export type StockCount = ReturnType<typeof startCount>;
