import type { TenantContext } from '#server/platform/context.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';
import { movements } from '#server/stock/stock-records.ts';

/** What left the shelf for an invoice, or came back by a credit note, at what it has cost by now. */
defineRecordFigures({
  table: 'goods_costs',
  of: movements,
  key: 'tenant_id, sold_by, item, document',
  only: (record) => `${record}.data ->> '$.referenceType' IN ('invoice_goods', 'credit_note_goods')`,
  figures: (record) => ({
    'sold_by TEXT NOT NULL': `ifnull(${record}.data ->> '$.referenceId', '')`,
    'item TEXT NOT NULL': `ifnull(${record}.data ->> '$.itemId', '')`,
    quantity: `${record}.data ->> '$.quantity'`,
    value: `abs(${record}.data ->> '$.bookValue')`,
  }),
});

// `total` has decimals: 1,000 tablets that cost 12,500 are 12.50 each.
const PER_UNIT = 'total(value) / sum(quantity)';

/** What a unit of an item that a document sold has cost, in shillings. Takes the company. */
export const unitCost = (document: string, item: string) =>
  `(SELECT ${PER_UNIT} FROM goods_costs WHERE tenant_id = ? AND sold_by = ${document} AND item = ${item})`;

/** The same by document, and then by item. */
export function unitCosts({ db, tenantId }: TenantContext, documentIds: readonly string[]) {
  const costs = new Map<string, Map<string, number>>();
  for (const { document, item, cost } of db.all<{ document: string; item: string; cost: number }>(
    `SELECT sold_by AS document, item, ${PER_UNIT} AS cost FROM goods_costs
     WHERE tenant_id = ? AND sold_by IN (SELECT value FROM json_each(?)) GROUP BY 1, 2`,
    tenantId,
    JSON.stringify(documentIds),
  )) {
    const own = costs.get(document) ?? new Map<string, number>();
    costs.set(document, own.set(item, cost));
  }
  return costs;
}
