/*
 * Tests the message log through its routes: that it joins the channels without listing a templated
 * SMS twice, and that private messages stay hidden from members without the right module while
 * still being counted. The first test inserts records directly to control their fields; the second
 * sends through the real functions, so the message groups arrive as they do in use.
 */
import { expect, test } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { deliveries } from './deliveries.ts';
import { sendSms, sendWhatsApp, smsMessages } from './text-messages.ts';

test('the log pages, searches and counts the messages of every channel', async () => {
  const { api, context } = await testCompany();
  deliveries.insert(context, { channel: 'email', recipientEmail: 'asha@duka.test', status: 'sent' });
  const text = { status: 'sent', body: 'Karibu', segmentCount: 2 };
  for (const recipientPhoneNumber of ['255754000111', '255754000222'])
    smsMessages.insert(context, { ...text, recipientPhoneNumber });
  // Its delivery stands for it.
  smsMessages.insert(context, { ...text, recipientPhoneNumber: '255754000333', templateKey: 'receipt' });

  const page = (query: string) => api.get(`/api/notifications?withSms=1&limit=1&${query}`);
  // One email and two SMS without a template make 3; the templated SMS is left out. The single
  // empty object also checks that limit=1 returns exactly one row.
  expect(await page('offset=2')).toMatchObject({ total: 3, offset: 2, deliveries: [{}] });
  // The stored number has 255 where the search has a leading 0, so this passes only if that 0 is
  // dropped before matching.
  expect(await page('search=0754 000 111')).toMatchObject({
    total: 1,
    deliveries: [{ recipientPhone: '255754000111' }],
  });
  expect(await page('channel=email')).toMatchObject({ total: 1, deliveries: [{ recipientEmail: 'asha@duka.test' }] });
  // An email counts as one segment, and two SMS of 2 segments each make 4. The templated SMS would
  // have raised both SMS figures.
  expect(await api.get('/api/notifications?summed=day')).toMatchObject({
    sums: [
      { channel: 'email', count: 1, segmentCount: 1 },
      { channel: 'sms', count: 2, segmentCount: 4 },
    ],
  });
});

test('what HR, lending and the mailboxes write is read by their own members alone, and counted for all', async () => {
  const owner = await testCompany();
  // Holds the modules that open the message routes, but neither hr_payroll nor microfinance, which
  // the groups used below call for.
  const salesman = owner.addMember({ moduleAccess: ['messaging', 'crm'] });
  const { context } = owner;
  smsAccount.merge(context, { balance: 10 });
  const to = '255754000111';
  sendSms(context, { to, body: 'Net pay TSh 900,000', messageGroup: 'hr-notification' });
  sendWhatsApp(context, { to, body: 'Your loan is late', messageGroup: 'microfinance' });
  await owner.api.post('/api/email/send-message', {
    toEmails: ['asha@duka.test'],
    subject: 'Warning letter',
    bodyHtml: 'Late again',
    messageGroup: 'hr-employee-message',
  });

  const reads = [
    '/notifications',
    '/notifications?withSms=1',
    `/notifications?withSms=1&search=${to}`,
    '/notifications?withSms=1&search=asha',
    '/bulk-sms/messages',
    '/bulk-sms/recipients?q=&limit=9',
    `/bulk-sms/recipients/${to}/history?limit=9`,
    `/bulk-sms/reports/recipients/${to}?format=json`,
  ];
  // Joins all the answers into one text, so a leak in any field of any route is caught by a single
  // pattern.
  const told = async (api: typeof owner.api) =>
    JSON.stringify(await Promise.all(reads.map((at) => api.get(`/api${at}`))));
  const secrets = /900,000|Warning|asha|"recipientPhone(Number)?":"255/;
  // The owner's answers must match first; otherwise the check on the salesman could pass merely
  // because the pattern finds nothing.
  expect(await told(owner.api)).toMatch(secrets);
  expect(await told(salesman.api)).not.toMatch(secrets);
  // Without a search the three messages stay in the total, with their details blanked. With one
  // they vanish, because a hit would itself tell whom they went to.
  expect(await salesman.api.get('/api/notifications?withSms=1')).toMatchObject({ total: 3 });
  expect(await salesman.api.get('/api/notifications?withSms=1&search=0754')).toMatchObject({ total: 0 });
});
