import { expect, test } from 'vitest';
import { searchRows } from '#ui/table/list-rules.ts';
import { clientSearchText } from './roster.ts';

test('a client on the list is found by name, so the billing system is not asked', () => {
  const client = { whmcsClientId: 7, name: 'Asha Mrisho', unpaidCount: 0, outstanding: 0, bucket: 'current' };
  expect(searchRows([client], 'mrisho', clientSearchText)).toEqual([client]);
});
