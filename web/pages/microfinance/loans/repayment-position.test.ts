/*
 * Checks the tone and the sentence of a loan's repayment position against a fixed day, 10 March
 * 2026, so the results don't depend on the clock.
 */
import { expect, test } from 'vitest';
import { repaymentPosition } from './repayment-position.ts';

const due = (dueNowSince: string, dueNowCount = 1) => ({
  status: 'active',
  dueNowSince,
  dueNowCount,
  dueNowAmount: 900,
});
/**
 * Uses another status than due does, so both active and rescheduled are exercised as live.
 */
const next = (nextDueDate: string) => ({ status: 'rescheduled', nextDueDate, nextDueAmount: 900 });

test.each([
  [due('2026-03-10', 2), 'warning', 'Repayment due today TSh 900 — not recorded yet'],
  [due('2026-03-09'), 'danger', 'Overdue 1 day · TSh 900 not recorded'],
  [due('2026-02-28', 2), 'danger', 'Overdue 10 days · TSh 900 not recorded · 2 instalments'],
  [next('2026-03-11'), 'info', 'Next repayment tomorrow · TSh 900'],
  [next('2026-03-13'), 'info', 'Next repayment 13 Mar 2026 · TSh 900'],
  [next('2026-03-14'), 'neutral', 'Next repayment 14 Mar 2026 · TSh 900'],
  [{ ...due('2026-03-09'), status: 'completed' }, undefined, undefined],
])('%j on 10 March is %s: %s', (loan, tone, line) => {
  const position = repaymentPosition(loan, '2026-03-10');
  // The sentence holds non-breaking spaces inside amounts, which are made plain before comparing.
  // The completed loan has no position, hence undefined twice.
  expect([position?.tone, position?.line.replaceAll('\u00A0', ' ')]).toEqual([tone, line]);
});
