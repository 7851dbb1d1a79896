/*
 * Checks how typed corrections become the patch that is sent: fields are built from a stored
 * record, their starting texts are taken, a few texts are laid over them, and the patch holds what
 * then differs. Other cases cover a row's link to Inventory, figures that follow a corrected
 * quantity, and form fields that were left empty. The early tests share one record and its
 * starting texts, so they must copy them and never change them.
 */
import { expect, test } from 'vitest';
import {
  actionFields,
  emptyFields,
  firstEdits,
  followingTexts,
  patchOf,
  relinkedRows,
  rowsIn,
} from './correction-patch.ts';

const flour = { name: 'Flour', qty: 10, unit: 'kg', inventoryItemId: 'item-1' };
const fields = actionFields({
  actionType: 'stock-receive',
  details: {
    Amount: '25',
    Phone: '754100200',
    Date: '2026-03-01T09:00:00.000Z',
    'Delivered at': '2026-03-01T15:20',
    certifiedAt: 'x',
    locationName: 'Mill',
    items: [flour],
  },
});
/**
 * Each case spreads its own texts over these, so a field that it leaves alone compares equal and
 * drops out of the patch.
 */
const first = firstEdits(fields);

test.each([
  ['nothing', {}, {}],
  ['the stored value typed again', { Amount: ' 25 ' }, {}],
  ['a number', { Amount: '30' }, { Amount: 30 }],
  ['a cleared number', { Amount: '' }, { Amount: '' }],
  ['a phone number, as text', { Phone: '0754100200' }, { Phone: '0754100200' }],
  ['a day', { Date: '2026-03-02' }, { Date: '2026-03-02' }],
  ['a moment, with its time', { 'Delivered at': '2026-03-02' }, { 'Delivered at': '2026-03-02T15:20' }],
  ["none of the server's keys", { certifiedAt: 'y' }, {}],
  ['no other name for its place', { locationName: 'Store' }, {}],
])('a correction sends %s', (_case, texts, patch) => {
  expect(patchOf(fields, { ...first, ...texts })).toEqual(patch);
});

test('a corrected row keeps its link to Inventory', () => {
  // The spread matters: `inventoryItemId` travels in the row although no box shows it.
  const items = rowsIn(first.items).map((row) => ({ ...row, qty: 12 }));
  expect(patchOf(fields, { ...first, items })).toEqual({ items: [{ ...flour, qty: 12 }] });
});

test('a forgotten row is added, and one without a name is left out', () => {
  const sugar = { name: 'Sugar', qty: 2, unit: 'kg' };
  const empty = { name: '', qty: null, unit: '' };
  const rows = rowsIn(first.items);
  expect(patchOf(fields, { ...first, items: [...rows, sugar, empty] })).toEqual({ items: [flour, sugar] });
  // Blank rows are dropped from both sides before they are compared, so a blank row alone is no
  // change.
  expect(patchOf(fields, { ...first, items: [...rows, empty] })).toEqual({});
});

test.each([
  ['sugar', 'item-2'],
  ['Wheat flour', 'item-1'],
])('a row renamed to %s is linked to %s', (name, inventoryItemId) => {
  // Only Sugar is listed, so "Wheat flour" matches no item and the row keeps `item-1`.
  const inventory = [{ itemId: 'item-2', name: 'Sugar', itemType: 'goods' }];
  expect(relinkedRows([flour], [{ ...flour, name }], inventory)).toMatchObject([{ inventoryItemId }]);
});

test('a weight that the server works out is shown, and cannot be typed over', () => {
  const delivery = { actionType: 'coffee-cherry-intake', details: { 'Cherry kg': 100, 'Net kg': 99 } };
  expect(actionFields(delivery).map(({ type }) => type)).toEqual(['number', 'readonly']);
});

test("a sale's quantity is one field, corrected in both languages", () => {
  const sale = actionFields({ actionType: 'sale-record', details: { Idadi: 3, Quantity: 3 } });
  expect(sale).toHaveLength(1);
  // The one field goes by the key `Idadi`, and its twin `Quantity` receives the same 2.
  expect(patchOf(sale, { Idadi: '2' })).toEqual({ Idadi: 2, Quantity: 2 });
});

test.each([
  ['the product of its units', '900', { 'Amount (TZS)': '1350' }],
  ['typed by hand', '1000', {}],
])("a corrected quantity takes an advance's amount along that was %s", (_case, amount, following) => {
  // 2 × 450 = 900 equals the first stored amount, so it follows to 3 × 450 = 1350. A stored 1000
  // differs from 900 and stays.
  const details = { Quantity: '2', 'Unit cost (TZS)': '450', 'Amount (TZS)': amount };
  const texts = { ...details, Quantity: '3' };
  expect(followingTexts({ actionType: 'coffee-farmer-advance', details }, 'Quantity', texts)).toEqual(following);
});

test('more of a blend took more of its materials, in the same ratio', () => {
  const details = { 'Quantity (t)': 10, 'Consumed Aggregate (t)': 6, 'Consumed Dust (t)': '4' };
  // The ratio is 12.5 / 10, so 6 becomes 7.5 and 4 becomes 5.
  const texts = { 'Quantity (t)': '12.5', 'Consumed Aggregate (t)': '6', 'Consumed Dust (t)': '4' };
  expect(followingTexts({ actionType: 'crushing-mix', details }, 'Quantity (t)', texts)).toEqual({
    'Consumed Aggregate (t)': '7.5',
    'Consumed Dust (t)': '5',
  });
});

test('a correction also offers what the form asks and was left empty', () => {
  const delivery = { actionType: 'coffee-cherry-intake', details: { 'Cherry kg': 100 } };
  const empty = emptyFields(delivery, [
    { key: 'Cherry kg', sw: 'Kilo za cherry', kind: 'number' },
    { key: 'Price per kg (TZS)', en: 'Price per kg', sw: 'Bei kwa kilo', kind: 'money' },
    { key: 'Net kg', sw: 'Kilo halisi', kind: 'number' },
  ]);
  expect(empty).toMatchObject([{ key: 'Price per kg (TZS)', label: 'Price per kg', type: 'number' }]);
  expect(patchOf(empty, { 'Price per kg (TZS)': '4,000' })).toEqual({
    'Price per kg (TZS)': 4000,
  });
});
