import { movementFrom } from '#contract/inventory/served-records.ts';
import { isCount, type StockMovement } from '#contract/inventory/stock.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { AS_IT_IS_NOW, countVersion, inventoryData, isIn, type StockPlace } from '../catalog/inventory-data.ts';
import type { CountAdjustment } from './stock-take-history.ts';

interface Correction extends CountAdjustment {
  /** Tells apart two that are equal, such as the same count before and after a delivery. */
  typing: string;
  /** When the stock was read that the count is held against. */
  comparedAt: number;
  /** The latest count of the item here that was recorded by then; absent where the server does not tell. */
  lastCountId: string | null | undefined;
  /** When its stock was entered wrong, where the member says so. */
  occurredAt: string | undefined;
}

/** `recounted`: somebody else has corrected the stock since, so this difference would be booked twice. */
type Outcome = 'recorded' | 'recounted' | 'failed';

/** What others have counted is told once, even where the clocks of this device and the server differ. */
const told = new Set<string>();

const narrationOf = ({ systemQty, physicalQty }: CountAdjustment) =>
  `Stock take adjustment: system ${systemQty}, counted ${physicalQty}`;

async function readCounts(place: StockPlace): Promise<Result<StockMovement[]>> {
  const recent = { query: { limit: 1000 }, headers: EVERY_BRANCH, ...AS_IT_IS_NOW };
  return mapResult(await inventoryData.rows('GET /inventory/stock-movements', 'movements', recent), (rows) =>
    rows
      .map(movementFrom)
      .filter(
        (row) => isCount(row.narration) && row.branchId === place.branchId && isIn(place, row) && !told.has(row.id),
      ),
  );
}

async function post({ branchId, warehouseId }: StockPlace, correction: Correction): Promise<Outcome> {
  const { itemId, systemQty, physicalQty, variance, typing, lastCountId, occurredAt } = correction;
  const body = {
    branchId,
    ...(warehouseId && { warehouseId }),
    itemId,
    movementType: variance > 0 ? ('adjustment_in' as const) : ('adjustment_out' as const),
    quantity: Math.abs(variance),
    narration: narrationOf(correction),
    createdByUserId: actingUserId(),
    ...(occurredAt && { occurredAt }),
  };
  // The same key on a second try, in case the first was recorded and only its reply was lost.
  const key = [typing, itemId, systemQty, physicalQty].join(':');
  const headers = { ...headersAt({ branchId, warehouseId }), ...countVersion(lastCountId), 'idempotency-key': key };
  const result = await inventoryData.call('POST /inventory/stock-movements', { body, headers });
  if (result.ok) return 'recorded';
  return result.status === 409 && result.data.error === 'outdated' ? 'recounted' : 'failed';
}

/** Records each correction, unless somebody else has counted the same in the meantime. */
export async function recordCorrections(place: StockPlace, due: readonly Correction[]): Promise<Result<Outcome[]>> {
  // A server that tells of the latest count also refuses an outdated one.
  const isGuarded = due.every(({ lastCountId }) => lastCountId !== undefined);
  const counts = isGuarded ? succeed([]) : await readCounts(place);
  if (!counts.ok) return counts;

  async function record(correction: Correction): Promise<Outcome> {
    const { itemId, comparedAt, lastCountId } = correction;
    const isSince = (row: StockMovement) => row.itemId === itemId && Date.parse(row.createdAt) >= comparedAt;
    const other = lastCountId === undefined && counts.ok ? counts.data.find(isSince) : undefined;
    if (!other) return post(place, correction);
    // It may be this very correction, whose reply was lost.
    if (other.narration === narrationOf(correction)) return 'recorded';
    told.add(other.id);
    return 'recounted';
  }
  return succeed(await Promise.all(due.map(record)));
}
