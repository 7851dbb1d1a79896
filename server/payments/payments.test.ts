/*
 * Tests payments through the HTTP routes, from recorded money and payment links to the ledger and
 * the transaction lists. Each test starts with its own company, one verified gateway and a sent
 * invoice of 100,000 from shopWithInvoice. The helpers it returns record money, open links and
 * read the books. Expected balances are net sums by account, where credits are negative.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { CallbackEvent, CheckoutSession, CollectedSum, Transaction } from '#contract/payments/collection.ts';
import { accountTotals } from '#server/ledger/balances.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const GATEWAYS = '/api/payments/gateways';

async function shopWithInvoice() {
  const company = await testCompany();
  const { api, context } = company;
  // The mode is needed only when the credentials are saved. It is also sent along with the later
  // requests, which pick the gateway by provider.
  const gateway = { provider: 'clickpesa', mode: 'sandbox' };
  await api.post(`${GATEWAYS}/credentials`, { ...gateway, credentials: { apiKey: 'key' } });
  await api.post(`${GATEWAYS}/credentials/verify`, gateway);
  const sale = { customerName: 'Juma', status: 'sent', totalAmount: 100_000 };
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', sale);
  return {
    ...company,
    invoiceId,
    record: (payment: object) => api.post('/api/payments/records', { paymentMethod: 'cash', ...payment }),
    link: (link: object = {}) =>
      api.post<Required<CheckoutSession>>(`${GATEWAYS}/checkout-sessions`, {
        ...gateway,
        invoiceId,
        amount: 100_000,
        ...link,
      }),
    transactions: async () =>
      (await api.get<{ transactions: Transaction[] }>('/api/payments/transactions')).transactions,
    // Nets are divided by 100 to give shillings. Accounts that come to zero are left out, so a
    // missing account in an expectation means that it is settled.
    balances: () =>
      Object.fromEntries(
        accountTotals(context).flatMap(({ account, net }) => (net ? [[account.accountCode, net / 100]] : [])),
      ),
  };
}

it('settles an invoice with a recorded payment, and holds one without an invoice as an advance', async () => {
  const shop = await shopWithInvoice();
  await shop.record({ invoiceId: shop.invoiceId, amount: 40_000 });
  await shop.record({ amount: 5000, referenceNumber: 'SLIP-7' });

  // Both sums came in as cash: 40,000 + 5,000 = 45,000. The invoice still has 100,000 - 40,000 =
  // 60,000 open, and the 5,000 without an invoice is owed to its payer.
  expect(shop.balances()).toEqual({ 1000: 45_000, 1200: 60_000, 2300: -5000, 4000: -100_000 });
  expect(await shop.transactions()).toMatchObject([
    { type: 'advance', ref: 'SLIP-7', amount: 5000 },
    { type: 'payment', payer: 'Juma', amount: 40_000 },
  ]);
});

it('refuses what an invoice or a gateway cannot take', async () => {
  const { invoiceId, record, link } = await shopWithInvoice();
  // One shilling over the 100,000 owed is enough to be refused, for recorded money and for a link
  // alike.
  await expect(record({ invoiceId, amount: 100_001 })).rejects.toMatchObject({ error: 'overpayment' });
  await expect(record({ invoiceId, amount: 1, currencyCode: 'USD' })).rejects.toMatchObject({
    error: 'currency_mismatch',
  });
  await expect(link({ amount: 100_001 })).rejects.toMatchObject({ error: 'overpayment' });
  // Only clickpesa was set up, so this fails before the invoice or the amount is looked at.
  await expect(link({ provider: 'selcom' })).rejects.toMatchObject({ error: 'gateway_not_configured' });
});

it('books a repeated callback once, and holds what the invoice no longer needs', async () => {
  const shop = await shopWithInvoice();
  const { redirectUrl } = await shop.link();
  // Paid after the link was opened for the full 100,000, so the invoice needs only 70,000 when the
  // link's money comes.
  await shop.record({ invoiceId: shop.invoiceId, amount: 30_000 });
  // Declined on one phone, and paid on another.
  for (const decision of ['decline', 'pay', 'pay'] as const) await decideInSandbox(redirectUrl, decision);

  // Of the 100,000 from the gateway, 70,000 settles the invoice and 30,000 is held in 2300. The
  // second pay adds nothing, and 1200 is absent because it is back at zero.
  expect(shop.balances()).toEqual({ 1000: 30_000, 1120: 100_000, 2300: -30_000, 4000: -100_000 });
  const { events } = await shop.api.get<{ events: CallbackEvent[] }>(`${GATEWAYS}/callback-events`);
  // Latest first: the repeated pay, the first pay, and the decline. A payment after a decline is
  // still news.
  expect(events.map(({ status }) => status)).toEqual(['duplicate', 'processed', 'processed']);
});

it('takes the whole shillings that a gateway brings for the exact sum that is owed', async () => {
  const shop = await shopWithInvoice();
  await shop.record({ invoiceId: shop.invoiceId, amount: 21_333.33 });
  // 100,000 - 21,333.33 leaves 78,666.67, which a gateway can bring only as 78,667. The books take
  // the exact sum, so neither a rest on the invoice nor an advance of 0.33 remains.
  const { redirectUrl } = await shop.link({ amount: 78_667 });
  await decideInSandbox(redirectUrl, 'pay');
  expect(shop.balances()).toEqual({ 1000: 21_333.33, 1120: 78_666.67, 4000: -100_000 });
});

it('lists a declined link as failed and books nothing', async () => {
  const shop = await shopWithInvoice();
  const { redirectUrl, sessionId } = await shop.link();
  await decideInSandbox(redirectUrl, 'decline');

  expect(await shop.api.post(`${GATEWAYS}/checkout-sessions/${sessionId}/sync-status`)).toEqual({ status: 'failed' });
  // A declined link appears among the transactions although no document or ledger entry stands
  // behind it.
  expect(await shop.transactions()).toMatchObject([{ status: 'failed', gateway: 'clickpesa' }]);
  expect(shop.balances()).toEqual({ 1200: 100_000, 4000: -100_000 });
});

it('pages what came in, finds it by its words and its way, and sums each day', async () => {
  const shop = await shopWithInvoice();
  await shop.record({ invoiceId: shop.invoiceId, amount: 40_000, paymentMethod: 'bank_transfer' });
  await shop.record({ amount: 5000, referenceNumber: 'SLIP-7' });
  const { redirectUrl } = await shop.link({ amount: 60_000 });
  await decideInSandbox(redirectUrl, 'pay');

  const find = async (query: string) => {
    const address = `/api/payments/transactions?limit=2&${query}`;
    const { transactions, total } = await shop.api.get<{ transactions: Transaction[]; total: number }>(address);
    // The total comes first and counts all matches, while the amounts after it are one page of at
    // most two.
    return [total, ...transactions.map(({ amount }) => amount)];
  };
  // The advance is the newer document, so it leads. The two payments lie in one invoice, where the
  // later 60,000 comes before the 40,000.
  expect(await find('')).toEqual([3, 5000, 60_000]);
  expect(await find('offset=2')).toEqual([3, 40_000]);
  expect(await find('source=gateway')).toEqual([1, 60_000]);
  expect(await find('source=manual')).toEqual([2, 5000, 40_000]);
  // Each word has to match the same entry: the amount as it is shown, and the reference in any
  // case.
  expect(await find('search=5,000%20slip')).toEqual([1, 5000]);
  expect(await find('search=40,000%20juma')).toEqual([1, 40_000]);
  expect(await find('search=uhamisho')).toEqual([1, 40_000]);
  // These letters stand in the middle of uhamisho, and a match inside a word must not count.
  expect(await find('search=hamis')).toEqual([0]);
  const { days } = await shop.api.get<{ days: CollectedSum[] }>('/api/payments/collected-days');
  // The three sums of the day make one row: 40,000 + 5,000 + 60,000 = 105,000.
  expect(days).toMatchObject([{ amount: 105_000, currencyCode: 'TZS' }]);
});
