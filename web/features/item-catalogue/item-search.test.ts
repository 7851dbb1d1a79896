/*
 * Pins down which items a query finds, their order and the limit.
 */
import { expect, test } from 'vitest';
import { createItemSearch } from './item-search.ts';

const items = [
  { name: 'Elbow', category: 'Pipes' },
  { name: 'Tee', sku: 'PIPE-20' },
  { name: 'Downpipe' },
  { name: 'Steel pipe' },
  { name: 'Pipe wrench' },
  { name: 'pipe clamp large' },
  { name: 'Glue', description: 'For pipe joints' },
  { name: 'Cement' },
];

// The first case walks through the ranks: name start, later word, inside a word, code, category,
// then description. Equal ranks go by name.
test.each([
  [' PIPE ', 50, ['pipe clamp large', 'Pipe wrench', 'Steel pipe', 'Downpipe', 'Tee', 'Elbow', 'Glue']],
  ['pipe', 2, ['pipe clamp large', 'Pipe wrench']],
  ['large clamp', 50, ['pipe clamp large']],
  ['pipe cement', 50, []],
  ['', 50, []],
])('"%s" (at most %i) finds %j', (query, limit, names) => {
  expect(createItemSearch(items, limit)(query).map((item) => item.name)).toEqual(names);
});
