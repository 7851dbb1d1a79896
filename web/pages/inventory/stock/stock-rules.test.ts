/*
 * Checks the stock rules with small made-up records and numbers that can be worked out by hand.
 * Three builders fill in the fields a case does not care about, and one merged catalogue of five
 * products serves the status, barcode and closing stock cases, so a change to its quantities or
 * codes touches all of these. The other cases bring their own input. Most days and moments are
 * fixed texts, but the running month is taken from today's date.
 */
import { describe, expect, it } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance, StockMovement } from '#contract/inventory/stock.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { mergeCatalog } from '../catalog/stock-item.ts';
import { calcProfitMargin, expiryHint } from '../item-editor/item-hints.ts';
import { filterByBarcode, hasStatus } from '../products/product-filters.ts';
import { closingStock } from '../reports/closing-stock.ts';
import { dailyClosingReport } from '../reports/ledger-reports.ts';
import { supplierCreditReport } from '../reports/supplier-credit-report.ts';
import { planAdjustment, type Adjustment } from './adjustment.ts';
import { movedBetween } from './movement-rules.ts';

function item(itemId: string, fields: Partial<Item> = {}): Item {
  const blank = {
    sellingPrice: 0,
    standardCost: 0,
    reorderLevel: 0,
    currencyCode: 'TZS',
    tracksExpiry: false,
    createdAt: '',
  };
  return { ...blank, itemId, name: itemId, sku: itemId, itemType: 'goods', status: 'active', ...fields };
}

/**
 * The value follows from the quantity at 100 each, unless a case overrides it. The closing stock
 * below relies on this.
 */
function balance(itemId: string, quantityOnHand: number, fields: Partial<StockBalance> = {}): StockBalance {
  const blank = {
    itemName: '',
    sku: '',
    branchId: 'dar',
    currencyCode: 'TZS',
    reorderLevel: null,
    isBelowReorderLevel: false,
  };
  return { ...blank, itemId, quantityOnHand, averageUnitCost: 100, inventoryValue: quantityOnHand * 100, ...fields };
}

/**
 * Occurred and was recorded at the same moment, so a case gives one time and either field yields
 * it.
 */
function sale(moment: string, fields: Partial<StockMovement> = {}): StockMovement {
  const blank = { id: '', itemId: 'rice', itemName: '', narration: '', branchId: 'dar', quantity: 1 };
  return { ...blank, movementType: 'sale_issue', direction: 'out', occurredAt: moment, createdAt: moment, ...fields };
}

/**
 * Rice has two balances, which count together as 10 held and 1,000 in value. "gone" has none, and
 * the barcode of salt is deliberately the name of another product.
 */
const { products } = mergeCatalog(
  [
    item('rice', { barcode: '600123' }),
    item('salt', { reorderLevel: 5, barcode: 'rice' }),
    item('milk', { tracksExpiry: true, expiryDate: '2020-01-01' }),
    item('gone', { reorderLevel: 5, tracksExpiry: true, expiryDate: '2020-01-01' }),
    item('delivery', { itemType: undefined, trackingMode: 'non_stocked' }),
  ],
  [balance('rice', 9), balance('rice', 1, { isBelowReorderLevel: true }), balance('salt', 3), balance('milk', 2)],
);

// Rice is low because one of its balances is flagged, though its own reorder level is 0; salt is
// low with 3 held against a level of 5. "gone" is past its expiry date too, but with nothing held
// it counts as out of stock only. The delivery is known as a service by its tracking mode, as it
// has no item type.
it.each([
  ['Low Stock', ['rice', 'salt']],
  ['Out of Stock', ['gone']],
  ['Expired', ['milk']],
  ['Service', ['delivery']],
])('finds the products that are %s', (status, names) => {
  expect(products.filter((item) => hasStatus(item, status)).map(({ name }) => name)).toEqual(names);
});

// Spaces and capitals do not matter, and part of a code is enough: 0012 is found inside 600123.
// The first code finds rice by its own name or SKU and salt by its barcode.
it.each([
  [' RICE ', ['rice', 'salt']],
  ['0012', ['rice']],
])('finds the products of the scanned code "%s"', (code, names) => {
  expect(filterByBarcode(products, code).map(({ name }) => name)).toEqual(names);
});

describe('an adjustment of 34 held', () => {
  // Each case changes a count that sets the stock to 30, with no unit cost given. The second
  // argument is the cost already held.
  const plan = (fields: Partial<Adjustment>, cost = 500) =>
    planAdjustment(
      { mode: 'set', quantity: 30, unitCost: 0, narration: 'Count', projectId: '', ...fields },
      { quantity: 34, cost },
    );

  // Setting 30 where 34 are held takes 4 out, and naming a project turns that into an issue to it.
  // Setting 34.1 must give exactly 0.1, though plain subtraction leaves a tiny remainder, and
  // takes the held cost of 500. In the last case 30 are added, and the cost of 650 given goes
  // before the held one.
  it.each<[Partial<Adjustment>, object]>([
    [{}, { movementType: 'adjustment_out', quantity: 4, narration: 'Physical count set to 30 (was 34): Count' }],
    [{ projectId: 'road' }, { movementType: 'project_issue', projectId: 'road' }],
    [{ quantity: 34.1 }, { movementType: 'adjustment_in', quantity: 0.1, unitCost: 500 }],
    [
      { mode: 'add', unitCost: 650 },
      { quantity: 30, unitCost: 650 },
    ],
  ])('with %o', (fields, movement) => {
    expect(plan(fields)).toMatchObject(movement);
  });

  it('sends nothing without a change, or without a cost for what comes in', () => {
    // Setting 34 where 34 are held changes nothing. Adding 30 with neither a given nor a held cost
    // leaves no value for them.
    expect([plan({ quantity: 34 }), plan({ mode: 'add' }, 0)]).toEqual(['unchanged', 'cost_needed']);
  });
});

it('filters movements by the East Africa day', () => {
  const onTheFifth = movedBetween('2026-03-05', '2026-03-05');
  // East Africa is three hours ahead of UTC, so 5 March starts at 21:00 UTC on the 4th. The
  // moments are one second before that, the start itself, and the start of the 6th.
  const moments = ['2026-03-04T20:59:59.000Z', '2026-03-04T21:00:00.000Z', '2026-03-05T21:00:00.000Z'];
  expect(moments.map((moment) => onTheFifth(sale(moment)))).toEqual([false, true, false]);
});

it('closes a day with the movements of the same place as the quantities', () => {
  // In East Africa the first sale is at 23:00 on 31 March and the second at 00:30 on 1 April. The
  // third is in another branch.
  const ledger = [
    sale('2026-03-31T20:00:00.000Z'),
    sale('2026-03-31T21:30:00.000Z'),
    sale('2026-04-02T09:00:00.000Z', { branchId: 'arusha', quantity: 50 }),
  ];
  const held = (warehouseId: string) =>
    closingStock(products, ledger, '2026-03-31', { branchId: 'dar', warehouseId })[0]?.quantity;
  // Closing stock is worked back from the present: the 10 held plus the 1 sold after the close
  // make 11. No movement names the warehouse, so there nothing is added back.
  expect([held(''), held('kariakoo')]).toEqual([11, 10]);

  const atCost = ledger.map((movement) => ({ ...movement, bookValue: -40 }));
  const worth = (rows: StockMovement[]) =>
    closingStock(products, rows, '2026-03-31', { branchId: 'dar', warehouseId: '' })[0]?.value;
  // Without book values, the 11 are valued at the average cost of 100. With them, the 40 that the
  // later sale took out is added back to 1,000.
  expect([worth(ledger), worth(atCost)]).toEqual([1100, 1040]);
});

it('closes a month that is still running today', () => {
  // The range ends 20 days ahead, but the closing day reported must be today.
  const range = { start: `${today().slice(0, 7)}-01`, end: addDays(today(), 20) };
  expect(
    dailyClosingReport({ items: [], ledger: [], place: { branchId: '', warehouseId: '' }, range }).kpis?.[0]?.value,
  ).toBe(formatCalendarDate(today()));
});

it('owes suppliers in shillings, leaving out voided and settled bills', () => {
  const { rows } = supplierCreditReport([
    {
      customerName: 'Importer',
      currencyCode: 'USD',
      status: 'partially_paid',
      totalAmount: 100,
      outstandingAmount: 60,
      exchangeRate: 2600,
    },
    { customerName: 'Importer', currencyCode: 'TZS', status: 'voided', totalAmount: 999, outstandingAmount: 999 },
    {
      customerName: 'Miller',
      currencyCode: 'TZS',
      status: 'paid',
      totalAmount: 500,
      outstandingAmount: 0,
    },
  ]);
  // At 2,600 to the dollar, 100 billed is 260,000 and 60 outstanding is 156,000, so 104,000 is
  // paid. The count of 1 leaves out the voided bill, and the single row shows that the settled
  // supplier is dropped.
  expect(rows).toMatchObject([['Importer', 1, { value: 260_000 }, { value: 104_000 }, { value: 156_000 }]]);
});

it('words a loss and a past expiry in red', () => {
  // The loss of 250 is measured against the price of 1,000, hence 25%; against the cost of 1,250
  // it would be 20%.
  expect(calcProfitMargin(1000, 1250, 'TZS')).toEqual({
    value: '-25.0%',
    detail: '(TZS -250 per unit)',
    tone: 'danger',
  });
  expect(expiryHint('2026-03-04', '2026-03-05')).toMatchObject({
    text: expect.stringContaining('1 day ago'),
    tone: 'danger',
  });
});
