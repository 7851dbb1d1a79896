/*
 * Checks the sheet's rules on plain rows, without drawing anything: how rows become stored lines
 * and open again, where discounts go, what subtotals count, and how picked items follow currency,
 * rate, customer and name. Most expectations use toMatchObject, which looks only at the fields
 * listed, so a field left out there is not checked.
 */
import { expect, test } from 'vitest';
import type { Item } from '#contract/inventory/item.ts';
import {
  agreedPrice,
  repriceForCurrency,
  repriceForCustomer,
  repriceForRate,
  withItem,
  withTypedName,
} from './catalogue-pricing.ts';
import {
  lineFromRow,
  linesFromRows,
  ownRowsFromLines,
  pricesTogether,
  rowFromLine,
  rowsFromLines,
  sectionSubtotals,
} from './sheet-lines.ts';
import { blankRow, cloneRow, type ItemRow, removeRow, type SheetRow } from './sheet-row.ts';

/**
 * The name keeps the row from counting as blank, so it is saved even when a case gives no price.
 */
const row = (changes: Partial<ItemRow>) => blankRow({ name: 'Cement', ...changes });

test('a coupon of 3,000 stays 3,000 when the order grows, and a credit note gives its share back', () => {
  const soap = {
    description: 'Soap',
    quantity: 1,
    unitPrice: 3000,
    listPrice: 6000,
    lineDiscountRate: 0.5,
    taxRate: 0,
  };
  // The row reopens at 3,000 + 3,000 / 1 = 6,000 with the coupon as a fixed sum and no percentage.
  const [row] = ownRowsFromLines([{ ...soap, fixedDiscount: 3000 }]) as [ItemRow];
  expect(lineFromRow(row)).toMatchObject({ ...soap, fixedDiscount: 3000 });
  // Spread over five, the coupon takes 600 off each: 6,000 - 600 = 5,400, which is 3,000 of 30,000
  // or 10 percent.
  const five = lineFromRow({ ...row, quantity: 5 });
  expect(five).toMatchObject({ unitPrice: 5400, lineDiscountRate: 0.1 });
  expect(linesFromRows(ownRowsFromLines([five]))).toMatchObject([{ unitPrice: 5400, fixedDiscount: 3000 }]);
  // A credit note for one of the five opens through rowsFromLines, which keeps the 10 percent and
  // not the sum, so it gives back 600 of the coupon.
  expect(linesFromRows(rowsFromLines([{ ...five, quantity: 1 }]))).toMatchObject([{ unitPrice: 5400 }]);

  const delivery = { description: 'Delivery', quantity: 1, unitPrice: 9000, taxRate: 0 };
  const goods = { ...soap, productId: 'goods' };
  const rows = ownRowsFromLines([
    { ...goods, unitPrice: 4000, fixedDiscount: 2000 },
    { ...goods, unitPrice: 5000, fixedDiscount: 1000 },
    delivery,
  ]);
  // Both goods rows reopen at 6,000. Removing the first passes its 2,000 to the second, which then
  // has 3,000 off. Delivery is worth more at 9,000, but it has no productId and so cannot take the
  // discount over.
  const left = linesFromRows(removeRow(rows, rows[0]?.key ?? 0));
  expect(left).toMatchObject([{ unitPrice: 3000, fixedDiscount: 3000 }, delivery]);
});

// In the fourth case the catalogue price does not explain the charge: 1,000 less 10 percent is
// 900, not 810. The price is then worked back as 810 / 0.9 = 900, which is what was typed.
test.each<[Partial<ItemRow>, object]>([
  [
    { price: 1000, discountPercent: 7.5 },
    { unitPrice: 925, listPrice: 1000, lineDiscountRate: 0.075 },
  ],
  [
    { price: 99.99, discountPercent: 15, taxRate: 0.075 },
    { unitPrice: 84.99, taxRate: 0.075 },
  ],
  [
    { price: 100, discountPercent: 100 },
    { unitPrice: 0, listPrice: 100, lineDiscountRate: 1 },
  ],
  [
    { price: 900, discountPercent: 10, facts: { productId: 'item', listPrice: 1000 } },
    { unitPrice: 810, listPrice: 1000 },
  ],
  [
    { price: 0, detail: '50 kg bag' },
    { unitPrice: 0, description: 'Cement\n50 kg bag' },
  ],
])('the row %j is saved as %j and reopens as it was typed', (typed, saved) => {
  const line = lineFromRow(row(typed));
  expect(line).toMatchObject(saved);
  expect(rowFromLine(line)).toMatchObject(typed);
});

test('a subtotal reaches back to the last header or subtotal, and only item rows are saved', () => {
  // The keys written by hand are negative, so they cannot meet those of blankRow, which count up
  // from 1.
  const rows: SheetRow[] = [
    row({ price: 1 }),
    { kind: 'header', key: -1, text: 'Walls' },
    row({ price: 20, quantity: 2, taxRate: 0.18 }),
    row({ price: 300 }),
    { kind: 'subtotal', key: -2 },
    { kind: 'subtotal', key: -3 },
    blankRow(),
  ];
  // The header drops the 1 above it, and 2 × 20 + 300 gives 340 before tax. The second subtotal
  // follows the first directly and has nothing to add up.
  expect([...sectionSubtotals(rows).values()]).toEqual([340, 0]);
  expect(linesFromRows(rows)).toHaveLength(3);
});

test('goods that cost more by now are no change of their line', () => {
  // The two rows also have different keys, which are not part of a line and so do not count as a
  // change.
  const [before, after] = [100, 120].map((costPrice) =>
    pricesTogether.compared.rows([
      blankRow({ name: 'Cement', price: 1000, facts: { productId: 'item-1', costPrice } }),
    ]),
  );
  expect(after).toEqual(before);
});

test('removing the only item row leaves a blank one', () => {
  const only = row({ price: 1 });
  // The subtotal stays in place and the blank row is added after it.
  expect(removeRow([only, { kind: 'subtotal', key: -1 }], only.key)).toMatchObject([
    { kind: 'subtotal' },
    { name: '' },
  ]);
});

test('a line stands for its work under another text, and a copy of it does not', () => {
  const stored = { description: 'Drafting', quantity: 1, unitPrice: 100, taxRate: 0, sourceRecordId: 'time-1' };
  const picked = { ...rowFromLine(stored), name: 'Legal fee' };
  // Sets an item on the row as a pick would, while the row still carries the work it was made
  // from.
  picked.facts.productId = 'fee';
  const renamed = withTypedName(picked, 'Research');
  expect([renamed, cloneRow(renamed)].flatMap((line) => linesFromRows([line]))).toMatchObject([
    { description: 'Research', sourceRecordId: 'time-1' },
    { description: 'Research', sourceRecordId: undefined },
  ]);
});

test('a picked line follows the currency, keeps a typed price for another customer or rate, and is unlinked by a new name', () => {
  const shillings = { currencyCode: 'TZS', exchangeRate: 1 };
  const pack: Item = {
    itemId: 'pack',
    sku: 'PKG',
    name: 'Roof pack',
    itemType: 'package',
    sellingPrice: 50_000,
    standardCost: 25_000,
    currencyCode: 'TZS',
    packageComponents: [{ itemId: 'sheet', quantity: 2, sellingPrice: 30_000 }],
    reorderLevel: 0,
    tracksExpiry: false,
    status: 'active',
    createdAt: '',
  };
  const picked = withItem(blankRow(), pack, shillings);
  // Of an old debt, as much is owed as before.
  const debt = rowFromLine({ description: 'Roof pack', quantity: 1, unitPrice: 118, taxRate: 0, accountCode: '3050' });
  const taxed = withItem(debt, { ...pack, taxRate: 0.18 }, shillings);
  // The item brings 18 percent tax, so the price falls to 118 / 1.18 = 100 and the total with tax
  // is still 118. The old account code goes.
  expect([agreedPrice(debt, taxed), taxed.facts.accountCode]).toEqual([100, undefined]);
  // Tax that a customer keeps back when paying makes the line no dearer.
  expect(withItem(blankRow(), { ...pack, taxCode: 'wht-5', taxRate: 0.05 }, shillings).taxRate).toBe(0);

  // The catalogue's figures are divided by 2,500: 50,000 becomes 20, the cost of 25,000 becomes 10
  // and a component's 30,000 becomes 12. The row that was not picked has no source and keeps its
  // 5.
  expect(repriceForCurrency([picked, row({ price: 5 })], { currencyCode: 'USD', exchangeRate: 2500 })).toMatchObject([
    { price: 20, facts: { costPrice: 10, packageBasePrice: 20, packageComponents: [{ unitPrice: 12 }] } },
    { price: 5 },
  ]);
  // At 2,000 the untouched price becomes 25. The 18 differs from the price last filled in, so it
  // counts as typed and stays, while its list price still moves to 25.
  expect(repriceForRate([picked, { ...picked, price: 18 }], { currencyCode: 'USD', exchangeRate: 2000 })).toMatchObject(
    [{ price: 25 }, { price: 18, facts: { listPrice: 25 } }],
  );
  // 45,000 is not the 50,000 that was filled in, so the new customer leaves it alone.
  expect(repriceForCustomer([{ ...picked, price: 45_000 }], { ...shillings, customerId: 'other' })).toMatchObject([
    { price: 45_000 },
  ]);
  expect(lineFromRow(withTypedName(picked, 'Labour'))).not.toHaveProperty('productId');
});
