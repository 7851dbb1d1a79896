/*
 * Checks the contact import, the directory and the group counts through the API. Each test starts
 * with a new company and the same four people, of whom two end up as contacts.
 */
import { expect, test } from 'vitest';
import type { ContactGroup, DirectoryPage } from '#contract/crm/contact.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

/**
 * The first two share a phone number in different spellings, so the second counts as known. The
 * last has no name. That leaves Asha and Juma, whose full name comes from its two parts.
 */
const PEOPLE = [
  { fullName: 'Asha', phoneNumber: '0712 345 678' },
  { fullName: 'Asha again', phoneNumber: '+255712345678' },
  { firstName: 'Juma', lastName: 'Said', emailAddress: 'juma@example.test' },
  { phoneNumber: '0754000111' },
];

async function companyWithContacts() {
  const { api } = await testCompany();
  const counts = await api.post('/api/crm/contacts/import', { contacts: PEOPLE });
  const directory = (query = '') => api.get<DirectoryPage>(`/api/crm/contacts/directory?${query}`);
  // The directory sorts by name, so Asha's id comes first and Juma's second.
  const contactIds = (await directory()).contacts.map((contact) => contact.contactId);
  return { api, counts, directory, contactIds };
}

test('an import skips the nameless and the known, and says so', async () => {
  const { api, counts } = await companyWithContacts();
  expect(counts).toEqual({ imported: 2, skipped: 2 });
  // The second time Asha and Juma are known as well, so all four are skipped.
  expect(await api.post('/api/crm/contacts/import', { contacts: PEOPLE })).toEqual({ imported: 0, skipped: 4 });
});

// The cases cover part of a phone number, a name in other letter case, and the second page when
// each holds one contact.
test.each([
  ['q=0712 34', ['Asha']],
  ['q=SAID', ['Juma Said']],
  ['limit=1&offset=1', ['Juma Said']],
])('the directory answers %s', async (query, names) => {
  const { directory } = await companyWithContacts();
  expect((await directory(query)).contacts.map((contact) => contact.fullName)).toEqual(names);
});

test('counts follow assignments, the trash and a deleted group', async () => {
  const { api, directory, contactIds } = await companyWithContacts();
  const { groupId } = await api.post<ContactGroup>('/api/crm/contact-groups', { groupName: 'Fundis' });
  const assign = () => api.post('/api/crm/contacts/assign-to-group', { groupId, contactIds });
  // The calls run one after the other, so the second finds both contacts in the group and adds
  // none.
  expect([await assign(), await assign()]).toEqual([{ assigned: 2 }, { assigned: 0 }]);

  // No contact has the id `gone`, so only Asha is counted.
  const trashed = await api.post('/api/crm/contacts/bulk-delete', { contactIds: [contactIds[0], 'gone'] });
  expect(trashed).toEqual({ deleted: 1 });
  expect(await api.get('/api/crm/contact-groups')).toMatchObject({ groups: [{ memberCount: 1 }] });
  // Only Juma is left, and he is in the group.
  expect((await directory()).counts).toEqual({ all: 1, ungrouped: 0 });

  await api.delete(`/api/crm/contact-groups/${groupId}`);
  // Deleting the group keeps Juma as a contact but leaves him ungrouped.
  expect((await directory()).counts).toEqual({ all: 1, ungrouped: 1 });
});
