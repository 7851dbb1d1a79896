import { expect, test } from 'vitest';
import { mappedContacts, mapTable, pastedContacts } from './column-mapping.ts';

test('columns are known by their headers, or by the first row where there are none', () => {
  const titled = mapTable([
    ['Full Name', 'Jina', 'Mobile No.', 'Phone Label', 'Kundi'],
    ['Asha Juma', 'Mama Asha', '0754000001 / 0754000002', 'home', 'Wateja; Jirani'],
  ]);
  expect(titled.map).toEqual(['name', 'field', 'phone', 'field', 'groups']);
  expect(mappedContacts(titled)).toMatchObject([
    {
      name: 'Asha Juma',
      phones: ['0754000001', '0754000002'],
      groups: ['Wateja', 'Jirani'],
      fields: { Jina: 'Mama Asha', 'Phone Label': 'home' },
    },
  ]);
  expect(mapTable([['Asha', '0754 000 001']]).map).toEqual(['name', 'phone']);
});

test('a pasted line gives a name and each of its numbers', () => {
  expect(pastedContacts('Asha Juma, 0754000001 0754 000 002\n\n255754000003\nJohn +44 7700 900123')).toEqual([
    { name: 'Asha Juma', phones: ['255754000001', '255754000002'] },
    { name: '', phones: ['255754000003'] },
    { name: 'John', phones: ['44 7700 900123'] },
  ]);
});
