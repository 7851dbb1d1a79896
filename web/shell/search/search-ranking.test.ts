/*
 * Checks the search's pure parts on small made-up data: how a candidate scores, how hits are
 * ordered, where a reply keeps its list and which texts find a record. No server is needed, as the
 * sources' `read` is not called.
 */
import { expect, test } from 'vitest';
import { matchRecords, recordsOfReply, recordSources } from './record-sources.ts';
import { rankCandidates, type Searchable, searchScore } from './search-ranking.ts';

const here = { keywords: [], isCurrentModule: true };
const newInvoice: Searchable = { ...here, kind: 'action', label: 'New Invoice', name: 'openNewInvoiceModal' };
const invoices: Searchable = { ...here, kind: 'page', label: 'Invoices', tab: 'invoices', path: 'Sales' };
const accounting: Searchable = { ...here, kind: 'module', label: 'Accounting', keywords: ['uhasibu'] };

// 'Invoices' gets 40 for how its label starts, 10 for its tab and 30 for this module, which makes
// 80. 'sales' meets only its path: 5 + 30 = 35.
test.each<[string, Searchable, number]>([
  ['invoice', newInvoice, 170],
  ['invoice', invoices, 80],
  ['sales', invoices, 35],
  ['invoice', accounting, 0],
  ['accounting', accounting, 75],
  ['accounting', { ...accounting, isCurrentModule: false }, 50],
  ['hasib', { ...accounting, isCurrentModule: false }, 15],
])('"%s" scores %j at %i', (query, candidate, score) => {
  expect(searchScore(candidate, query)).toBe(score);
});

test('misses are dropped and the best hit leads', () => {
  expect(rankCandidates([accounting, invoices, newInvoice], 'invoice')).toEqual([newInvoice, invoices]);
});

// An empty `warnings` must not be taken for the list when a usual key holds one.
test.each([
  [[{ id: 1 }], 1],
  [{ warnings: [], items: [{ id: 1 }] }, 1],
  [{ total: 1, invoices: [{ id: 1 }] }, 1],
  [{ total: 4 }, 0],
])('the reply %j holds %i records', (reply, count) => {
  expect(recordsOfReply(reply)).toHaveLength(count);
});

// '+255 7123' and '0712 345 678' both lose their prefix, and 712345678 starts with 7123. A phone
// that serves as the title is not repeated in `sub`.
test.each([
  [
    'customer',
    { customerId: 'c-1', phone: '0712 345 678' },
    '+255 7123',
    { id: 'c-1', title: '0712 345 678', sub: '' },
  ],
  [
    'vendor',
    { supplierId: 's-1', name: 'Tanga Cement', phoneNumber: '0754 111 222' },
    'tanga',
    { id: 's-1', title: 'Tanga Cement', sub: '0754 111 222' },
  ],
  [
    'vendor',
    { supplierId: 's-1', name: 'Tanga Cement' },
    'cement tanga',
    { id: 's-1', title: 'Tanga Cement', sub: '' },
  ],
])('a %s is found by whatever its record holds', (kind, record, query, hit) => {
  const source = recordSources.find((candidate) => candidate.kind === kind);
  expect(source && matchRecords(source, [record], query, 5)).toEqual([hit]);
});
