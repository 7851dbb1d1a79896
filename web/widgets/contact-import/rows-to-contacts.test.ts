import { expect, test } from 'vitest';
import { rowsToContacts } from './rows-to-contacts.ts';

const ADDRESS_BOOK = {
  headers: [
    'First Name',
    'Last Name',
    'Organization Name',
    'Phone 1 - Label',
    'Phone 1 - Value',
    'E-mail 1 - Value',
    'Stage',
  ],
  rows: [
    [
      'Asha',
      'Said',
      '',
      'Line 2',
      '0712 345 678 ::: +255712345678 ::: 0754000111',
      'a@example.test ::: b@example.test',
      'Pendekezo',
    ],
    ['', '', 'Meru Works', '', '', '', 'Unqualified'],
    ['Juma'.repeat(75), '', '', '', '0754000222', '', ''],
    ['Neema', '', '', '', '7.54E+08', '', ''],
  ].map((cells, index) => ({ row: index + 2, cells })),
};

test('a contact row gives one contact for each distinct number, and an unreachable company none', () => {
  const asha = { fullName: 'Asha Said', emailAddress: 'a@example.test' };
  expect(rowsToContacts(ADDRESS_BOOK, 'contact')).toMatchObject({
    people: [
      { person: { ...asha, phoneNumber: '255712345678' } },
      { person: { ...asha, phoneNumber: '255754000111' } },
    ],
    issues: [
      { row: 3, message: 'Name is empty' },
      { row: 4, message: 'A text is too long' },
      { row: 5, message: 'The phone number 7.54E+08 cannot be read' },
    ],
  });
});

test('a lead row gives one lead in its stage, a company too', () => {
  expect(rowsToContacts(ADDRESS_BOOK, 'lead').people).toMatchObject([
    { person: { phoneNumber: '255712345678' }, status: 'proposal' },
    { person: { fullName: 'Meru Works' }, status: 'lead', unknownStage: 'Unqualified' },
  ]);
});
