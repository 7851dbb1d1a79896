import { expect, it, test } from 'vitest';
import { costsOf, type StockFact } from './stock-costs.ts';

const received = (own: number, day = '01', quantity = 10): StockFact => ({ id: 'in', shop: 'A', day, quantity, own });
const sold = (quantity: number, day: string, shop = 'A'): StockFact => ({ id: 'sold', shop, day, quantity: -quantity });
const moved = (quantity: number, day: string): StockFact[] => [
  { id: 'sent', shop: 'A', day, quantity: -quantity },
  { id: 'came', shop: 'B', day, quantity, from: 'sent' },
];
const returned = (quantity: number, day: string, shop = 'A'): StockFact => ({
  id: 'back',
  shop,
  day,
  quantity,
  from: 'sold',
});
const freight = (own: number, day = '01'): StockFact => ({
  id: 'freight',
  shop: 'A',
  day,
  quantity: 0,
  own,
  from: 'in',
});

it.each<[string, StockFact[], Record<string, number>]>([
  ['10 at 10 and 10 at 14 make 12', [received(100), { ...received(140), id: 'in2' }, sold(5, '01')], { sold: -60 }],
  ['freight follows the goods', [received(100), ...moved(10, '02'), freight(20)], { sent: -120, came: 120 }],
  ['a receipt is there before its day begins', [sold(4, '01'), received(100)], { sold: -40 }],
  ['goods sold first take the next cost', [sold(4, '01'), received(100, '05')], { sold: -40 }],
  [
    'of two costs each takes its part',
    [received(100, '01', 2), sold(4, '02'), { ...received(40, '03', 2), id: 'in2' }],
    { sold: -140 },
  ],
  ['a dearer delivery later', [received(100), sold(5, '02'), { ...received(140, '03'), id: 'in2' }], { sold: -50 }],
  ['sold before the goods came from there', [received(100), sold(3, '02', 'B'), ...moved(10, '03')], { sold: -30 }],
  [
    'sent on before the receipt',
    [...moved(10, '01'), sold(3, '02', 'B'), received(100, '05')],
    { sold: -30, came: 100 },
  ],
  ['never received', [...moved(5, '01'), sold(3, '02', 'B')], { sold: -21, sent: -35, came: 35 }],
  [
    'all of it back before the receipt',
    [sold(4, '01'), returned(4, '02'), received(100, '05')],
    { sold: -28, back: 28 },
  ],
  ['a part back before the receipt', [sold(4, '01'), returned(1, '02'), received(100, '05')], { sold: -40, back: 10 }],
  ['more back than had no cost', [received(30, '01', 3), sold(4, '02'), returned(2, '03')], { sold: -40, back: 20 }],
  ['back in another shop', [sold(4, '01'), returned(1, '02', 'B'), received(100, '05')], { sold: -40, back: 10 }],
  ['a return dated before its sale', [returned(1, '01'), sold(4, '02'), received(100, '05')], { sold: -40, back: 10 }],
  [
    'taken back from its receipt',
    [received(100), sold(8, '02'), freight(16), { ...freight(-20, '03'), id: 'undone', quantity: -2 }],
    { sold: -96, undone: -20 },
  ],
  ['found without a cost', [received(100), { id: 'found', shop: 'A', day: '02', quantity: 2 }], { found: 20 }],
  [
    'counted out and entered anew on one day',
    [
      received(100),
      { ...sold(10, '01'), foundNone: true },
      { ...received(900), id: 'anew' },
      { ...sold(5, '01'), id: 'later' },
    ],
    { sold: -100, later: -450 },
  ],
  ['0 is a cost', [received(0), sold(5, '02')], { sold: 0 }],
  [
    'the last takes the rest',
    [received(10, '01', 3), sold(1, '02'), { ...sold(2, '03'), id: 'rest' }],
    { sold: -3, rest: -7 },
  ],
])('%s', (_case, facts, expected) => {
  expect(Object.fromEntries(costsOf(facts, () => 7))).toMatchObject(expected);
});

test('a product that is sent round in a circle gets a cost', () => {
  const facts = [
    { id: 'a', shop: 'A', day: '01', quantity: -1 },
    { id: 'b', shop: 'B', day: '01', quantity: 1, from: 'a' },
    { id: 'c', shop: 'B', day: '01', quantity: -2 },
    { id: 'd', shop: 'A', day: '01', quantity: 2, from: 'c' },
  ];
  expect([...costsOf(facts, () => 7).values()].reduce((sum, value) => sum + value, 0)).toBe(0);
});
