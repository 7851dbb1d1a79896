/*
 * Covers the next invoice number, from typed text to both saved keys, and the fallback for a blank
 * prefix.
 */
import { expect, test } from 'vitest';
import { isBlankOrPositive, readInvoiceDefaults, writeInvoiceDefaults } from './document-defaults.ts';

/**
 * Mixes an older key with a newer one on purpose of reading both; the tests spread it and leave it
 * unchanged.
 */
const opened = readInvoiceDefaults({ 'inv-prefix': 'FAC', invoiceNextNumber: 41 });

test('an untouched counter is not written back over the invoices issued meanwhile', () => {
  const changes = writeInvoiceDefaults({ ...opened, prefix: ' ' }, opened);
  expect(changes).toMatchObject({ invoiceNumberPrefix: 'INV-', 'inv-prefix': 'INV-' });
  expect(changes).not.toHaveProperty('invoiceNextNumber');
});

test.each([
  ['12abc', 12],
  ['', ''],
])('the next number "%s" is saved as "%s"', (nextNumber, saved) => {
  expect(isBlankOrPositive(nextNumber)).toBe(true);
  expect(writeInvoiceDefaults({ ...opened, nextNumber }, opened)).toMatchObject({
    invoiceNextNumber: saved,
    'inv-next-number': saved,
  });
});

// 0 and -3 are below 1, and "abc" parses to NaN, which fails the comparison too.
test.each(['0', '-3', 'abc'])('"%s" is no next number', (typed) => {
  expect(isBlankOrPositive(typed)).toBe(false);
});
