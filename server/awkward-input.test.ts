/*
 * Sends hostile or absurd values through the API and checks that each is refused with a clear
 * answer or cleaned before it is stored. The name checks run against five routes, so that no
 * module treats names by rules of its own. The company is shared, and the tests do not build on
 * each other.
 */
import { describe, expect, it } from 'vitest';
import { testCompany } from './platform/testing/test-company.ts';

const { api } = await testCompany();

describe.each([
  ['/api/accounting/customers', 'displayName'],
  ['/api/accounting/vendors', 'displayName'],
  ['/api/inventory/items', 'name'],
  ['/api/hr-payroll/employees', 'fullName'],
  ['/api/hr-payroll/requisitions', 'title'],
])('a name sent to %s', (path, field) => {
  it('is refused when it is endless', async () => {
    await expect(api.post(path, { [field]: 'a'.repeat(5000) })).rejects.toThrow('at most 254 characters');
  });

  it('is refused when nothing of it can be seen', async () => {
    // A zero-width space, a word joiner and a plain space: not empty as a string, yet blank on the
    // screen.
    await expect(api.post(path, { [field]: '\u200B\u2060 ' })).rejects.toMatchObject({ status: 400 });
  });

  it('keeps its right-to-left letters, but cannot reverse the text after it', async () => {
    // U+202E turns round the text that follows it. The quotes in the expected text show that the
    // name ends up without it and otherwise unchanged.
    expect(JSON.stringify(await api.post(path, { [field]: 'النور\u202E Ltd' }))).toContain('"النور Ltd"');
  });
});

it('says that a number is too large', async () => {
  await expect(api.post('/api/inventory/items', { name: 'Gold', sellingPrice: 1e30 })).rejects.toThrow('is too large');
});

it('refuses a value that is nested without end', async () => {
  const layout: unknown = JSON.parse('['.repeat(1500) + ']'.repeat(1500));
  await expect(api.patch('/api/tenants/settings', { layout })).rejects.toMatchObject({ status: 400 });
});

// Each plain object inherits these two names, so looking one up in an object of known methods
// would find something.
it.each(['__proto__', 'constructor'])('takes %s for a payment method like any unknown one', async (paymentMethod) => {
  const draft = { customerName: 'Juma', status: 'sent', lines: [{ description: 'Rent', unitPrice: 500 }] };
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', draft);
  const paid = await api.send('POST', `/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 100, paymentMethod });
  expect(paid.ok).toBe(true);
});
