/*
 * Checks the three-way join of a form's values with what the server holds by now. Each case starts
 * from a common `before`, applies one set of changes as the person's and one as somebody else's,
 * and compares the joined values and the contested fields. Whole records come first, then lists
 * joined entry by entry, and last new entries that the server already holds.
 */
import { expect, test } from 'vitest';
import { joinChanges, joinEntries } from './join.ts';

const before = {
  phone: '1',
  city: 'Arusha',
  address: { street: 'Uhuru', box: '12' },
  owner: null as { name: string; phone?: string } | null,
  modules: ['pos', 'crm'],
  rows: [{ key: 1, price: 10 }],
  currency: 'TZS',
};
const rules = {
  together: ['rows', 'currency'],
  compared: { rows: (rows: typeof before.rows) => rows.map(({ price }) => price) },
} as const;

type Values = typeof before;

test.each<[string, Partial<Values>, Partial<Values>, Partial<Values>, string[]]>([
  ['both changes stay', { phone: '2' }, { city: 'Moshi' }, { phone: '2', city: 'Moshi' }, []],
  ['the same field is contested', { phone: '2' }, { phone: '3' }, { phone: '2' }, ['phone']],
  [
    'an address is joined field by field',
    { address: { street: 'Sokoine', box: '12' } },
    { address: { street: 'Uhuru', box: '90' } },
    { address: { street: 'Sokoine', box: '90' } },
    [],
  ],
  [
    'what both enter anew is not mixed',
    { owner: { name: 'Asha' } },
    { owner: { name: 'Juma', phone: '3' } },
    { owner: { name: 'Asha' } },
    ['owner'],
  ],
  ['the same change is none', { phone: '2' }, { phone: '2' }, { phone: '2' }, []],
  ['a running key is no change', { phone: '2' }, { rows: [{ key: 7, price: 10 }] }, { phone: '2' }, []],
  [
    'ticks are joined one by one',
    { modules: ['pos', 'crm', 'hr'] },
    { modules: ['crm'] },
    { modules: ['crm', 'hr'] },
    [],
  ],
  [
    'lines and currency count as one',
    { currency: 'USD' },
    { rows: [{ key: 7, price: 50 }] },
    { currency: 'USD' },
    ['rows', 'currency'],
  ],
])('%s', (_name, mine, theirs, joined, contested) => {
  const states = { before, mine: { ...before, ...mine }, theirs: { ...before, ...theirs } };
  // The table does not list `hasTheirs`, so it is taken out before the exact comparison.
  const { hasTheirs: _, ...result } = joinChanges(states, rules);
  expect(result).toEqual({ values: { ...before, ...joined }, contested });
});

test("the order of a server's fields is no change", () => {
  const theirs = { ...before, address: { box: '12', street: 'Uhuru' } };
  expect(joinChanges({ before, mine: before, theirs })).toMatchObject({ hasTheirs: false });
  const [mine, stored] = [
    { title: 'Signed', on: '2026-01-31' },
    { on: '2026-01-31', title: 'Signed' },
  ];
  // Neither entry has an id, so they can only meet by their content: one must come out, not two.
  expect(joinEntries({ before: [], mine: [mine], theirs: [stored] }, 'id')).toEqual([stored]);
});

// Each word is one entry, its id and then its value, so 'a2' is entry a with value 2. Every case
// starts from 'a1 b1'. With 'a2 b1' against 'a3 b1' both sides changed a, so the person's 2 stays
// and the field is contested.
test.each<[string, string, string, string, boolean]>([
  ['both add one', 'a1 b1 c1', 'a1 b1 d1', 'a1 b1 d1 c1', false],
  ['one is removed, another changed', 'a1', 'a2 b1', 'a2', false],
  ['a removed one that was changed stays', 'a1', 'a1 b2', 'a1 b2', false],
  ['a changed one that was removed stays', 'a1 b2', 'a1', 'a1 b2', false],
  ['the order is changed on one side', 'b1 a1', 'a1 b1 c1', 'b1 a1 c1', false],
  ['alike new ones both stay', 'a1 b1 +1 +1', 'a1 b1 c1', 'a1 b1 c1 +1 +1', false],
  ['both change the same one', 'a2 b1', 'a3 b1', 'a2 b1', true],
])('in a list, %s', (_name, mine, theirs, joined, isContested) => {
  const read = (text: string) => text.split(' ').map(([id = '', value = '']) => ({ id, value }));
  const states = { before: { rows: read('a1 b1') }, mine: { rows: read(mine) }, theirs: { rows: read(theirs) } };
  const result = joinChanges(states, { entries: { rows: 'id' } });
  expect(result).toMatchObject({ values: { rows: read(joined) }, contested: isContested ? ['rows'] : [] });
});

test('new entries that the server holds after a lost reply are not added again', () => {
  const stored = { id: 's1', title: 'Signed', status: 'pending' };
  const lists = { before: [], mine: [{ title: 'Signed' }, { title: 'Signed' }, { title: 'Filed' }], theirs: [stored] };
  // A new entry is matched on the fields it has, so the stored `status` does not matter. The first
  // 'Signed' takes s1 and uses it up, which leaves the second as a new entry of its own.
  expect(joinEntries(lists, 'id')).toEqual([stored, { title: 'Signed' }, { title: 'Filed' }]);
});
