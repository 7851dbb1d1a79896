/*
 * Tests notification wording and the activity feed through the API of freshly made companies. The
 * wording tests share one notification defined here, while the feed tests create records in
 * several modules and read back the sentences describing them.
 */
import { expect, test } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { defineNotification, notificationText } from './catalog.ts';

/**
 * Defined as the file loads, so the catalogue already holds it when the first request asks for its
 * key.
 */
const greeting = defineNotification({
  module: 'crm',
  key: 'crm.greeting',
  channels: ['sms'],
  defaults: { smsBody: 'Habari {{name}}' },
});
const ADDRESS = '/api/notifications/catalog/crm.greeting';

test("a company's wording is used for it alone, until it restores the default", async () => {
  const [own, other] = [await testCompany(), await testCompany()];
  // A function, so that each call reads the wording afresh after the change before it.
  const texts = () =>
    [own, other].map(({ context }) => notificationText(context, greeting, 'smsBody', { name: 'Asha' }));

  await own.api.put(ADDRESS, { smsBody: 'Karibu {{name}}' });
  expect(texts()).toEqual(['Karibu Asha', 'Habari Asha']);
  await own.api.delete(ADDRESS);
  expect(texts()).toEqual(['Habari Asha', 'Habari Asha']);
});

test('wording is refused with an unknown placeholder, or from outside the module', async () => {
  const owner = await testCompany();
  // The greeting belongs to crm, so access to inventory alone is not enough to reword it.
  const outsider = owner.addMember({ moduleAccess: ['inventory'] });
  // The default text has only {{name}}, so {{pin}} is unknown.
  await expect(owner.api.put(ADDRESS, { smsBody: '{{pin}}' })).rejects.toMatchObject({ error: 'unknown_placeholder' });
  await expect(outsider.api.put(ADDRESS, { smsBody: 'Hi' })).rejects.toMatchObject({ status: 403 });
});

test('the activity feed is newest first, and a member sees only their own part', async () => {
  const owner = await testCompany();
  await owner.api.post('/api/crm/contact-groups', { groupName: 'Fundis' });
  await owner.api.post('/api/crm/contacts', { fullName: 'Asha' });

  // Two records are made but one is asked for, so getting the contact proves that the newest comes
  // first.
  const feed = '/api/audit/records?limit=1&sort=-timestamp';
  expect(await owner.api.get(feed)).toMatchObject({
    records: [{ description: 'Added contact Asha', descriptionSw: 'Ameongeza anwani Asha' }],
  });
  // The new member has done nothing yet, so their feed is empty although the company's is not.
  expect(await owner.addMember({}).api.get(feed)).toEqual({ records: [] });
});

test.each([
  ['/teamwork/tasks', { title: 'Count the stock' }, 'Added task Count the stock', 'Ameongeza kazi Count the stock'],
  [
    '/attorneys/clients',
    { displayName: 'Upendo Ltd', clientKind: 'org' },
    'Added client Upendo Ltd',
    'Ameongeza mteja Upendo Ltd',
  ],
  ['/tarvolt360/vehicles', { plateNumber: 'T 915 DPC' }, 'Added vehicle T 915 DPC', 'Ameongeza gari T 915 DPC'],
  [
    '/filing-pro/filings',
    { filingType: 'VAT Return', period: 'March', dueDate: '2026-04-20' },
    'Added tax filing VAT Return · March',
    'Ameongeza wasilisho la kodi VAT Return · March',
  ],
  [
    '/manufacturing/actions',
    { actionType: 'coffee-farmer', details: { 'Farmer name': 'Halima' } },
    'Added farmer Halima',
    'Ameongeza mkulima Halima',
  ],
])('a record made at %s leaves a line in both languages', async (path, body, description, descriptionSw) => {
  const { api } = await testCompany();
  await api.post(`/api${path}`, body);
  const { records } = await api.get<{ records: object[] }>('/api/audit/records?limit=10');
  // Looks for the line among the latest ten, since making one record may log others too.
  expect(records).toContainEqual(expect.objectContaining({ description, descriptionSw, action: 'created' }));
});
