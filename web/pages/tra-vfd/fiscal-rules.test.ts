/*
 * Pins down the rules by which the fiscal pages shorten sums, read times, match tasks to invoices,
 * join receipt rows and count by month or day. The functions are called directly with small
 * literal records, so no server or screen is involved.
 */
import { expect, it } from 'vitest';
import { receiptTime } from '#contract/fiscal/capture.ts';
import { complianceRate, runningCounts } from './invoices/fiscal-status.ts';
import { type CaptureTask, collectReceiptRows, taskOfInvoice } from './receipts/receipt-rows.ts';
import { fmtTSh } from './short-money.ts';
import { dayBatches } from './sync-log/day-batches.ts';

/**
 * The title doubles as the id, so tasks in one test need different titles to be told apart. `more`
 * is spread last and can override any default.
 */
const task = (title: string, more: Partial<CaptureTask> = {}): CaptureTask => ({
  taskId: title,
  title,
  status: 'pending',
  ...more,
});

// The unit is chosen before rounding, which is why 999,999 becomes 1000K and not 1.0M. Thousands
// are rounded to whole numbers, the sign is dropped, a missing sum counts as zero, and the dollar
// case keeps two decimals.
it.each([
  [999, 'TZS', 'TSh 999'],
  [1500, 'TZS', 'TSh 2K'],
  [999_999, 'TZS', 'TSh 1000K'],
  [2_500_000, 'TZS', 'TSh 2.5M'],
  [-5000, 'TZS', 'TSh 5K'],
  [undefined, 'TZS', 'TSh 0'],
  [12.5, 'USD', 'USD 12.50'],
])('shortens %s %s to %s', (amount, currency, text) => {
  expect(fmtTSh(amount, currency)).toBe(text);
});

it('reads a time of four or six digits only', () => {
  // Four digits are filled up with zero seconds, so 18:23 becomes 182300. Three digits or none
  // give undefined.
  expect(['18:23:17', '18:23', '18:2', 'noon'].map(receiptTime)).toEqual(['182317', '182300', undefined, undefined]);
});

// The number has to stand on its own in the title: a further digit, a letter in front or a slash
// behind makes it another invoice, while a bracket, comma or full stop may follow. These tasks
// carry no `sourceEntityId`, so only the title can match.
it.each([
  ['Receipt for INV-10', false],
  ['Receipt for XINV-1', false],
  ['Receipt for INV-1/B', false],
  ['Receipt for INV-1', true],
  ['Receipt (INV-1), Juma', true],
  ['Add the receipt of INV-1.', true],
])('matches INV-1 in "%s": %s', (title, isFound) => {
  expect(Boolean(taskOfInvoice([task(title)], 'doc-1', 'INV-1'))).toBe(isFound);
});

it('joins records, tasks and invoices, and lists the tasks that are left', () => {
  const filed = { totals: { totalTaxInclusive: 1180, totalTaxExclusive: 1000 } };
  // The two records name their id and status differently, and both forms must be understood.
  const rows = collectReceiptRows(
    [
      { id: 'old', rctVnum: 'A1', status: 'SUCCESS', receiptNumber: 'doc-1' },
      { receiptRecordId: 'new', submissionStatus: 'queued', requestPayload: filed },
    ],
    [task('First', { sourceEntityId: 'doc-1' }), task('Receipt for INV-9', { description: 'Sale (USD 1,250.00)' })],
    [{ invoiceId: 'doc-1', customerName: 'Juma', totalAmount: 590, taxAmount: 90 }],
  );
  // The first net sum comes from the invoice, 590 - 90 = 500, and the second VAT from the filed
  // totals, 1180 - 1000 = 180. The last row has no record: its reference is read from the task's
  // title and its sum from the description. The array must also match in length, so listing the
  // task 'First' a second time would fail.
  expect(rows).toMatchObject([
    { number: 'A1', status: 'completed', customer: 'Juma', task: { title: 'First' }, amounts: { net: 500 } },
    { status: 'pending', task: undefined, amounts: { total: 1180, vat: 180 } },
    { reference: 'INV-9', amounts: { currencyCode: 'USD', total: 1250, vat: 0 } },
  ]);
});

it('keeps the sums that were filed when the invoice is changed afterwards', () => {
  const requestPayload = { totals: { totalTaxInclusive: 1180, totalTaxExclusive: 1000 } };
  const rowOf = (status: string, totalAmount: number) =>
    collectReceiptRows(
      [{ id: 'one', status, receiptNumber: 'doc-1', requestPayload }],
      [],
      [{ invoiceId: 'doc-1', totalAmount, taxAmount: 0 }],
    )[0];
  // An accepted receipt keeps its filed 1180, and the invoice's new total of 1770 is reported
  // apart in `changedTo`. With equal totals there is no change to report, and a failed filing
  // takes the invoice's present sum instead.
  expect(rowOf('SUCCESS', 1770)).toMatchObject({ amounts: { total: 1180, vat: 180 }, changedTo: 1770 });
  expect(rowOf('SUCCESS', 1180)?.changedTo).toBeUndefined();
  expect(rowOf('failed', 1770)).toMatchObject({ amounts: { total: 1770 }, changedTo: undefined });
});

it('counts compliance, and the invoices issued by each month end', () => {
  const invoices = [
    { fiscalReceiptNumber: 'A1', issueDate: '2025-01-05' },
    { issueDate: '2026-03-31' },
    { issueDate: '2026-06-30' },
    {},
    { isImported: true as const },
  ];
  // The imported invoice is left out of the rate: one of the remaining four has a receipt, which
  // gives 25.0%. Counting all five would give 20.0%.
  expect([complianceRate(invoices), complianceRate([])]).toEqual(['25.0%', '0%']);
  // The months run from January to June 2026. An invoice of 31 March already counts for March, and
  // one of 30 June counts although today is the 10th, because the limit is the end of the month.
  // Invoices without a date are not counted.
  expect(runningCounts(invoices, '2026-06-10')).toEqual([1, 1, 2, 2, 2, 3]);
});

// East Africa is three hours ahead of UTC, so 22:30Z on 4 March is 01:30 on 5 March and falls in
// the later batch. A cancelled task counts as failed, and the task without a date joins no batch.
it('batches tasks by the day in East Africa, newest first', () => {
  expect(
    dayBatches([
      { status: 'completed', createdAt: '2026-03-04T09:00:00Z' },
      { status: 'cancelled', createdAt: '2026-03-04T22:30:00Z' },
      { status: 'pending', createdAt: '2026-03-05T09:00:00Z' },
      { status: 'failed' },
    ]),
  ).toEqual([
    { day: '2026-03-05', total: 2, completed: 0, failed: 1 },
    { day: '2026-03-04', total: 1, completed: 1, failed: 0 },
  ]);
});
