/*
 * Checks how sheet rows and pasted text become contacts. The sheet cases run two steps in order:
 * mapTable picks a target per column, then mappedContacts reads the rows by that choice. The paste
 * case needs no mapping.
 */
import { expect, test } from 'vitest';
import type { SheetCell } from '#core/files/workbook.ts';
import { mappedContacts, mapTable, pastedContacts } from './column-mapping.ts';

/**
 * Rows count from 1, as issues and notes report them.
 */
const sheet = (rows: SheetCell[][]) => rows.map((cells, index) => ({ row: index + 1, cells }));

test('columns are known by their headers, or by the first row where there are none', () => {
  const titled = mapTable(
    sheet([
      ['Full Name', 'Jina', 'Mobile No.', 'Phone Label', 'Kundi', 'Namba'],
      ['Asha Juma', 'Mama Asha', '0754000001 / 0754000002', 'home', 'Wateja; Jirani', '15'],
    ]),
  );
  // "Jina" is a second name column, so it falls back to a field. "Namba" sounds like a phone
  // column, but its value 15 has too few digits.
  expect(titled.map).toEqual(['name', 'field', 'phone', 'field', 'groups', 'field']);
  expect(mappedContacts(titled).contacts).toMatchObject([
    {
      name: 'Asha Juma',
      phones: ['0754000001', '0754000002'],
      groups: ['Wateja', 'Jirani'],
      fields: { Jina: 'Mama Asha', 'Phone Label': 'home', Namba: '15' },
    },
  ]);
  // No known header word here, so the first row is data and its ten digits mark the phone column.
  expect(mapTable(sheet([['Asha', '0754 000 001']])).map).toEqual(['name', 'phone']);
  expect(
    mapTable(
      sheet([
        ['Jina', 'Mawasiliano'],
        ['Asha', '0754 000 001'],
      ]),
    ).map,
  ).toEqual(['name', 'phone']);
});

test('dates stay days, and what cannot be read is reported with its row', () => {
  const born = (birthday: SheetCell, phone = '0754000001') => ['Asha', phone, birthday, new Date('2027-01-15')];
  const table = sheet([
    ['Wateja wa 2026', '', '', ''],
    ['Jina', 'Simu', 'Birthday', 'Mwisho'],
    born(new Date('1990-06-30')),
    born('30 Jun 1990'),
    born('30/06/58'),
    born('06-30'),
    born('June'),
    born('', '7.54E+08'),
  ]);
  // The title in row 1 is passed over. Row 8 is left out for its phone number, so five contacts
  // remain, the last of them without a birthday.
  const { contacts, issues, notes } = mappedContacts(mapTable(table));
  expect(contacts.map(({ birthday }) => birthday)).toEqual([
    '1990-06-30',
    '1990-06-30',
    '1958-06-30',
    '06-30',
    undefined,
  ]);
  expect(contacts[0]?.fields).toEqual({ Mwisho: '15/01/2027' });
  expect([notes, issues]).toMatchObject([[{ row: 7, message: 'June' }], [{ row: 8 }]]);
});

test('a pasted line gives a name and each of its numbers', () => {
  expect(pastedContacts('Asha Juma, 0754000001 0754 000 002\n\n255754000003\nJohn +44 7700 900123')).toEqual([
    { name: 'Asha Juma', phones: ['255754000001', '255754000002'] },
    { name: '', phones: ['255754000003'] },
    { name: 'John', phones: ['44 7700 900123'] },
  ]);
});
