/*
 * Carries the stock, records and postings of a shop or a branch to another place, and back again.
 * A move returns all that is needed to undo it, and the caller has to keep that. Before anything
 * is taken back, `canReturn` must compare it with the books as they are now, since
 * `returnContents` does not check this itself. Going back also takes along what was made or posted
 * at the destination for the returned records in the meantime.
 */
import type { HeldSummary } from '#contract/company/location-trash.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { partBranches } from '#server/accounting/documents/keep-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { holdingAt, shiftHolding } from '#server/stock/record-movement.ts';
import { type HoldingRecord, holdings, type Place } from '#server/stock/stock-records.ts';
import { countRecordsAt, type MovedRecord, moveRecords, returnRecords } from './move-records.ts';

/** One shop, or a whole branch with its shops. */
export interface Origin {
  /**
   * Set only when a whole branch goes. Without it `returnContents` puts back stock and records and
   * leaves the ledger alone.
   */
  branchId?: string | undefined;
  warehouseIds: string[];
}

/** What a deletion did, in enough detail to undo it. */
export interface Move {
  origin: Origin;
  destination: Place;
  records: MovedRecord[];
  /**
   * The holdings listed before the move. Each one later gives both the amount to take back and the
   * place it returns to.
   */
  stock: HoldingRecord[];
  /** By item, how far the destination stood below zero. */
  lacked?: Record<string, number>;
  journalEntryIds: string[];
}

const idsOf = ({ branchId, warehouseIds }: Origin) => (branchId ? [branchId, ...warehouseIds] : warehouseIds);

const holdingsAt = (context: TenantContext, { warehouseIds }: Origin) =>
  warehouseIds.flatMap((warehouseId) => holdings.list(context, { warehouseId }));

/**
 * A holding below zero is moved too, so a shortage does not vanish with its shop.
 */
const stockAt = (context: TenantContext, origin: Origin) =>
  holdingsAt(context, origin).filter(({ quantity }) => quantity !== 0);

function journalEntriesOf({ db, tenantId }: TenantContext, branchId = ''): string[] {
  const sql = 'SELECT id FROM journal_entries WHERE tenant_id = ? AND branch_id = ?';
  return db.all<{ id: string }>(sql, tenantId, branchId).map(({ id }) => id);
}

/**
 * The ids travel as one JSON list, so the statement has the same three parameters however many
 * entries there are.
 */
function bookInBranch({ db, tenantId }: TenantContext, entryIds: string[], branchId: string): void {
  const sql = 'UPDATE journal_entries SET branch_id = ? WHERE tenant_id = ? AND id IN (SELECT value FROM json_each(?))';
  db.run(sql, branchId, tenantId, JSON.stringify(entryIds));
}

/**
 * An item held in several shops of the branch counts once.
 */
export function summarise(context: TenantContext, origin: Origin): HeldSummary {
  return {
    totalRecords: countRecordsAt(context, idsOf(origin)) + journalEntriesOf(context, origin.branchId).length,
    stock: { items: new Set(stockAt(context, origin).map(({ itemId }) => itemId)).size },
  };
}

export function moveContents(context: TenantContext, origin: Origin, destination: Place): Move {
  const stock = stockAt(context, origin);
  // Read before any stock is shifted, because the shift fills the gap. A destination at -5 gives
  // 5, and one at 10 gives 0.
  const lacked = Object.fromEntries(
    stock.map(({ itemId }) => [itemId, Math.max(-holdingAt(context, itemId, destination).quantity, 0)]),
  );
  for (const held of stock) shiftHolding(context, held.itemId, held, held, destination);
  // Listed again without the filter, so rows that already stood at zero go together with those
  // just emptied.
  for (const { id } of holdingsAt(context, origin)) holdings.remove(context, id);

  const journalEntryIds = journalEntriesOf(context, origin.branchId);
  bookInBranch(context, journalEntryIds, destination.branchId);

  // Several shops may end up in one, so this map cannot be read backwards. The way back relies on
  // the old values kept with each moved record.
  const replacements = new Map(origin.warehouseIds.map((id) => [id, destination.warehouseId]));
  if (origin.branchId) replacements.set(origin.branchId, destination.branchId);
  return { origin, destination, stock, lacked, journalEntryIds, records: moveRecords(context, replacements) };
}

/** Once moved stock has been sold, or a moved document has been posted afresh, taking things back would split the books. */
export function canReturn(context: TenantContext, { destination, stock, lacked = {}, journalEntryIds }: Move): boolean {
  // An entry that is no longer booked in the destination branch is enough to prevent the return.
  const booked = new Set(journalEntriesOf(context, destination.branchId));
  // Thirty bags moved to a shop at -5 leave 25, and 30 - 5 = 25 are needed, so they can go back.
  // With 25 left and nothing lacking before, they cannot. Holdings of one item from several shops
  // are added up first.
  const isStillHeld = ([itemId, moved]: [string, HoldingRecord[]]) =>
    holdingAt(context, itemId, destination).quantity >=
    roundQuantity(sumBy(moved, ({ quantity }) => quantity) - (lacked[itemId] ?? 0));
  return (
    journalEntryIds.every((id) => booked.has(id)) && [...Map.groupBy(stock, ({ itemId }) => itemId)].every(isStillHeld)
  );
}

/** What was made of its documents at the other branch since, such as a credit note and its refund. */
function madeSince(
  { db, tenantId }: TenantContext,
  { records, destination }: Move,
  { branchId, since }: { branchId: string; since: string },
): MovedRecord[] {
  // Has the shape of a moved field, so `returnRecords` can treat these documents like the moved
  // ones. The path must be written with the quoted key, as `changedFields` writes it, or `isOwn`
  // finds nothing.
  const field = { path: '$."branchId"', before: JSON.stringify(branchId), after: JSON.stringify(destination.branchId) };
  const isOwn = ({ path, before }: typeof field) => path === field.path && before === field.before;
  const own = new Set(records.filter(({ fields }) => fields.some(isOwn)).map(({ id }) => id));
  const made = db.all<{ collection: string; id: string; origin: string }>(
    `SELECT collection, id, data ->> '$.linkedDocumentId' AS origin FROM records
     WHERE tenant_id = ? AND origin <> '' AND data ->> '$.branchId' = ? AND data ->> '$.createdAt' > ? ORDER BY position`,
    tenantId,
    destination.branchId,
    since,
  );
  // `own.add` gives back the set, so it is always true here and also makes each find a possible
  // origin. The refund of a credit note is found this way if it comes later by position.
  return made.flatMap(({ collection, id, origin }) =>
    own.has(origin) && own.add(id) ? { collection, id, fields: [field] } : [],
  );
}

/** What was posted at the other branch since for records that are back, as a payment of an invoice or of a loan is. */
function postedSince(
  { db, tenantId }: TenantContext,
  { records, destination }: Move,
  { branchId, since }: { branchId: string; since: string },
): string[] {
  // Looks at the branch that the records have now, so it must run after they are returned. One
  // that has meanwhile been given to another branch is left out. Repayments are listed because
  // their postings carry the repayment's id, not the loan's.
  const sql = `WITH returned AS (
      SELECT records.id, records.data FROM json_each(?1) AS moved JOIN records
        ON collection = moved.value ->> 'collection' AND tenant_id = ?2 AND records.id = moved.value ->> 'id'
      WHERE data ->> '$.branchId' = ?3
    ), sources AS (
      SELECT id FROM returned
      UNION SELECT value ->> 'repaymentId' FROM returned, json_each(data, '$.repayments')
    )
    SELECT journal_entries.id FROM sources JOIN journal_entries ON tenant_id = ?2 AND source_id = sources.id
    WHERE branch_id = ?4 AND created_at > ?5`;
  const moved = JSON.stringify(records.map(({ collection, id }) => ({ collection, id })));
  return db.all<{ id: string }>(sql, moved, tenantId, branchId, destination.branchId, since).map(({ id }) => id);
}

/** `since` is when they were moved. */
export function returnContents(context: TenantContext, moved: Move, since: string): void {
  const { branchId } = moved.origin;
  for (const held of moved.stock) shiftHolding(context, held.itemId, held, moved.destination, held);
  const made = branchId ? madeSince(context, moved, { branchId, since }) : [];
  const move = { ...moved, records: [...moved.records, ...made] };
  // Has to come before `postedSince`, which only follows records that are back in their branch.
  returnRecords(context, move.records);
  if (!branchId) return;
  bookInBranch(context, [...move.journalEntryIds, ...postedSince(context, move, { branchId, since })], branchId);
  // Comes last, when both the documents and their postings are back. Records of other collections
  // are passed over.
  for (const { collection, id } of move.records) {
    const document = collection === documents.name ? documents.find(context, id) : undefined;
    if (document) partBranches(context, document);
  }
}
