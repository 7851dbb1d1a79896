/*
 * Builds large sets of accounting and stock data for a signed-in company. Both functions first
 * make a small set through the API and the stock functions, and then multiply its rows in the
 * database with SQL, which does not run the server's logic again. They work independently: one
 * fills the company with invoices, the other adds a single item with a long history of sales.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { holdings } from '#server/stock/stock-records.ts';

const MADE = 1000;
const OPEN = 2000;
const CUSTOMERS = 2000;
const ITEMS = 50;
const DAYS = 1000;

/** Each statement makes copy `?2` of what the server made for the company `?1`. */
const COPIES = [
  `INSERT INTO records (collection, tenant_id, id, trashed, data)
   SELECT collection, tenant_id, id || '-' || ?2, trashed, json_set(data,
     '$.invoiceId', id || '-' || ?2, '$.referenceNumber', (data ->> '$.referenceNumber') || '-' || ?2)
   FROM records WHERE collection = 'accounting-documents' AND tenant_id = ?1 AND instr(id, '-c') = 0`,
  `INSERT INTO records (collection, tenant_id, id, trashed, data)
   SELECT collection, tenant_id, id || '-' || ?2, trashed,
     json_set(data, '$.id', id || '-' || ?2, '$.referenceId', (data ->> '$.referenceId') || '-' || ?2)
   FROM records WHERE collection = 'stock-movements' AND tenant_id = ?1 AND instr(id, '-c') = 0`,
  `INSERT INTO journal_entries
   SELECT id || '-' || ?2, tenant_id, number || '-' || ?2, day, narration, status, branch_id, project_id,
     source_type, source_id || '-' || ?2, created_by, created_at
   FROM journal_entries WHERE tenant_id = ?1 AND instr(id, '-c') = 0`,
  `INSERT INTO journal_lines (entry_id, account_id, amount, description)
   SELECT entry_id || '-' || ?2, account_id, amount, description
   FROM journal_entries AS entry JOIN journal_lines ON entry_id = entry.id
   WHERE tenant_id = ?1 AND instr(entry.id, '-c') = 0`,
];

/**
 * Fills a company with years of trade: 1,000 invoices with two lines, stock and payments are made by the server's own
 * functions, and then copied. Some 2,000 stay open, however many there are.
 */
export async function fillCompany({ api, context }: SignedIn, invoiceCount: number): Promise<{ itemIds: string[] }> {
  const items = await Promise.all(
    Array.from({ length: ITEMS }, (_, place) =>
      api.post<Item>('/api/inventory/items', { name: `Item ${place}`, standardCost: 600, quantity: 1_000_000 }),
    ),
  );
  const customers: string[] = [];
  for (let place = 0; place < CUSTOMERS; place += 1) {
    const displayName = `Customer ${place}`;
    const phone = `07120${String(place).padStart(5, '0')}`;
    customers.push(
      (await api.post<{ customerId: string }>('/api/accounting/customers', { displayName, phone })).customerId,
    );
  }
  // The copies repeat the open invoices too, so fewer originals stay open as the count grows: for
  // 10,000 invoices it is 200 of the 1,000, and ten sets of 200 make 2,000. At 2,000 invoices or
  // fewer, all originals stay open.
  const openOfMade = Math.round((OPEN * MADE) / Math.max(invoiceCount, OPEN));
  for (let place = 0; place < MADE; place += 1) {
    const quantity = 1 + (place % 5);
    // 13 shares no factor with 1,000, so the thousand invoices fall on a thousand different days:
    // place 100 is 300 days back.
    const issueDate = addDays(today(), -((place * 13) % DAYS));
    const invoice = await api.post<AccountingDocument>('/api/accounting/invoices', {
      customerId: customers[(place * 7) % CUSTOMERS],
      customerName: `Customer ${(place * 7) % CUSTOMERS}`,
      status: 'sent',
      issueDate,
      lines: [
        { description: 'Goods', productId: items[place % ITEMS]?.itemId, quantity, unitPrice: 1000, taxRate: 0.18 },
        { description: 'Delivery', quantity: 1, unitPrice: 500 + place, taxRate: 0.18 },
      ],
    });
    if (place >= openOfMade)
      await api.post(`/api/accounting/invoices/${invoice.invoiceId}/pay`, {
        paidAmount: invoice.outstandingAmount,
        paymentDate: issueDate,
      });
  }
  context.db.transaction(() => {
    // The originals count as the first set, so 10,000 invoices take nine copies, and 2,500 are
    // rounded up to 3,000. The c in the suffix matters: the statements pass over ids that contain
    // '-c', or each round would copy the earlier copies too.
    for (let copy = 1; copy < invoiceCount / MADE; copy += 1)
      for (const sql of COPIES) context.db.run(sql, context.tenantId, `c${copy}`);
  });
  return { itemIds: items.map(({ itemId }) => itemId) };
}

/**
 * Counts n from 1 to ?3 and makes one copy of movement ?2 for each, dated n % ?4 days back. 10,000
 * sales over 1,000 days come to ten a day.
 */
const COPIED_SALES = `WITH RECURSIVE copy (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM copy WHERE n < ?3)
  INSERT INTO records (collection, tenant_id, id, trashed, data)
  SELECT collection, tenant_id, id || '-' || n, trashed, json_set(data, '$.id', id || '-' || n,
    '$.occurredAt', strftime('%Y-%m-%dT09:00:00.000Z', 'now', '-' || (n % ?4) || ' days'))
  FROM copy, records WHERE collection = 'stock-movements' AND tenant_id = ?1 AND id = ?2`;

/** An item that was sold ten thousand times in those years. */
export async function addSoldItem({ api, context }: SignedIn, sales: number): Promise<string> {
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Sold often', standardCost: 600 });
  // Twice the sales is enough for all of them: of 20,000 received, one real sale and 10,000 copies
  // leave 9,999.
  const opening = { itemId, movementType: 'adjustment_in', quantity: 2 * sales, unitCost: 600 } as const;
  // Received 1,000 days back, before the oldest copied sale, which is at most 999 days old.
  receiveStock(context, { ...opening, occurredAt: addDays(today(), -DAYS), counterAccount: ACCOUNT.openingBalances });
  const [sale] = issueStock(context, { itemId, movementType: 'sale_issue', quantity: 1 });
  context.db.run(COPIED_SALES, context.tenantId, sale?.id ?? '', sales, DAYS);
  // The copied movements did not pass through issueStock, so the quantity held is lowered here by
  // their number.
  for (const { id, quantity } of holdings.list(context, { itemId })) {
    holdings.update(context, id, { quantity: quantity - sales });
  }
  return itemId;
}
