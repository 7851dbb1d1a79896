import { computed, signal } from '@preact/signals';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { formatQuantity } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { pause } from '#core/time/pause.ts';
import { randomUuid } from '#core/uuid.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { recordCorrections } from './count-requests.ts';
import type { CountAdjustment } from './stock-take-history.ts';

/** One read of the stock serves the counts that are typed within this time. */
const GATHER_MS = 1000;

/** A count that waits longer for its comparison, as without a network, would put back what was sold meanwhile. */
const LATE_MS = 2 * 60_000;

export function signedText(quantity: number): string {
  return (quantity > 0 ? '+' : '') + formatQuantity(quantity);
}

interface Count {
  counted: number;
  typedAt: number;
  /** What the system held when this was typed; absent until it has been read. */
  systemQty?: number;
  /** The latest count that the system knew of then, where it tells. */
  lastCountId?: string | null | undefined;
  comparedAt?: number;
  /**
   * To be confirmed or typed again: the stock could be read only long after the typing, or somebody else has corrected
   * it to a count of their own since.
   */
  doubt?: Doubt;
}

export type Doubt = 'late' | 'recounted';

export interface HeldQuantity {
  quantity: number;
  lastCountId?: string | null | undefined;
}

export type ReadQuantities = () => Promise<Result<ReadonlyMap<string, HeldQuantity>>>;

/**
 * One count of one place. Each count is held against the stock of the moment when it was typed, so that what is sold
 * before or after comes out right. What the server has recorded is remembered: a second submission sends only the rest.
 * The counts outlive the page.
 */
export function startCount(place: StockPlace, readQuantities: ReadQuantities) {
  const sheet = signal<{ id: string; counts: [string, Count][] } | null>(null);
  const { isRestored } = keepSignals(
    `stock-take:${place.branchId}:${place.warehouseId ?? ''}`,
    { sheet },
    { isShared: true },
  );
  const sheetId = sheet.peek()?.id ?? randomUuid();
  // Another tab that counts the same place fills in the same sheet.
  const counts = computed((): ReadonlyMap<string, Count> => new Map(sheet.value?.counts));
  const fillIn = (next: ReadonlyMap<string, Count>) =>
    void (sheet.value = next.size > 0 ? { id: sheetId, counts: [...next] } : null);
  const recorded = signal<readonly CountAdjustment[]>([]);
  const readFailed = signal(false);
  let gathering: Promise<void> | undefined;

  const isUnread = ([, { systemQty, doubt }]: [string, Count]) => systemQty === undefined && !doubt;
  const doubtOf = (itemId: string) => counts.value.get(itemId)?.doubt;

  function adjustmentOf({ itemId }: StockItem): CountAdjustment | undefined {
    const { counted: physicalQty, systemQty } = counts.value.get(itemId) ?? {};
    if (physicalQty === undefined || systemQty === undefined) return undefined;
    return { itemId, systemQty, physicalQty, variance: roundQuantity(physicalQty - systemQty) };
  }

  /** Holds the counts typed so far against the stock as it is now. Answers whether none is left without. */
  async function compare(): Promise<boolean> {
    const typed = [...counts.value].filter(isUnread);
    if (typed.length === 0) return ![...counts.value.keys()].some(doubtOf);
    const comparedAt = Date.now();
    const held = await readQuantities();
    readFailed.value = !held.ok;
    if (!held.ok) return false;
    const next = new Map(counts.value);
    for (const [itemId, count] of typed) {
      const isTimely = Date.now() - count.typedAt < LATE_MS;
      const { quantity: systemQty, lastCountId } = held.data.get(itemId) ?? { quantity: 0 };
      const compared = isTimely ? { systemQty, lastCountId, comparedAt } : { doubt: 'late' as const };
      if (next.get(itemId) === count) next.set(itemId, { ...count, ...compared });
    }
    fillIn(next);
    return compare();
  }

  /** The counts in this doubt are still what is on the shelf. */
  function confirm(doubt: Doubt): Promise<boolean> {
    const typedAt = Date.now();
    fillIn(
      new Map(
        [...counts.value].map(([itemId, count]) => [
          itemId,
          count.doubt === doubt ? { counted: count.counted, typedAt } : count,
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

  /** `enteredAt` tells by item when its stock was entered wrong. Answers whether every variance is now recorded. */
  async function submit(items: readonly StockItem[], enteredAt: ReadonlyMap<string, string>): Promise<boolean> {
    const due = items.flatMap((item) => {
      const { typedAt, comparedAt = typedAt, lastCountId } = counts.value.get(item.itemId) ?? { typedAt: 0 };
      const adjustment = adjustmentOf(item);
      if (!adjustment?.variance) return [];
      const occurredAt = enteredAt.get(item.itemId);
      return { ...adjustment, comparedAt, lastCountId, occurredAt, typing: `${sheetId}:${typedAt}` };
    });
    const outcomes = await recordCorrections(place, due);
    readFailed.value = !outcomes.ok;
    if (!outcomes.ok) return false;

    const next = new Map(counts.value);
    for (const [index, { itemId, systemQty, physicalQty, variance }] of due.entries()) {
      const count = { counted: physicalQty, typedAt: Date.now() };
      if (outcomes.data[index] === 'recounted') next.set(itemId, { ...count, doubt: 'recounted' });
      if (outcomes.data[index] !== 'recorded') continue;
      next.set(itemId, { ...count, systemQty: physicalQty });
      recorded.value = [...recorded.value, { itemId, systemQty, physicalQty, variance }];
    }
    fillIn(next);
    return outcomes.data.every((outcome) => outcome === 'recorded');
  }

  // The page may have closed before they were compared.
  if ([...counts.peek()].some(isUnread)) gathering = gather();
  const reset = () => fillIn(new Map());

  return { counts, isRestored, reset, recorded, readFailed, doubtOf, confirm, adjustmentOf, enter, compare, submit };
}

export type StockCount = ReturnType<typeof startCount>;
