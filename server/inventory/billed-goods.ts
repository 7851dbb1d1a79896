import type { AccountingDocument } from '#contract/accounting/document.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';

/**
 * The goods whose price a bill or an expense has put on an account of costs. What came by an order stands opposite its
 * receipt, and what a project used is its own.
 */
defineRecordFigures({
  table: 'billed_goods',
  of: documents,
  key: 'tenant_id, item, day, document, line',
  each: (record) => `json_each(${record}.data, '$.lines') AS line`,
  only: (record) => {
    const field = (name: keyof AccountingDocument) => `${record}.data ->> '$.${name}'`;
    const account = `coalesce(nullif(line.value ->> 'accountCode', ''), nullif(${field('accountCode')}, ''), '${ACCOUNT.generalExpenses}')`;
    return `${field('documentType')} IN ('bill', 'expense') AND ${field('status')} NOT IN ('draft', 'voided', 'cancelled')
      AND ifnull(${field('projectId')}, '') = '' AND ifnull(${field('creditedAmount')}, 0) < ${field('totalAmount')}
      AND ifnull(line.value ->> 'productId', '') <> '' AND ${account} + 0 >= ${ACCOUNT.costOfSales}`;
  },
  figures: (record) => ({
    'item TEXT NOT NULL': `line.value ->> 'productId'`,
    'day TEXT NOT NULL': `ifnull(${record}.data ->> '$.issueDate', '')`,
    'line INTEGER NOT NULL': 'line.key',
    quantity: `line.value ->> 'quantity'`,
    cost: `ifnull(${record}.data ->> '$.exchangeRate', 1) * (line.value ->> 'lineSubtotal')`,
  }),
});

export interface BilledGoods {
  day: string;
  quantity: number;
  /** Of all, in shillings. */
  cost: number;
}

/** How many of an item were charged as a cost on each day. */
export const billedGoods = ({ db, tenantId }: TenantContext, itemId: string): BilledGoods[] =>
  db.all(
    `SELECT day, total(quantity) AS quantity, total(cost) AS cost FROM billed_goods
     WHERE tenant_id = ? AND item = ? GROUP BY day HAVING total(quantity) > 0 ORDER BY day`,
    tenantId,
    itemId,
  );
