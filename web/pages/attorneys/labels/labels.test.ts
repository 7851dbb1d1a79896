/*
 * Checks the pure text helpers of the attorneys pages: cleaning stored names, shortening chips,
 * matching typed lines to steps, and reading and writing case addresses. It needs no page or
 * server, since each helper gets its whole input as arguments.
 */
import { expect, test } from 'vitest';
import { stepsFromLines } from '#contract/attorneys/matter.ts';
import { financeNotes, withReference } from '../case-file/money/money-terms.ts';
import { caseQuery, linkedCase, olderSection } from '../case-link.ts';
import { institutionChip, subtypeChip } from '../dashboard/chips.ts';
import { humanLabel } from './human-label.ts';

// Each row holds a helper, a stored text and the text shown. The two bracket rows belong together:
// [REF-12] is cut as a file code while [ref-12] stays, because the pattern takes only capitals,
// digits and a few signs. A text that is nothing but an id comes out empty.
test.each([
  [humanLabel, '[ABC-01] [X] Firm name [REF-12]', 'Firm name'],
  [humanLabel, 'Firm name [ref-12]', 'Firm name [ref-12]'],
  [humanLabel, 'EWALL_X9', ''],
  [humanLabel, 'client-3f2b8c1e-5d4a-4b6c-9e7f-0a1b2c3d4e5f', ''],
  [subtypeChip, 'Annual Returns', 'Annual'],
  [subtypeChip, 'Tax Compliance Filings', 'Tax'],
  [institutionChip, 'Ministry of Lands', 'Ministry'],
  [institutionChip, 'The Registrar of Companies, Dar', 'Registrar'],
  [financeNotes, 'cycle=monthly · recurringId=r1 · [X1] Advice', 'Monthly · Advice'],
  [(referenceNumber: string) => withReference('Made', { referenceNumber }), '3f2b8c1e-5d4a', 'Made'],
])('label %#', (label, stored, shown) => {
  expect(label(stored)).toBe(shown);
});

// Equal titles are paired in order, and a step is used up once matched. Three Sign lines against
// two stored steps therefore give a, then b, then a new pending step without an id; the blank line
// counts for nothing.
test('two steps with one title keep their own ticks', () => {
  const first = { milestoneId: 'a', title: 'Sign', status: 'done' } as const;
  const second = { milestoneId: 'b', title: 'Sign', status: 'pending' } as const;
  expect(stepsFromLines(' Sign\n\nSign\nSign', [first, second])).toEqual([
    first,
    second,
    { title: 'Sign', status: 'pending' },
  ]);
});

// A tab that is no part of a case file, such as clients, falls back to overview, and an address
// without a case id gives no case. An address already in today's form, settings:roles, yields
// undefined, so it causes no second move.
test('a case is named by the query or the fragment, a section also by its older names, and other keys stay', () => {
  expect(linkedCase({ search: '?tab=clients&matterId=M1', hash: '' })).toEqual({ matterId: 'M1', tab: 'overview' });
  expect(linkedCase({ search: '', hash: '#/matter/M%201/parties' })).toEqual({ matterId: 'M 1', tab: 'parties' });
  expect(linkedCase({ search: '?tab=matter', hash: '' })).toBeUndefined();
  const older = ['?view=clients', '?tab=report:wip', '?tab=matter:time', '?tab=settings&section=roles'];
  expect([...older, '?tab=settings:roles'].map(olderSection)).toEqual([
    ['clients', {}],
    ['reports', { section: 'wip' }],
    ['matters', {}],
    ['settings:roles', {}],
    undefined,
  ]);
  expect(caseQuery('?from=sms&view=x', { matterId: 'M1', tab: 'time' })).toBe(
    '?from=sms&tab=matter&id=M1&section=time',
  );
});
