import { expect, test } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { deliveries } from './deliveries.ts';
import { smsMessages } from './text-messages.ts';

test('the log pages, searches and counts the messages of every channel', async () => {
  const { api, context } = await testCompany();
  deliveries.insert(context, { channel: 'email', recipientEmail: 'asha@duka.test', status: 'sent' });
  const text = { status: 'sent', body: 'Karibu', segmentCount: 2 };
  for (const recipientPhoneNumber of ['255754000111', '255754000222'])
    smsMessages.insert(context, { ...text, recipientPhoneNumber });
  // Its delivery stands for it.
  smsMessages.insert(context, { ...text, recipientPhoneNumber: '255754000333', templateKey: 'receipt' });

  const page = (query: string) => api.get(`/api/notifications?withSms=1&limit=1&${query}`);
  expect(await page('offset=2')).toMatchObject({ total: 3, offset: 2, deliveries: [{}] });
  expect(await page('search=0754 000 111')).toMatchObject({
    total: 1,
    deliveries: [{ recipientPhone: '255754000111' }],
  });
  expect(await page('channel=email')).toMatchObject({ total: 1, deliveries: [{ recipientEmail: 'asha@duka.test' }] });
  expect(await api.get('/api/notifications?summed=day')).toMatchObject({
    sums: [
      { channel: 'email', count: 1, segmentCount: 1 },
      { channel: 'sms', count: 2, segmentCount: 4 },
    ],
  });
});
