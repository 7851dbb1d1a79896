/*
 * Checks that a tax number prints with one label, however its owner typed it.
 */
import { expect, test } from 'vitest';
import { vxTaxIdLine } from './tax-id.ts';

test.each([
  '123',
  'TIN: 123',
  'tin 123',
  'TIN No. 123',
  'TIN Number: 123',
  'TIN namba 123',
  'TIN-123',
  'TIN#123',
  'TIN123',
])('%s prints its label once', (typed) => expect(vxTaxIdLine('TIN', typed)).toBe('TIN: 123'));

// `TINA` only begins like the label, so it stays part of the number.
test.each([
  ['VRN', 'ZRA: 4455', 'ZRA: 4455'],
  ['TIN', 'TIN', ''],
  ['TIN', undefined, ''],
  ['TIN', 'TINA 5', 'TIN: TINA 5'],
])('%s with %s prints "%s"', (label, typed, line) => expect(vxTaxIdLine(label, typed)).toBe(line));
