import { describe, expect, test } from 'vitest';
import { buildRecords } from './build-records.ts';
import { toDate, toMoney, toNumber, toPhone } from './cell-values.ts';
import { guessMapping } from './guess-mapping.ts';
import type { ImportShape } from './import-spec.ts';

test.each([
  ['1,234.56', 1234.56],
  ['(500)', -500],
  ['TZS 500', 500],
  ['Tsh. 5,000', 5000],
  ['5,000/-', 5000],
  ['1.2E+05', 120_000],
  ['.5', 0.5],
  ['1234,56', 1234.56],
  ['0,125', 0.125],
  ['1,234', 1234],
  ['1 234 567', 1_234_567],
  ['−500', -500],
  ['–500', -500],
  ['10%', undefined],
  ['2 x 50kg', undefined],
  ['1.234,56', undefined],
  ['1.2.3', undefined],
  ['n/a', undefined],
  ['-', undefined],
  ['TSh 5,000/=', 5000],
  ['50 kg', 50],
  ['٢٠', 20],
  ['150k', undefined],
  ['2.5M', undefined],
  ['laki 3', undefined],
  ['5 dozen', undefined],
  ['2½', undefined],
  ['$118', undefined],
  ['17,5OO', undefined],
  ['17,500,00', undefined],
  ['12,50,000', 1_250_000],
  ['Tsh,500', 500],
  ['KSh 500', undefined],
])('the amount %s is %s', (cell, value) => {
  expect(toNumber(cell)).toBe(value);
});

test.each([
  ['12.500', undefined],
  ['TSh 1.500/=', undefined],
  ['12.50', 12.5],
  ['17,5000', undefined],
  ['1.23E+06', undefined],
  ['12500.0000', 12_500],
  ['12,500', 12_500],
  [12.5, 12.5],
])('the price %s is %s', (cell, value) => {
  expect(toMoney(cell)).toBe(value);
});

test.each([
  ['1-Jul', undefined],
  ['1/7', undefined],
  ['1/7 10:15', undefined],
  ['1 Jul 10:01', undefined],
  ['1-Jul-26', '2026-07-01'],
  ['2024/06/01', '2024-06-01'],
  ['03/04/2024', '2024-04-03'],
  ['03/04/2024 10:15', '2024-04-03'],
  ['5.6.61', '1961-06-05'],
  ['5.6.60', '2060-06-05'],
  ['2024-06-01T10:00', '2024-06-01'],
  ['5 Mar 2024', '2024-03-05'],
  ['5 Des 2024', '2024-12-05'],
  ['1 Agosti 2024', '2024-08-01'],
  ['3rd May 2024', '2024-05-03'],
  [1990, undefined],
  [45_292, '2024-01-01'],
  [new Date('2024-05-31T23:59:00Z'), '2024-06-01'],
  ['31/02/2024', undefined],
  ['31 Feb 2024', undefined],
  ['13/13/2024', undefined],
  ['Item 5', undefined],
])('the date %s is %s', (cell, day) => {
  expect(toDate(cell)).toBe(day);
});

test.each([
  ['0754 000 116', '0754 000 116'],
  ['754000116.0', '754000116'],
  ['754000116,0', '754000116'],
  ['7.54000116E+08', '754000116'],
  ['٠٧٥٤٠٠٠١١٦', '0754000116'],
  ['7.54E+08', undefined],
  ['0754000116 0713000222', undefined],
  ['hana', ''],
])('the phone number %s is %s', (cell, phone) => {
  expect(toPhone(cell)).toBe(phone);
});

describe('guessMapping', () => {
  const columns = [
    { key: 'address', label: 'Address' },
    { key: 'email', label: 'Email', aliases: ['emailaddress'] },
    { key: 'tin', label: 'TIN' },
  ];

  test.each([
    [['Email Address', 'Destination'], { address: null, email: 'Email Address', tin: null }],
    [
      ['', 'Mail', 'Postal address (2024)', 'T.I.N.'],
      { address: 'Postal address (2024)', email: 'Mail', tin: 'T.I.N.' },
    ],
  ])('for the headers %j', (headers, mapping) => {
    expect(guessMapping(columns, headers)).toEqual(mapping);
  });
});

test('rows that share a number become one document, which a refused row refuses as a whole', () => {
  const shape: ImportShape = {
    groupBy: 'number',
    lineColumns: ['amount'],
    columns: [
      { key: 'number', label: 'Number' },
      { key: 'customer', label: 'Customer', required: true },
      { key: 'amount', label: 'Amount', type: 'number' },
      { key: 'day', label: 'Date', type: 'date' },
      { key: 'quantity', label: 'Qty', type: 'number', hasDefault: true },
      { key: 'currency', label: 'Currency', refusal: (currency) => (currency === 'TZS' ? undefined : 'No TZS') },
    ],
  };
  const headers = ['Number', 'Customer', 'Amount', 'Date', 'Currency', 'Qty'];
  const rows = [
    '4,Asha,10',
    '4,Ignored,0',
    ',Juma,5,n/a',
    ',Juma,6',
    '5,Asha,7',
    '5,Asha,2 x 50kg',
    '6,Asha,8,31/02/2026',
    '7,Neema,ten',
    '8,Neema,9,,USD',
    '9,Neema,9,,,-',
    'INV-2,Neema',
  ].map((row, index) => ({ row: index + 2, cells: row.split(',') }));

  expect(buildRecords(shape, { headers, rows }, guessMapping(shape.columns, headers))).toMatchObject({
    records: [
      { number: '4', customer: 'Asha', lines: [{ amount: 10 }, { amount: 0 }] },
      { customer: 'Juma', lines: [{ amount: 5 }] },
      { customer: 'Juma', lines: [{ amount: 6 }] },
    ],
    issues: [
      { row: 6, message: 'is of the same document as row 7, which is refused' },
      { row: 7, message: 'Amount (2 x 50kg) holds two numbers' },
      { row: 8, message: 'Date (31/02/2026) cannot be read' },
      { row: 9, message: 'Amount (ten) cannot be read' },
      { row: 10, message: 'No TZS' },
      { row: 11, message: 'Qty (-) cannot be read' },
      { row: 'INV-2', message: 'no usable line (needs a description and an amount)' },
    ],
  });
});

test('two suppliers may both have a bill 1001, and a line without a supplier belongs to the last of them', () => {
  const shape: ImportShape = {
    groupBy: 'number',
    issuer: 'supplier',
    lineColumns: ['amount'],
    columns: [
      { key: 'number', label: 'Number' },
      { key: 'supplier', label: 'Supplier' },
      { key: 'amount', label: 'Amount', type: 'number' },
    ],
  };
  const headers = ['Number', 'Supplier', 'Amount'];
  const rows = [
    '1001,Tanga Cement,10',
    '1001,Azania Steel,20',
    '1001,,5',
    '1001,TANGA CEMENT,7',
    '1002,,1',
    '1002,Tanga Cement,2',
    '1002,Azania Steel,3',
  ].map((row, index) => ({ row: index + 2, cells: row.split(',') }));
  expect(buildRecords(shape, { headers, rows }, guessMapping(shape.columns, headers)).records).toEqual([
    { number: '1001', supplier: 'Tanga Cement', lines: [{ amount: 10 }, { amount: 7 }] },
    { number: '1001', supplier: 'Azania Steel', lines: [{ amount: 20 }, { amount: 5 }] },
    { number: '1002', lines: [{ amount: 1 }, { amount: 2 }] },
    { number: '1002', supplier: 'Azania Steel', lines: [{ amount: 3 }] },
  ]);
});
