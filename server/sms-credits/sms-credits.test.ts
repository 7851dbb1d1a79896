import { expect, test } from 'vitest';
import { quoteSms } from '#contract/sms-credits/sms-pricing.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { rateCard } from './sms-account.ts';

test.each([
  [999, 29_970],
  [1000, 25_000],
  [1200, 30_000],
  [200_000, undefined],
])('%i messages cost %s', (quantity, total) => {
  expect(quoteSms(rateCard.tiers, quantity)?.total).toBe(total);
});

test('a checkout credits its company once, only when paid, and returns to our own host', async () => {
  const { api } = await testCompany();
  const balance = async () => (await api.get('/api/sms-credits/balance')).balance;
  const order = { quantity: 1200, redirectUrl: 'https://elsewhere.test//evil.test/crm/?tab=a#credits' };
  const { checkoutUrl } = await api.post<{ checkoutUrl: string }>('/api/sms-credits/checkout', order);

  expect(await decideInSandbox(checkoutUrl, 'cancel')).toBe('/evil.test/crm/?tab=a#credits');
  expect(await balance()).toBe(100);
  await decideInSandbox(checkoutUrl, 'pay');
  await decideInSandbox(checkoutUrl, 'pay');
  expect(await balance()).toBe(1300);
});

test('a quantity without a price, and a member without messaging, are refused', async () => {
  const owner = await testCompany();
  const tooMany = owner.api.post('/api/sms-credits/checkout', { quantity: 200_000, redirectUrl: '/' });
  await expect(tooMany).rejects.toMatchObject({ error: 'quantity_out_of_range' });
  await expect(owner.addMember({}).api.get('/api/sms-credits/balance')).rejects.toMatchObject({ status: 403 });
});
