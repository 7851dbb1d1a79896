import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from '../documents/document-store.ts';

it('issues and sends each due invoice once, keeping to the end of the month', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { customerId } = await api.post('/api/accounting/customers', {
    displayName: 'Juma',
    email: 'juma.tenant@example.test',
  });
  const lines = [{ description: 'Rent', unitPrice: 500_000 }];
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', { customerId, lines });
  const path = `/api/accounting/invoices/${invoiceId}/recurring`;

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
