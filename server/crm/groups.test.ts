/*
 * Tests the group rules directly through `rulesMatcher`, and the stored behaviour of groups,
 * trash, WhatsApp leads and Google sync through the API. Each API test sets up a company of its
 * own and builds up its records step by step, so the order of the calls within a test matters.
 * `BOOK` is shared by the rows of the rule table and is only read.
 */
import { expect, test } from 'vitest';
import type { Contact, ContactGroup } from '#contract/crm/contact.ts';
import type { GroupRules } from '#contract/crm/group-rules.ts';
import { connectLine } from '#server/messaging/testing/audience.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { rulesMatcher } from './rule-matching.ts';

/**
 * The rule table refers to these entries by their index, so a new one belongs at the end. The
 * third has a phone number where the name should be and no number of its own.
 */
const BOOK = [
  { fullName: 'Dr Asha Mushi', emailAddress: 'asha@Kilimo.test', source: 'manual', tags: ['VIP'] },
  { fullName: 'JUMA', phoneNumber: '255754000111', companyName: 'Juma Ltd', source: 'csv_import' },
  { fullName: '0712 345 678', source: 'manual' },
];

// All conditions of a row must hold together. 'ash' is part of 'Asha' but not a whole word, so
// `nameContainsAny` finds entry 0 by it and `containsWordAny` does not. With `minWords: 2,
// minWordLength: 3`, 'Dr' is too short and 'JUMA' is a single word, which leaves entry 2. '0754'
// finds the number stored as 255754000111, so the local way of typing it has to work. No entry has
// both a phone and an address, hence the empty last row.
test.each<[GroupRules, number[]]>([
  [{ nameStartsWith: 'dr', nameEndsWith: 'mushi', nameRegex: 'a.ha' }, [0]],
  [{ excludeNameRegex: '^\\d', source: 'manual' }, [0]],
  [{ emailDomain: '@kilimo.test', tagsAny: ['vip'], hasEmail: true }, [0]],
  [{ phoneStartsWith: '0754', allCaps: true, companyContains: 'ltd' }, [1]],
  [{ nameContainsAny: ['ash', 'um'] }, [0, 1]],
  [{ containsWordAny: ['ash', 'juma'] }, [1]],
  [{ containsWordAll: ['asha', 'mushi'], nameContainsAll: ['sh', 'dr'] }, [0]],
  [{ excludeWordsAny: ['juma'], excludeNameContainsAny: ['ush'] }, [2]],
  [{ minWords: 2, minWordLength: 3 }, [2]],
  [{ maxWords: 1, maxWordLength: 4 }, [1]],
  [{ excludeTitles: true, noLastName: true, noEmail: true }, [1, 2]],
  [{ phoneAsName: true, noFirstName: true, noPhone: true, noCompany: true }, [2]],
  [{ hasPhone: true, hasEmail: true }, []],
])('the rules %j match %j', (rules, places) => {
  expect(BOOK.filter(rulesMatcher(rules))).toEqual(places.map((place) => BOOK[place]));
});

test('no pattern hangs the server, and a bad one is refused', () => {
  // The nested repetition can split 200 letters in exponentially many ways, and the closing `!`
  // makes each of them fail. A plain backtracking matcher would not finish here.
  expect(rulesMatcher({ nameRegex: '(a+)+$' })({ fullName: `${'a'.repeat(200)}!`, source: '' })).toBe(false);
  expect(() => rulesMatcher({ nameRegex: '(' })).toThrow('not a valid pattern');
});

test('a removal by hand outlasts a change of the contact and a rebuild', async () => {
  const { api } = await testCompany();
  const filters = { companyContains: 'Ltd' };
  // The group has to exist before the contact, because the test expects the new contact to join it
  // by the rules alone.
  const { groupId } = await api.post<ContactGroup>('/api/crm/contact-groups/from-filter', {
    targetGroupName: 'Firms',
    filters,
  });
  const { contactId, groupIds } = await api.post<Contact>('/api/crm/contacts', { fullName: 'A', companyName: 'A Ltd' });
  expect(groupIds).toEqual([groupId]);

  await api.post(`/api/crm/contact-groups/${groupId}/remove-member`, { contactId });
  // The bulk update and the rebuild are two occasions on which the contact could come back. 'A
  // Ltd' still matches the rules, so only the exclusion keeps it out. `removed` is 0 because the
  // contact had already left before the rebuild.
  await api.post('/api/crm/contacts/bulk-update', { updates: [{ contactId, tags: ['vip'] }] });
  const rebuilt = await api.post(`/api/crm/contact-groups/${groupId}/filter-rules`, { filters, rebuild: true });
  expect(rebuilt).toMatchObject({ memberCount: 0, removed: 0, remainingExclusions: 1 });
});

test('the trash is for administrators, spares live records and empties itself', async () => {
  const company = await testCompany();
  const { api } = company;
  const gone = await api.post<Contact>('/api/crm/contacts', { fullName: 'Gone' });
  const live = await api.post<Contact>('/api/crm/contacts', { fullName: 'Live' });
  await api.delete(`/api/crm/contacts/${gone.contactId}`);
  const member = company.addMember({ roles: ['sales_ops'], moduleAccess: ['crm'] });
  // Access to the CRM module is not enough to see the trash.
  expect((await member.api.send('GET', '/api/crm/trash')).status).toBe(403);
  // The id belongs to a live contact, so the purge passes over it and counts nothing.
  expect(await api.post('/api/crm/trash/purge', { contactIds: [live.contactId] })).toMatchObject({ purgedContacts: 0 });

  company.runDueWork();
  expect(await api.get('/api/crm/trash')).toMatchObject({ entries: [{ fullName: 'Gone' }] });
  // The first run, at the present time, leaves the fresh entry alone. This date lies so far ahead
  // that the test does not depend on how long the trash is kept.
  company.runDueWork('2099-01-01T09:00+03:00');
  expect(await api.get('/api/crm/trash')).toMatchObject({ entries: [] });
});

test('whoever wrote on WhatsApp becomes a lead once', async () => {
  const company = await testCompany();
  await connectLine(company, { '0712000001': 'Bei?', '0712000002': 'Habari' });
  const sync = () => company.api.post('/api/crm/whatsapp-leads/sync', {});
  // `leadsCreated` counts the new leads of one run, `memberCount` everyone who belongs to the
  // number, so the second run gives 0 beside an unchanged 2.
  expect(await sync()).toMatchObject({ leadsCreated: 2, numbers: [{ memberCount: 2 }] });
  expect(await sync()).toMatchObject({ leadsCreated: 0, numbers: [{ memberCount: 2 }] });
});

test('a Google label of the same name only adds to a group that was made by hand', async () => {
  const { api } = await testCompany();
  const fromGoogle = ['people/1', 'people/2'].map((sourceId) => ({ fullName: sourceId, sourceId }));
  await api.post('/api/crm/contacts/sync/google', { contacts: fromGoogle });
  const { contacts } = await api.get<{ contacts: Contact[] }>('/api/crm/contacts');
  const { groupId } = await api.post<ContactGroup>('/api/crm/contact-groups', { groupName: 'VIP' });
  const contactIds = contacts.filter(({ sourceId }) => sourceId === 'people/1').map(({ contactId }) => contactId);
  await api.post('/api/crm/contacts/assign-to-group', { groupId, contactIds });

  // The VIP label names `people/2`, while `people/1` was put into the group by hand. In the first
  // round `people/2` joins VIP and `people/1` joins Other. In the second round the emptied label
  // takes `people/1` out of Other, but VIP keeps both, though its label never named `people/1`.
  const label = { groupName: 'VIP', googleResourceName: 'contactGroups/vip', contactSourceIds: ['people/2'] };
  const own = { groupName: 'Other', googleResourceName: 'contactGroups/other', contactSourceIds: ['people/1'] };
  for (const groups of [
    [label, own],
    [label, { ...own, contactSourceIds: [] }],
  ])
    await api.post('/api/crm/contact-groups/sync', { groups });
  const { groups } = await api.get<{ groups: ContactGroup[] }>('/api/crm/contact-groups');
  expect(groups.map(({ groupName, memberCount }) => [groupName, memberCount])).toEqual([
    ['VIP', 2],
    ['Other', 0],
  ]);
});

test('Google is connected for one member, and its sync finds a contact by the number and keeps its name', async () => {
  const company = await testCompany();
  const { api } = company;
  // The number belongs to one of the sandbox people, so the sync updates this contact and imports
  // the other 1000. The contact keeps its name and source and gains the family name.
  await api.post('/api/crm/contacts', { fullName: 'Amina', phoneNumber: '+255768100000' });
  const { redirectUrl } = await api.post<{ redirectUrl: string }>('/api/auth/google-contacts/start-url', {
    redirect: '/crm/',
  });
  await decideInSandbox(redirectUrl, 'allow');

  expect(await api.post('/api/crm/google/sync', {})).toMatchObject({ imported: 1000, updated: 1 });
  expect((await api.get<{ contacts: Contact[] }>('/api/crm/contacts?q=0768100000')).contacts).toMatchObject([
    { fullName: 'Amina', familyName: 'Mushi', source: 'manual' },
  ]);
  // The same people come again and match what is stored, so nothing is written.
  expect(await api.post('/api/crm/google/sync', {})).toMatchObject({ imported: 0, updated: 0 });
  const colleague = company.addMember({ roles: ['admin'] });
  // A grant belongs to one member, so even an administrator of the same company has no account
  // connected.
  expect(await colleague.api.post('/api/crm/google/sync', {})).toMatchObject({ accounts: 0 });
  expect((await (await testVisitor()).send('GET', '/api/sandbox/google-people/v1/contactGroups')).status).toBe(403);
});
