import { expect, test } from 'vitest';
import { actionFields, firstEdits, patchOf } from './correction-patch.ts';

const flour = { name: 'Flour', qty: 10, unit: 'kg', inventoryItemId: 'item-1' };
const fields = actionFields({
  Amount: '25',
  Phone: '754100200',
  Date: '2026-03-01T09:00:00.000Z',
  certifiedAt: 'x',
  items: [flour],
});
const first = firstEdits(fields);

test.each([
  ['nothing', {}, {}],
  ['the stored value typed again', { Amount: ' 25 ' }, {}],
  ['a number', { Amount: '30' }, { Amount: 30 }],
  ['a cleared number', { Amount: '' }, { Amount: '' }],
  ['a phone number, as text', { Phone: '0754100200' }, { Phone: '0754100200' }],
  ['a day', { Date: '2026-03-02' }, { Date: '2026-03-02' }],
  ["none of the server's keys", { certifiedAt: 'y' }, {}],
])('a correction sends %s', (_case, texts, patch) => {
  expect(patchOf(fields, { ...first, texts: { ...first.texts, ...texts } })).toEqual(patch);
});

test('a corrected row keeps its link to Inventory', () => {
  const items = first.lists.items?.map((row) => ({ ...row, qty: 12 })) ?? [];
  expect(patchOf(fields, { ...first, lists: { items } })).toEqual({ items: [{ ...flour, qty: 12 }] });
});
