import { expect, test } from 'vitest';
import { addDays, startOfMonth, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, deleteEntries, postEntry } from '#server/ledger/posting.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { inOneRun } from './cost-run.ts';
import { adjustReceiptCost, issueStock, receiveStock, transferStock } from './move-stock.ts';
import { undoMovements } from './record-movement.ts';
import { movements } from './stock-records.ts';

const LAST_MONTH = addDays(startOfMonth(today()), -10);
const FREIGHT = { narration: 'Freight' };

/** Ten came for 100,000 last month, and four of them went on to the yard. */
async function twoShops() {
  const { api, context, branchId } = await testCompany();
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Cement' });
  const yard = { name: 'Yard', kind: 'shop', code: 'Y', branchId, isDefault: false, status: 'active' } as const;
  const { warehouseId } = warehouses.insert(context, yard);
  const occurredAt = LAST_MONTH;
  const receipt = { itemId, quantity: 10, unitCost: 10_000, movementType: 'purchase_receipt', occurredAt } as const;
  const received = receiveStock(context, receipt);
  transferStock(context, { itemId, quantity: 4, occurredAt }, warehouseId);
  const balances = (...names: (keyof typeof ACCOUNT)[]) => names.map((name) => accountBalance(context, ACCOUNT[name]));
  return { api, context, itemId, yard: warehouseId, received, balances };
}

test('movements from before the books told their facts keep their figures, and follow what is corrected now', async () => {
  const { context, itemId, yard, received, balances } = await twoShops();
  issueStock(context, {
    itemId,
    quantity: 2,
    movementType: 'adjustment_out',
    counterAccount: ACCOUNT.freight,
    warehouseId: yard,
  });
  context.db.run(
    `UPDATE records SET data = json_remove(data, '$.counterAccount', '$.costFrom', '$.corrected', '$.assumedCost')
     WHERE collection = ? AND tenant_id = ?`,
    movements.name,
    context.tenantId,
  );
  issueStock(context, { itemId, quantity: 1, movementType: 'sale_issue', occurredAt: LAST_MONTH });
  expect(balances('inventory', 'costOfSales', 'freight', 'stockInTransit')).toEqual([70_000, 10_000, 20_000, 0]);
  adjustReceiptCost(context, received.id, 20_000, FREIGHT);
  expect(balances('inventory', 'costOfSales', 'freight', 'stockInTransit')).toEqual([84_000, 12_000, 24_000, 0]);
});

test('a sale that an earlier release booked without its cost comes back and is corrected at what its goods cost', async () => {
  const { api, context } = await testCompany();
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Cables' });
  const [sale, bill] = [
    { type: 'invoice_goods', id: 'sale' },
    { type: 'bill', id: 'bill' },
  ];
  const sell = (quantity: number) =>
    issueStock(context, { itemId, quantity, movementType: 'sale_issue', allowNegative: true, source: sale });
  const [sold = { id: '' }] = sell(30);
  const receipt = { itemId, quantity: 100, unitCost: 3300, movementType: 'purchase_receipt', source: bill } as const;
  const received = receiveStock(context, receipt);
  // The earlier release left the cost of the sale in the entry of the purchase.
  const older = `UPDATE records SET data = json_set(json_remove(data, '$.counterAccount', '$.costFrom', '$.corrected',
    '$.assumedCost'), '$.carried', ?, '$.bookValue', ?, '$.unitCost', ?) WHERE id = ?`;
  context.db.run(older, 0, 0, 0, sold.id);
  context.db.run(older, 23_100_000, 330_000, 3300, received.id);
  const source = { type: 'stock_movement', id: received.id };
  deleteEntries(context, source);
  deleteEntries(context, { type: 'stock_correction', id: `${itemId}:${received.warehouseId}` });
  postEntry(context, {
    narration: 'Cables',
    source,
    lines: [
      debit(ACCOUNT.inventory, 23_100_000),
      debit(ACCOUNT.costOfSales, 9_900_000),
      credit(ACCOUNT.goodsReceivedNotInvoiced, 33_000_000),
    ],
  });
  const balances = () =>
    (['inventory', 'costOfSales', 'goodsReceivedNotInvoiced'] as const).map((name) =>
      accountBalance(context, ACCOUNT[name]),
    );
  expect(balances()).toEqual([231_000, 99_000, -330_000]);
  receiveStock(context, { itemId, quantity: 2, movementType: 'sale_return', costFrom: sold.id });
  expect(balances()).toEqual([237_600, 92_400, -330_000]);
  inOneRun(context, () => {
    undoMovements(context, sale);
    sell(31);
  });
  expect(balances()).toEqual([234_300, 95_700, -330_000]);
  undoMovements(context, bill);
  expect(balances()).toEqual([-95_700, 95_700, 0]);
});

test('a difference is one entry for each shop and day, on the first open one, and a project has its own', async () => {
  const { context, itemId, received, balances } = await twoShops();
  const source = { type: 'invoice_goods', id: 'sale' };
  for (const day of [LAST_MONTH, today()])
    for (const _sale of [1, 2])
      issueStock(context, { itemId, quantity: 1, movementType: 'sale_issue', occurredAt: day, source });
  const [spent] = issueStock(context, { itemId, quantity: 1, movementType: 'project_issue', projectId: 'house' });
  const open = startOfMonth(today());
  transactionLock.merge(context, { date: open });
  adjustReceiptCost(context, received.id, 10_000, FREIGHT);
  const corrections = listEntries(context, { referenceType: 'stock_correction' });
  expect(corrections.map(({ postedAt }) => postedAt.slice(0, 10)).toSorted()).toEqual(
    open === today() ? [open, open] : [open, open, today()],
  );
  expect(listEntries(context, { referenceId: spent?.id ?? '' }).map(({ projectId }) => projectId)).toEqual([
    'house',
    'house',
  ]);
  expect(balances('costOfSales', 'projectMaterials')).toEqual([44_000, 11_000]);

  transactionLock.merge(context, { date: '' });
  undoMovements(context, source);
  expect(balances('inventory', 'costOfSales', 'projectMaterials')).toEqual([99_000, 0, 11_000]);
});

test('a receipt that is saved again keeps its turn on its day, and with it what an earlier sale cost', async () => {
  const { api, context } = await testCompany();
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Soda' });
  const sold = { itemId, quantity: 5, occurredAt: addDays(today(), -1), allowNegative: true };
  issueStock(context, { ...sold, movementType: 'sale_issue' });
  const receive = (id: string, unitCost: number, hour: string) =>
    asOf(new Date(`${today()}T${hour}:00:00+03:00`), () =>
      inOneRun(context, () => {
        const source = { type: 'receipt', id };
        undoMovements(context, source);
        receiveStock(context, {
          itemId,
          quantity: 10,
          unitCost,
          source,
          movementType: 'purchase_receipt',
          occurredAt: today(),
        });
      }),
    );
  receive('morning', 1000, '08');
  receive('noon', 3000, '12');
  for (const hour of ['15', '16']) {
    receive('morning', 1000, hour);
    expect(accountBalance(context, ACCOUNT.costOfSales)).toBe(5000);
  }
});

test.each([
  ['in each month', '', [24_000, 12_000]],
  ['in this one, where the last is locked', startOfMonth(today()), [240_000, -204_000]],
])('a corrected opening cost corrects the profit %s', async (_case, lock, expected) => {
  const { api, context } = await testCompany();
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Sugar', standardCost: 24_000 });
  const opening = { itemId, quantity: 100, unitCost: 24_000, counterAccount: ACCOUNT.openingBalances } as const;
  receiveStock(context, { ...opening, movementType: 'adjustment_in', occurredAt: LAST_MONTH });
  issueStock(context, { itemId, quantity: 10, movementType: 'sale_issue', occurredAt: LAST_MONTH });
  issueStock(context, { itemId, quantity: 5, movementType: 'sale_issue' });
  transactionLock.merge(context, { date: lock });
  await api.put(`/api/inventory/items/${itemId}`, { standardCost: 2400, openingRate: 2400 });
  const costIn = (from: string, to: string) => accountBalance(context, ACCOUNT.costOfSales, { from, to });
  const open = startOfMonth(today());
  expect([costIn('', addDays(open, -1)), costIn(open, today())]).toEqual(expected);
  expect(accountBalance(context, ACCOUNT.inventory)).toBe(204_000);
});
