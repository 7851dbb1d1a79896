import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Hearing, MatterPack } from '#contract/attorneys/case-records.ts';
import type { PaymentLinkReply } from '#contract/attorneys/case-requests.ts';
import type { EngagementReport } from '#contract/attorneys/client-reports/engagement-report.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const AT = '/api/attorneys';
const inDays = (days: number) => instantOf(`${addDays(today(), days)}T09:00`);

async function firmWithCase(phone = '0754000111') {
  const firm = await testCompany();
  const { api } = firm;
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
    phone,
  });
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  const file = `${AT}/matters/${matterId}`;
  return { ...firm, clientId, matterId, file, pack: () => api.get<MatterPack>(`${file}/pack`) };
}

async function firmWithWork() {
  const firm = await firmWithCase();
  const { api, matterId, file, member } = firm;
  const time = { matterId, userId: member.userId, narrative: 'Drafting', rateSnapshot: 150_000, startedAt: inDays(0) };
  await api.post(`${AT}/time-entries`, { ...time, minutes: 90, billable: true });
  await api.post(`${AT}/time-entries`, { ...time, minutes: 30, billable: false });
  await api.post(`${AT}/expenses`, {
    matterId,
    description: 'Court fee',
    amountTzs: 40_000,
    billable: true,
    incurredAt: inDays(0),
  });
  const draft = async () => (await api.post<{ invoice: AccountingDocument }>(`${file}/invoices/draft`, {})).invoice;
  return { ...firm, draft };
}

test('work is billed once, and trust money pays part of the invoice', async () => {
  const { api, context, file, draft } = await firmWithWork();
  const { invoiceId, totalAmount, taxAmount } = await draft();
  expect([totalAmount, taxAmount]).toEqual([305_500, 40_500]);
  await expect(draft()).rejects.toMatchObject({ status: 409 });

  const invoice = `/api/accounting/invoices/${invoiceId}`;
  const trust = (kind: string, amountTzs: number) =>
    api.post(`${file}/trust-intents`, { kind, amountTzs, accountingInvoiceId: invoiceId });
  await api.put(invoice, { status: 'sent' });
  await trust('deposit', 500_000);
  await trust('apply_to_invoice', 100_000);
  const intoTrust = { paidAmount: 1, paymentMethod: 'account:1460' };
  await expect(api.post(`${invoice}/pay`, intoTrust)).rejects.toMatchObject({ error: 'account_reserved' });
  await api.post(`${invoice}/pay`, { paidAmount: 194_250, withholdingTaxAmount: 11_250, paymentMethod: 'cash' });
  expect(await api.get(invoice)).toMatchObject({ status: 'paid', outstandingAmount: 0 });

  await expect(trust('refund', 400_001)).rejects.toMatchObject({ status: 409 });
  await expect(api.delete(invoice)).rejects.toMatchObject({ status: 409 });
  const held = () => ['1460', '2360'].map((code) => Math.abs(accountBalance(context, code)));
  expect(held()).toEqual([400_000, 400_000]);
  await expect(api.patch(file, { clientId: '' })).rejects.toMatchObject({ error: 'trust_held' });
  await trust('refund', 400_000);
  expect(held()).toEqual([0, 0]);
});

test('two clients of one name are two customers', async () => {
  const { api, draft } = await firmWithWork();
  const namesake = { displayName: 'Asha Mrisho', clientKind: 'person', phone: '0765000222' };
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, namesake);
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Another Asha', clientId });
  const retainer = { amountTzs: 1000, cycle: 'monthly', description: 'Retainer', currency: 'TZS' };
  const { accountingInvoice } = await api.post<{ accountingInvoice: AccountingDocument }>(
    `${AT}/matters/${matterId}/recurring-invoices`,
    retainer,
  );
  const first = await draft();
  expect(accountingInvoice.customerName).toBe(first.customerName);
  expect(accountingInvoice.customerId).not.toBe(first.customerId);
});

test('a trashed or voided invoice frees its work, and cannot come back once that is billed again', async () => {
  const { api, draft } = await firmWithWork();
  const first = `/api/accounting/invoices/${(await draft()).invoiceId}`;
  await api.delete(first);
  await api.put(`/api/accounting/invoices/${(await draft()).invoiceId}`, { status: 'voided' });
  expect((await draft()).totalAmount).toBe(305_500);
  await expect(api.post(`${first}/restore`)).rejects.toMatchObject({ status: 409 });
});

test('a payment link settles the case’s invoice through the gateway', async () => {
  const { api, context, file, draft } = await firmWithWork();
  const { invoiceId, totalAmount } = await draft();
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'sent' });
  const createLink = () =>
    api.post<PaymentLinkReply>(`${file}/payment-links`, { amountTzs: totalAmount, accountingInvoiceId: invoiceId });
  await expect(createLink()).rejects.toMatchObject({ status: 409 });

  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  const { checkoutUrl = '', notified } = await createLink();
  await api.send('POST', new URL(checkoutUrl).pathname, { decision: 'pay' });
  expect([notified, documents.get(context, invoiceId).status]).toEqual([true, 'paid']);
});

test('a retainer bills its case today and again next month', async () => {
  const { api, context, file, pack, runDueWork } = await firmWithCase();
  await api.post(`${file}/recurring-invoices`, {
    amountTzs: 100_000,
    cycle: 'monthly',
    description: 'Retainer',
    currency: 'TZS',
  });
  runDueWork(inDays(32));
  expect(documents.list(context).map((invoice) => invoice.totalAmount)).toEqual([118_000, 118_000]);
  expect((await pack()).financeLinks).toHaveLength(2);
  expect(await api.get(`${AT}/today`)).toMatchObject({ unpaidInvoiceOutstandingTzs: 236_000 });
});

test('a case’s former client is billed no more, and their invoice is not collected from the new one', async () => {
  const { api, context, file, runDueWork } = await firmWithCase();
  const retainer = { amountTzs: 100_000, cycle: 'monthly', description: 'Retainer', currency: 'TZS' };
  const startRetainer = () => api.post(`${file}/recurring-invoices`, retainer);
  await startRetainer();
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, { displayName: 'Bahari Ltd', clientKind: 'org' });
  await api.patch(file, { clientId });
  await startRetainer();
  const [former] = documents.list(context);
  await api.post(`${file}/trust-intents`, { kind: 'deposit', amountTzs: 500_000 });
  await expect(
    api.post(`${file}/trust-intents`, {
      kind: 'apply_to_invoice',
      amountTzs: 1000,
      accountingInvoiceId: former?.invoiceId,
    }),
  ).rejects.toMatchObject({ error: 'invoice_of_former_client' });
  runDueWork(inDays(32));
  expect(documents.list(context).map((invoice) => invoice.customerName)).toEqual([
    'Asha Mrisho',
    'Bahari Ltd',
    'Bahari Ltd',
  ]);
});

test('reminders follow a proceeding, and each is sent once', async () => {
  const phone = '0754987654';
  const { api, context, file, pack, runDueWork } = await firmWithCase(phone);
  const { hearingId } = await api.post<Hearing>(`${file}/hearings`, { scheduledAt: inDays(10), kind: 'mention' });
  const adjourn = (days: number) =>
    api.patch(`${AT}/hearings/${hearingId}`, {
      status: 'adjourned',
      venue: '',
      outcome: '',
      nextHearingAt: inDays(days),
    });
  await expect(adjourn(5)).rejects.toMatchObject({ status: 400 });
  for (const days of [20, 20, 30]) await adjourn(days);

  const { hearings = [], reminders = [] } = await pack();
  expect(hearings.map((hearing) => hearing.scheduledAt)).toEqual([inDays(30), inDays(10)]);
  expect(reminders.map(({ status, reason }) => reason ?? status)).toEqual([
    'pending',
    'pending',
    'proceeding_moved',
    'proceeding_moved',
    'status_adjourned',
    'status_adjourned',
  ]);
  for (const days of [24, 25]) runDueWork(inDays(days));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).toHaveLength(1);
});

test('roles and ethical walls hold on the server', async () => {
  const { api, file, draft, addMember } = await firmWithWork();
  const advocate = addMember({ roles: ['attorneys_advocate'] });
  const reception = addMember({ roles: ['attorneys_reception'] });
  const invoice = `/api/accounting/invoices/${(await draft()).invoiceId}`;

  await expect(reception.api.post(`${file}/trust-intents`, { kind: 'deposit', amountTzs: 1 })).rejects.toMatchObject({
    status: 403,
  });
  await expect(reception.api.get(invoice)).rejects.toMatchObject({ status: 403 });
  expect(await reception.api.get(`${file}/pack`)).not.toHaveProperty('financeLinks');
  await advocate.api.put(invoice, { status: 'sent' });
  await expect(advocate.api.put(invoice, { status: 'voided' })).rejects.toMatchObject({ status: 403 });

  await api.post(`${file}/activities`, { purpose: 'Met the client', billable: false });
  await api.post(`${file}/parties`, { partyName: 'Bahari Ltd', role: 'defendant' });
  await api.post(`${file}/ethical-walls`, { userId: advocate.member.userId, reason: '' });
  expect(await advocate.api.get(`${AT}/matters?q=Mrisho`)).toEqual({ matters: [] });
  expect(await advocate.api.get(`${AT}/activities`)).toMatchObject({ activities: [] });
  expect(await advocate.api.get(`${AT}/matter-parties`)).toEqual({ links: [] });
  await expect(advocate.api.get(`${file}/pack`)).rejects.toMatchObject({ status: 404 });
  await expect(advocate.api.get(invoice)).rejects.toMatchObject({ status: 403 });
});

test('Accounting keeps a walled case’s amounts, and nothing that tells whose they are', async () => {
  const { api, context, clientId, matterId, file, draft, addMember } = await firmWithWork();
  const { invoiceId, referenceNumber, customerId } = await draft();
  const invoice = `/api/accounting/invoices/${invoiceId}`;
  await api.put(invoice, { status: 'sent' });
  await api.post(`${invoice}/pay`, { paidAmount: 100_000, paymentMethod: 'cash', paymentReference: 'Asha paid' });
  await api.post(`${file}/trust-intents`, { kind: 'deposit', amountTzs: 500_000 });
  await api.post(`${invoice}/recurring`, { billingCycle: 'monthly', ccEmails: ['asha@example.test'] });
  await api.post('/api/accounting/invoices', {
    documentType: 'credit_note',
    status: 'sent',
    linkedDocumentId: invoiceId,
    customerName: 'Asha Mrisho',
    lines: [{ description: 'Mrisho v Bahari, one hour less', unitPrice: 5_500 }],
  });

  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  const link = await api.post<PaymentLinkReply>(`${file}/payment-links`, { amountTzs: 7000 });
  await api.send('POST', new URL(link.checkoutUrl ?? '').pathname, { decision: 'pay' });
  await api.post('/api/email/send-document', { documentType: 'invoice', documentId: invoiceId, recipientName: 'Asha' });

  const { partnerId } = await api.post<ReferralPartner>(`${AT}/referral-partners`, { firmName: 'Mushi & Co' });
  const referral = { partnerId, matterId, direction: 'out', subject: 'Mrisho appeal', status: 'sent' };
  const { referralId } = await api.post<Referral>(`${AT}/referrals`, referral);
  const fee = { referralId, kind: 'payable', amountTzs: 9000 };
  const { feeId } = await api.post<ReferralFee>(`${AT}/referral-fees`, fee);
  await api.post(`${AT}/referral-fees/${feeId}/accounting`, {});
  const period = { preset: 'monthly' };
  const reports = `${AT}/clients/${clientId}/engagement-reports`;
  const { reportId } = await api.post<EngagementReport>(reports, { period, language: 'en' });
  const letter = { channels: ['email'], toEmails: ['a@b.test'], subject: 'Mrisho v Bahari', recipientPhone: '' };
  await api.post(`${AT}/engagement-reports/${reportId}/send`, letter);

  const { api: walled, member } = addMember({ roles: ['attorneys_partner', 'accountant'] });
  const lists = ['invoices', 'payments', 'journal-entries', 'recurring-invoices'].map(
    (list) => `/api/accounting/${list}`,
  );
  const others = [
    '/api/payments/transactions',
    '/api/payments/gateways/checkout-sessions',
    '/api/reporting/executive-dashboard',
    '/api/notifications',
    '/api/bulk-sms/recipients/255754000111/history',
    '/api/bulk-sms/recipients',
    '/api/bulk-sms/messages',
  ];
  const readAll = async () =>
    JSON.stringify(await Promise.all([...lists, ...others].map((address) => walled.get(address))));
  expect(await readAll()).toMatch(/Asha/);
  await api.post(`${file}/ethical-walls`, { userId: member.userId, reason: '' });
  expect(await readAll()).not.toMatch(/Asha|Mrisho|Drafting|Court fee|MAT-|754000111/i);
  expect(await walled.get('/api/bulk-sms/reports/recipients/255754000111')).toMatchObject({ report: { rows: [] } });

  const { invoices } = await walled.get<{ invoices: AccountingDocument[] }>('/api/accounting/invoices');
  const owed = invoices
    .filter(({ documentType }) => !['customer_advance', 'bill'].includes(documentType))
    .reduce((sum, { outstandingAmount }) => sum + outstandingAmount, 0);
  expect([owed, accountBalance(context, '1200')]).toEqual([200_000, 200_000]);
  expect(invoices.find((listed) => listed.invoiceId === invoiceId)).toMatchObject({
    referenceNumber,
    customerName: 'Confidential case',
    totalAmount: 305_500,
  });
  expect(await walled.get(`/api/accounting/invoices?customerId=${customerId}`)).toMatchObject({ invoices: [] });
  const portalLink = `/api/accounting/customers/${customerId}/portal-link`;
  for (const signIn of [portalLink, `${AT}/clients/${clientId}/portal-session`])
    await expect(walled.post(signIn)).rejects.toMatchObject({ status: 403 });
  await expect(walled.get(invoice)).rejects.toMatchObject({ status: 404 });
  await expect(walled.post(`${invoice}/pay`, { paidAmount: 1 })).rejects.toMatchObject({ status: 404 });
});
