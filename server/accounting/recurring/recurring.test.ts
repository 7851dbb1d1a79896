import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { documents } from '../documents/document-store.ts';
import { schedules } from './issue-due-documents.ts';

const INVOICES = '/api/accounting/invoices';

it('issues and sends each due invoice once, keeping to the end of the month', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { customerId } = await api.post('/api/accounting/customers', {
    displayName: 'Juma',
    email: 'juma.tenant@example.test',
  });
  const lines = [{ description: 'Rent', unitPrice: 500_000 }];
  const { invoiceId } = await api.post<AccountingDocument>(INVOICES, { customerId, lines });
  const path = `${INVOICES}/${invoiceId}/recurring`;

  await expect(api.post(path, { billingCycle: 'custom' })).rejects.toMatchObject({ status: 400 });
  const settings = { startDate: '2099-01-31', autoSend: true, ccEmails: ['boss@example.test'] };
  expect((await api.send('POST', path, settings)).status).toBe(201);
  expect((await api.send('POST', path, settings)).status).toBe(200);

  company.runDueWork('2099-04-01');
  company.runDueWork('2099-04-01');
  const issued = documents.list(context, { status: { not: 'draft' } });
  expect(issued.map(({ issueDate }) => issueDate)).toEqual(['2099-01-31', '2099-02-28', '2099-03-31']);
  expect(context.outbox.messages().filter(({ to }) => to === 'juma.tenant@example.test')).toHaveLength(3);
});

it('bills each month once, at its own price, whatever becomes of the first invoice', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const rent = (unitPrice: number) => ({ customerName: 'Asha', lines: [{ description: 'Rent', unitPrice }] });
  const pattern = await api.post<AccountingDocument>(INVOICES, { ...rent(500_000), issueDate: '2099-12-01' });
  const recurring = (id: string) => `${INVOICES}/${id}/recurring`;
  const first = await api.post<RecurringSchedule>(recurring(pattern.invoiceId), {});
  expect(first).toMatchObject({ nextBillingAt: '2099-12-01' });
  for (const change of [
    api.put(`${INVOICES}/${pattern.invoiceId}`, { status: 'sent' }),
    api.post(`${INVOICES}/${pattern.invoiceId}/pay`, { paidAmount: 500_000 }),
  ])
    await expect(change).rejects.toMatchObject({ error: 'recurring_pattern' });

  company.runDueWork('2099-12-30');
  const dearer = await api.post<AccountingDocument>(INVOICES, rent(590_000));
  const replacing = { startDate: '2100-01-01', replaces: first.recurringId };
  await expect(api.post(recurring(dearer.invoiceId), { ...replacing, startDate: '2099-12-01' })).rejects.toMatchObject({
    error: 'already_billed',
  });
  await api.post(recurring(dearer.invoiceId), replacing);
  await api.post(recurring(dearer.invoiceId), replacing);
  const issued = () => documents.list(context, { status: { not: 'draft' } });
  await api.put(`${INVOICES}/${issued()[0]?.invoiceId}`, { status: 'voided' });
  company.runDueWork('2100-02-02');
  expect(issued().map(({ issueDate, totalAmount, status }) => [issueDate, totalAmount, status === 'voided'])).toEqual([
    ['2099-12-01', 500_000, true],
    ['2100-01-01', 590_000, false],
    ['2100-02-01', 590_000, false],
  ]);

  await api.delete(`${INVOICES}/${dearer.invoiceId}`);
  const listed = await api.get<{ recurringInvoices: RecurringSchedule[] }>('/api/accounting/recurring-invoices');
  expect(listed.recurringInvoices.map(({ status, lastError }) => [status, lastError])).toEqual([
    ['active', expect.stringContaining('deleted or voided')],
    ['cancelled', undefined],
  ]);
});

it('sells the item that bears the name of one that was deleted since', async () => {
  const company = await testCompany();
  const enter = () =>
    company.api.post<Item>('/api/inventory/items', { name: 'Water', itemType: 'goods', quantity: 50 });
  const { itemId } = await enter();
  const lines = [{ description: 'Water', productId: itemId, quantity: 5, unitPrice: 2000 }];
  const { invoiceId } = await company.api.post<AccountingDocument>(INVOICES, { customerName: 'Juma', lines });
  await company.api.post(`${INVOICES}/${invoiceId}/recurring`, { startDate: '2099-01-31' });
  await company.api.delete(`/api/inventory/items/${itemId}`);
  await enter();
  company.runDueWork('2099-02-01');
  expect(stockBalances(company.context)).toMatchObject([{ quantityOnHand: 45 }]);
});

it.each(['invoice', 'bill'] as const)('repeats an old debt as a new %s, which counts as such', async (documentType) => {
  const company = await testCompany();
  const { api, context } = company;
  const records = [{ partyName: 'Asha', lines: [{ unitPrice: 5000, taxRate: 18 }] }];
  const { created } = await api.post<{ created: string[] }>('/api/accounting/imports/documents', {
    documentType,
    records,
  });
  await api.post(`${INVOICES}/${created[0]}/recurring`, { startDate: '2099-01-31' });
  company.runDueWork('2099-02-01');
  const [, repeated] = documents.list(context, { documentType });
  expect(repeated).toMatchObject({ owedBefore: 0, totalAmount: 5900, taxAmount: 900 });
  expect(accountBalance(context, ACCOUNT.openingBalances)).toBe(documentType === 'invoice' ? -5900 : 5900);
});

it.each(['customer', 'supplier', 'document'] as const)('is paused once its %s is deleted', async (lost) => {
  const company = await testCompany();
  const { api, context } = company;
  const documentType = lost === 'supplier' ? 'bill' : 'invoice';
  const parties = lost === 'supplier' ? 'vendors' : 'customers';
  const party = await api.post<{ vendorId: string; customerId: string }>(`/api/accounting/${parties}`, {
    displayName: 'Juma',
  });
  const customerId = lost === 'supplier' ? party.vendorId : party.customerId;
  const lines = [{ description: 'Rent', unitPrice: 500_000 }];
  const { invoiceId } = await api.post<AccountingDocument>(INVOICES, { documentType, customerId, lines });
  await api.post(`${INVOICES}/${invoiceId}/recurring`, { startDate: '2099-01-31', autoSend: true });
  const listed = async () =>
    (await api.get<{ recurringInvoices: [RecurringSchedule] }>('/api/accounting/recurring-invoices'))
      .recurringInvoices[0];
  const issued = () => documents.count(context, { status: { not: 'draft' } });

  company.runDueWork('2099-01-31');
  expect(issued()).toBe(1);
  if (documentType === 'invoice') expect((await listed()).lastError).toContain('no e-mail address');
  await api.delete(lost === 'document' ? `${INVOICES}/${invoiceId}` : `/api/accounting/${parties}/${customerId}`);
  company.runDueWork('2099-03-01');
  expect(await listed()).toMatchObject({ status: 'paused', lastError: expect.stringContaining(`the ${lost}`) });
  const resuming = api.put(`/api/accounting/recurring-invoices/${(await listed()).recurringId}`, { status: 'active' });
  await expect(resuming).rejects.toMatchObject({ error: 'nothing_to_bill' });
  expect(issued()).toBe(1);
});

it('goes on for a supplier who was only typed, and after a pause without what was missed', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const lines = [{ description: 'Water', unitPrice: 500 }];
  const bill = { documentType: 'bill', vendorId: 'Maji Co', vendorName: 'Maji Co', lines };
  const { invoiceId } = await api.post<AccountingDocument>(INVOICES, bill);
  const { recurringId } = await api.post<RecurringSchedule>(`${INVOICES}/${invoiceId}/recurring`, {});
  schedules.update(context, recurringId, { status: 'paused', lastError: 'Why', nextBillingAt: addDays(today(), -90) });
  const resumed = await api.put(`/api/accounting/recurring-invoices/${recurringId}`, { status: 'active' });
  expect(resumed).not.toHaveProperty('lastError');
  const before = documents.count(context);
  company.runDueWork(addDays(today(), 32));
  expect(documents.count(context) - before).toBe(1);
});
