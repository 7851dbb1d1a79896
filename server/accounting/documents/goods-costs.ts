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

/** What a unit of an item had cost when some of it last left the stock by that day. */
const lastCost = (company: string, item: string, day: string) =>
  `(SELECT abs(data ->> '$.bookValue') * 1.0 / (data ->> '$.quantity') FROM records
    WHERE collection = '${movements.name}' AND json_extract(data, '$.itemId') = ${item} AND tenant_id = ${company}
      AND trashed = 0 AND json_extract(data, '$.occurredAt') < ${day} || '~' AND data ->> '$.direction' = 'out'
    ORDER BY json_extract(data, '$.occurredAt') DESC LIMIT 1)`;

/**
 * What a unit of a row of `sold_parts` has cost, in shillings. Goods may leave without their document, as what is weighed
 * out of a quarry does.
 */
export const unitCost = (part: string) => `ifnull(
  (SELECT ${PER_UNIT} FROM goods_costs
   WHERE tenant_id = ${part}.tenant_id AND sold_by = ${part}.id AND item = ${part}.item),
  ${lastCost(`${part}.tenant_id`, `${part}.item`, `${part}.day`)})`;

/** The same for an item of which a document has moved nothing itself. */
export function costApart({ db, tenantId }: TenantContext, itemId: string, day: string): number | undefined {
  return (
    db.first<{ cost: number | null }>(`SELECT ${lastCost('?', '?', '?')} AS cost`, itemId, tenantId, day)?.cost ??
    undefined
  );
}

/** What a unit has cost that a document moved itself, by document and then by item. */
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
