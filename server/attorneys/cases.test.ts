/*
 * Drives the case module through its API, with a new test company in each test, and checks what
 * reaches invoices, the ledger, trust money, reminders and access rights. The helpers build on
 * each other: firmWithCase makes a client and a case, withDraft adds a way to bill it, and
 * firmWithWork logs time and a cost. A test then makes its calls, moves time on with runDueWork
 * where it matters, and reads back through the case pack, account balances or the outbox. Many
 * expected sums rest on what firmWithWork logs, so a change there reaches far.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type {
  CaseDocument,
  ClientReminder,
  Filing,
  Hearing,
  MatterPack,
  TrustIntent,
} from '#contract/attorneys/case-records.ts';
import type { PaymentLinkReply } from '#contract/attorneys/case-requests.ts';
import type { EngagementReport } from '#contract/attorneys/client-reports/engagement-report.ts';
import type { FirmClient, FirmTerm } from '#contract/attorneys/firm.ts';
import { type Matter, type MatterPartyLink, trustBalance } from '#contract/attorneys/matter.ts';
import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { auditRecords } from '#server/platform/audit.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { clients, matters } from './firm-records.ts';

const AT = '/api/attorneys';
const RENEWAL = { engagementSubtype: 'Licence', institutions: [], renewalFrequency: 'annual' };
/**
 * Nine in the morning, so many days from today. Expected dates are made by the same call as the
 * dates sent in, so the tests hold on whatever day they run.
 */
const inDays = (days: number) => instantOf(`${addDays(today(), days)}T09:00`);

/**
 * The phone is a parameter because some tests search the outbox for messages to one number, and
 * one needs a number that is too short. `pack` fetches the case again at each call, so it can be
 * compared before and after a step.
 */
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

/**
 * `draft` bills whatever is still unbilled on the case at the moment of the call, so calling it
 * twice does not give the same invoice twice.
 */
function withDraft(firm: Awaited<ReturnType<typeof firmWithCase>>) {
  const { api, file } = firm;
  const draft = async () => (await api.post<{ invoice: AccountingDocument }>(`${file}/invoices/draft`, {})).invoice;
  return { ...firm, draft };
}

async function firmWithWork() {
  const firm = withDraft(await firmWithCase());
  const { api, matterId, member } = firm;
  // At 150,000 an hour the 90 billable minutes come to 225,000; the other 30 are there to be left
  // out. VAT of 18% on the time is 40,500 and the court fee of 40,000 is added untaxed, so a draft
  // totals 305,500.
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
  return firm;
}

test('work is billed once, and trust money pays part of the invoice', async () => {
  const { api, context, file, draft } = await firmWithWork();
  const { invoiceId, totalAmount, taxAmount } = await draft();
  expect([totalAmount, taxAmount]).toEqual([305_500, 40_500]);
  // The first draft has taken up the work, so a second one finds nothing to bill.
  await expect(draft()).rejects.toMatchObject({ status: 409 });

  const invoice = `/api/accounting/invoices/${invoiceId}`;
  const trust = (kind: string, amountTzs: number) =>
    api.post(`${file}/trust-intents`, { kind, amountTzs, accountingInvoiceId: invoiceId });
  await api.put(invoice, { status: 'sent' });
  // Once sent, the invoice shows in the books as 225,000 on 4000 and the 40,000 court fee on 1470.
  // Both are credits, hence the minus; the VAT of 40,500 is on neither account.
  const salesAndLaidOut = ['4000', '1470'].map((code) => accountBalance(context, code));
  expect(salesAndLaidOut).toEqual([-225_000, -40_000]);
  await trust('deposit', 500_000);
  await trust('apply_to_invoice', 100_000);
  // An ordinary payment may not name 1460 as the account it goes to. Trust money gets there
  // through trust intents.
  const intoTrust = { paidAmount: 1, paymentMethod: 'account:1460' };
  await expect(api.post(`${invoice}/pay`, intoTrust)).rejects.toMatchObject({ error: 'account_reserved' });
  // After 100,000 from trust, 205,500 of the 305,500 is open. Cash of 194,250 and withholding tax
  // of 11,250, which is 5% of the 225,000 in fees, close it exactly, so tax withheld settles an
  // invoice just as money does.
  await api.post(`${invoice}/pay`, { paidAmount: 194_250, withholdingTaxAmount: 11_250, paymentMethod: 'cash' });
  expect(await api.get(invoice)).toMatchObject({ status: 'paid', outstandingAmount: 0 });

  // Of the 500,000 deposited, 400,000 is left, so a refund of one shilling more is refused.
  await expect(trust('refund', 400_001)).rejects.toMatchObject({ status: 409 });
  await expect(api.delete(invoice)).rejects.toMatchObject({ status: 409 });
  // The sign is dropped so that the two accounts can be compared: both must show the sum still
  // held.
  const held = () => ['1460', '2360'].map((code) => Math.abs(accountBalance(context, code)));
  expect(held()).toEqual([400_000, 400_000]);
  // The client cannot be taken off the case while money is held in trust. The refund that follows
  // brings both accounts to zero.
  await expect(api.patch(file, { clientId: '' })).rejects.toMatchObject({ error: 'trust_held' });
  await trust('refund', 400_000);
  expect(held()).toEqual([0, 0]);
});

test('an invoice belongs to the branch of its case, unless whoever bills it may not use that branch', async () => {
  const { addMember, branchId, context, api, file } = await firmWithWork();
  const mwanza = addBranch(context, { name: 'Mwanza' }).branchId;
  const draft = async (biller: typeof api) =>
    (await biller.post<{ invoice: AccountingDocument }>(`${file}/invoices/draft`, {})).invoice;
  // This biller works in Mwanza at the time, yet the invoice takes the branch of the case.
  const first = await draft(api.inBranch(mwanza));
  expect(first.branchId).toBe(branchId);
  // Deleting the draft frees its work, without which the second biller would have nothing to bill.
  await api.delete(`/api/accounting/invoices/${first.invoiceId}`);
  // This admin may use Mwanza only, so the branch of the case is out of reach and the invoice
  // falls to the branch they work in.
  const ofMwanza = addMember({ roles: ['admin'], accessAllBranches: false, branchIds: [mwanza] });
  expect((await draft(ofMwanza.api.inBranch(mwanza))).branchId).toBe(mwanza);
});

test('trust money that paid too much goes back with its payment, and out again when that is restored', async () => {
  const { api, context, file, draft, pack } = await firmWithWork();
  const { invoiceId } = await draft();
  const invoice = `/api/accounting/invoices/${invoiceId}`;
  await api.put(invoice, { status: 'sent' });
  const trust = (kind: string, amountTzs: number) =>
    api.post(`${file}/trust-intents`, { kind, amountTzs, accountingInvoiceId: invoiceId });
  // Lists, in this order, what the invoice has been paid, the trust balance by the intents, the
  // same balance in two ledger accounts, and then one amount for each trust link still on the
  // case. The length counts too: four entries mean that no such link is left.
  const standing = async () => {
    const { trustIntents = [], financeLinks = [] } = await pack();
    const applied = financeLinks.filter(({ kind }) => kind === 'trust_apply').map(({ amountTzs }) => amountTzs);
    const { paidAmount } = await api.get<AccountingDocument>(invoice);
    const books = ['1460', '2360'].map((code) => Math.abs(accountBalance(context, code)));
    return [paidAmount, trustBalance(trustIntents), ...books, ...applied];
  };
  await trust('deposit', 300_000);
  await trust('apply_to_invoice', 200_000);
  // Taking the payment off the invoice puts its 200,000 back in trust, so the full 300,000 is held
  // again and the link is gone.
  await api.post(`${invoice}/delete-payments`, {});
  expect(await standing()).toEqual([0, 300_000, 300_000, 300_000]);
  // A smaller amount can be applied afterwards: 300,000 - 20,000 leaves 280,000.
  await trust('apply_to_invoice', 20_000);
  expect(await standing()).toEqual([20_000, 280_000, 280_000, 280_000, 20_000]);

  await api.post(`${invoice}/delete-payments`, {});
  // Both payments are in the trash by now. The last one listed is the 200,000 that was deleted
  // first, as the result shows: restoring it pays 200,000 again and leaves 100,000 in trust, while
  // the 20,000 stays deleted.
  const { payments } = await api.get<{ payments: { trashId: string }[] }>('/api/accounting/payment-trash');
  await api.post(`/api/accounting/payment-trash/${payments.at(-1)?.trashId}/restore`, {});
  expect(await standing()).toEqual([200_000, 100_000, 100_000, 100_000, 200_000]);
});

test('trust money that comes late, or in a wrong amount, ends in the books of the day on which it moved', async () => {
  const { api, context, file, draft, pack } = await firmWithWork();
  const { invoiceId } = await draft();
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'sent' });
  const trust = (kind: string, amountTzs: number, date?: string) =>
    api.post<TrustIntent>(`${file}/trust-intents`, { kind, amountTzs, date, accountingInvoiceId: invoiceId });
  const cancel = ({ trustIntentId }: TrustIntent) => api.delete(`${file}/trust-intents/${trustIntentId}`);
  const [monthAgo, weekAgo] = [addDays(today(), -30), addDays(today(), -7)];
  // The balance as it stood at the end of a given day, which shows on what date an entry or its
  // cancelling took effect.
  const heldOn = (day: string) => ['1460', '2360'].map((code) => Math.abs(accountBalance(context, code, { to: day })));

  const slip = await trust('deposit', 5_000_000, monthAgo);
  const refund = await trust('refund', 1_000_000, weekAgo);
  // The refund came out of this deposit, so the deposit cannot be cancelled until the refund is.
  await expect(cancel(slip)).rejects.toMatchObject({ error: 'trust_money_used' });
  await cancel(refund);
  await cancel(slip);
  // Cancelling the same deposit a second time is accepted and must change nothing, which the
  // balances below would show.
  await cancel(slip);
  await trust('deposit', 500_000, monthAgo);
  await cancel(await trust('refund', 500_000, monthAgo));
  const applied = await trust('apply_to_invoice', 200_000, weekAgo);
  // Money that has paid an invoice is not freed by cancelling the intent; the test above goes
  // through the payment instead.
  await expect(cancel(applied)).rejects.toMatchObject({ error: 'paid_from_trust' });
  // Only the deposit of 500,000 and the 200,000 applied to the invoice still count. The books show
  // nothing the day before, 500,000 on the day of the deposit and 300,000 a week ago. The
  // cancelled 5,000,000 appears on none of these days, so its cancelling is dated like the deposit
  // itself.
  expect([heldOn(addDays(monthAgo, -1)), heldOn(monthAgo), heldOn(weekAgo)]).toEqual([
    [0, 0],
    [500_000, 500_000],
    [300_000, 300_000],
  ]);
  const { trustIntents = [], financeLinks = [] } = await pack();
  expect(trustBalance(trustIntents)).toBe(300_000);
  // Links without an amount are passed over. The cancelled deposits and refunds have left no link
  // with one.
  const told = financeLinks.flatMap(({ amountTzs, date }) => (amountTzs ? [[amountTzs, date]] : []));
  expect(told).toEqual([
    [200_000, weekAgo],
    [500_000, monthAgo],
  ]);
});

test('a client’s corrected name, phone and TIN reach the invoice and the customer, whose papers went elsewhere', async () => {
  const { api, clientId, draft } = await firmWithWork();
  const { invoiceId, customerId } = await draft();
  // The first round brings in a TIN, the second corrects phone and TIN, and the third changes the
  // name alone, so a correction has to arrive whichever field it touches.
  for (const [displayName, phone, tin] of [
    ['Asha Mrisho', '0754000111', '100-200-300'],
    ['Asha Mrisho', '0754000112', '100-200-301'],
    ['Asha Mrisho Juma', '0754000112', '100-200-301'],
  ]) {
    // The TIN travels in the notes, on a line of its own. The second line checks that other notes
    // do not end up in it.
    const notes = `TIN: ${tin}\nVIP`;
    await api.post(`${AT}/clients`, { clientId, displayName, phone, notes, clientKind: 'person' });
    const billed = { customerName: displayName, customerPhone: phone, customerTin: tin };
    expect(await api.get(`/api/accounting/invoices/${invoiceId}`)).toMatchObject(billed);
    const { customers } = await api.get<{ customers: Customer[] }>('/api/accounting/customers');
    // The customer is looked up by the id from the draft: the corrections must change that
    // customer and not make a new one.
    expect(customers.find((one) => one.customerId === customerId)).toMatchObject({ displayName, phone, tin });
  }
});

test('an unsent invoice goes to the client whose case it turns out to be, and a namesake keeps out of it', async () => {
  const { api, file, draft, pack } = await firmWithWork();
  const { invoiceId, customerId } = await draft();
  const invoice = `/api/accounting/invoices/${invoiceId}`;
  const namesake = { displayName: 'Asha Mrisho', clientKind: 'person', phone: '0765000222' };
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, namesake);
  // With no client on the case, the unsent invoice loses its customer as well.
  await api.patch(file, { clientId: '' });
  expect(await api.get(invoice)).toMatchObject({ customerId: '', customerPhone: '' });
  await api.patch(file, { clientId, title: 'Mrisho v Bahari Ltd' });
  expect((await pack()).detail.title).toBe('Mrisho v Bahari Ltd');
  const redirected = await api.get<AccountingDocument>(invoice);
  // The lines and the total of 305,500 stay; only the party changes. The namesake has the same
  // name, so the phone and a different customer id show that the invoice really moved.
  expect(redirected).toMatchObject({ customerName: 'Asha Mrisho', customerPhone: '0765000222', totalAmount: 305_500 });
  expect(redirected.customerId).not.toBe(customerId);

  await api.post(`${AT}/clients`, { ...namesake, clientId, phone: '0765000333' });
  const { customers } = await api.get<{ customers: Customer[] }>('/api/accounting/customers');
  const names = customers.map(({ displayName }) => displayName);
  // In the customer list the second of the two carries a phone number to tell them apart, and it
  // follows the correction from 0765000222 to 0765000333. The invoice above shows the bare name.
  expect(names).toEqual(['Asha Mrisho', 'Asha Mrisho (0765000333)']);
});

// No rate is sent with an activity. The one logged before any time entry is priced at 150,000 an
// hour, and the one logged after an entry at 200,000 takes over that rate.
test('the minutes of a billable activity are invoiced at the member’s own rate', async () => {
  const { api, matterId, file, member, draft } = withDraft(await firmWithCase());
  const activity = { matterId, kind: 'court', occurredAt: inDays(-1), publishToClient: false, billable: true };
  await api.post(`${AT}/activities`, { ...activity, purpose: 'Mention', durationMinutes: 60 });
  const time = { matterId, userId: member.userId, narrative: 'Research', minutes: 30, startedAt: inDays(-1) };
  await api.post(`${AT}/time-entries`, { ...time, rateSnapshot: 200_000, billable: true });
  await api.post(`${file}/activities`, { purpose: 'Met the witness', durationMinutes: 90, billable: true });
  await api.post(`${AT}/activities`, { ...activity, purpose: 'Filing', durationMinutes: 15, billable: false });
  const prices = (await draft()).lines.map(({ unitPrice }) => unitPrice);
  // 60 minutes at 150,000 make 150,000, 30 at 200,000 make 100,000 and 90 at 200,000 make 300,000.
  // The 15 minutes of filing are not billable and give no line.
  expect(prices).toEqual([150_000, 100_000, 300_000]);
});

test('what leaves a draft is billed with the next one, and what is written off with none', async () => {
  const { api, file, draft, pack, addMember } = await firmWithWork();
  const { invoiceId, lines } = await draft();
  const invoice = `/api/accounting/invoices/${invoiceId}`;
  const [time, cost] = lines;
  const changed = { ...time, description: 'Research', unitPrice: 100_000 };
  // Only the time line is sent back, so the court fee leaves the draft. The changed wording and
  // price do not cut the line's tie to its time entry.
  await api.put(invoice, { lines: [changed] });
  const statuses = async () => {
    const { timeEntries = [], expenses = [] } = await pack();
    return [...timeEntries, ...expenses].map(({ billingStatus }) => billingStatus);
  };
  // In order: the 30 minutes that are not billable, the 90 that are still on the draft, and the
  // court fee that was let go.
  expect(await statuses()).toEqual(['unbilled', 'on_invoice', 'unbilled']);
  // The next draft holds the court fee alone, 40,000 without VAT. After that the fee cannot be put
  // back on the first invoice.
  expect((await draft()).totalAmount).toBe(40_000);
  await expect(api.put(invoice, { lines: [changed, cost] })).rejects.toMatchObject({ error: 'work_billed_again' });

  const { timeEntries = [] } = await pack();
  // The caller can be swapped, so that the same request is tried with a paralegal's rights.
  const writeOff = (workId: string | undefined, by = api) => by.post(`${file}/write-offs`, { workId });
  const [unbilled, billed] = timeEntries.map(({ timeEntryId }) => timeEntryId);
  await expect(writeOff(billed)).rejects.toMatchObject({ error: 'work_on_invoice' });
  const paralegal = addMember({ roles: ['attorneys_paralegal'] });
  await expect(writeOff(unbilled, paralegal.api)).rejects.toMatchObject({ status: 403 });
  await writeOff(unbilled);
  const { timeEntries: counted } = await api.get<{ timeEntries: object[] }>(`${AT}/time-entries`);
  // What is written off no longer shows in the firm's list of time entries, though the case pack
  // still has it.
  expect(counted).toHaveLength(1);
  await api.delete(invoice);
  await writeOff(billed);
  // Deleting the invoice freed the 90 minutes, which could then be written off. The court fee is
  // still on the second draft. The deleted invoice cannot come back, because its work has been
  // written off.
  expect(await statuses()).toEqual(['written_off', 'written_off', 'on_invoice']);
  await expect(api.post(`${invoice}/restore`)).rejects.toMatchObject({ status: 409 });
});

// The names on the two invoices match, so only the customer ids can tell the clients apart. Going
// by the name would put one client's debt on the other's account.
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

// Tries both ways to free the work: the first invoice goes to the trash, the second is voided, and
// the third again bills the full 305,500. Restoring the first would bill the same work twice.
test('a trashed or voided invoice frees its work, and cannot come back once that is billed again', async () => {
  const { api, draft } = await firmWithWork();
  const first = `/api/accounting/invoices/${(await draft()).invoiceId}`;
  await api.delete(first);
  await api.put(`/api/accounting/invoices/${(await draft()).invoiceId}`, { status: 'voided' });
  expect((await draft()).totalAmount).toBe(305_500);
  await expect(api.post(`${first}/restore`)).rejects.toMatchObject({ status: 409 });
});

/**
 * Payment links need a gateway whose credentials are both stored and verified, so tests that use
 * links call this first.
 */
async function openGateway({ api }: Pick<SignedIn, 'api'>) {
  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
}

test('a payment link settles the case’s invoice through the gateway', async () => {
  const firm = await firmWithWork();
  const { api, context, file, draft } = firm;
  const { invoiceId, totalAmount } = await draft();
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'sent' });
  const createLink = () =>
    api.post<PaymentLinkReply>(`${file}/payment-links`, { amountTzs: totalAmount, accountingInvoiceId: invoiceId });
  // Refused for want of a gateway; the same call goes through once openGateway has run.
  await expect(createLink()).rejects.toMatchObject({ status: 409 });

  await openGateway(firm);
  const { checkoutUrl = '', notified } = await createLink();
  // Plays the client at the checkout page. The link is a full address and the test client takes a
  // path, hence the pathname.
  await api.send('POST', new URL(checkoutUrl).pathname, { decision: 'pay' });
  expect([notified, documents.get(context, invoiceId).status]).toEqual([true, 'paid']);
});

// The link on the case has to show the currency, the rate and the issue date of the invoice. The
// gateway is open, so the refusal of the payment link can only be about the currency.
test('an invoice in dollars is told as such, and no link asks for as many shillings', async () => {
  const firm = await firmWithWork();
  const { api, file, draft, pack } = firm;
  await openGateway(firm);
  const { invoiceId: accountingInvoiceId } = await draft();
  const issueDate = addDays(today(), -9);
  const inDollars = { currencyCode: 'USD', exchangeRate: 2600, status: 'sent', issueDate };
  await api.put(`/api/accounting/invoices/${accountingInvoiceId}`, inDollars);
  const told = { date: issueDate, invoice: { currencyCode: 'USD', exchangeRate: 2600 } };
  expect((await pack()).financeLinks?.[0]).toMatchObject(told);
  const link = api.post(`${file}/payment-links`, { amountTzs: 100, accountingInvoiceId });
  await expect(link).rejects.toMatchObject({ error: 'currency_not_supported' });
});

// Fixed days far ahead give known month lengths: February 2099 has 28 days.
test('a renewal comes round again, on its day of the month, and so do its reminders', async () => {
  const { api, file, pack, runDueWork } = await firmWithCase();
  const at = (day: string) => instantOf(`${day}T09:00`);
  await api.put(`${file}/compliance`, { ...RENEWAL, renewalFrequency: 'monthly', renewalAt: at('2099-01-31') });
  const dates = [];
  // On the day itself the renewal stays and nothing is pending any more. A day later it has moved
  // to 28 February, and from there to 31 March, not 28 March: the day first given is kept and only
  // shortened where the month is too short.
  for (const day of ['2099-01-31', '2099-02-01', '2099-03-01']) {
    runDueWork(`${day}T20:00+03:00`);
    const { compliance, reminders = [] } = await pack();
    dates.push(compliance?.renewalAt, reminders.filter(({ status }) => status === 'pending').length > 0);
  }
  expect(dates).toEqual([at('2099-01-31'), false, at('2099-02-28'), true, at('2099-03-31'), true]);
});

// Follows 400,000 paid ahead. The first invoice takes 305,500 and leaves 94,500. The retainer of
// 50,000 is 59,000 with VAT, so its first invoice is paid in full and 35,500 remains for the next,
// which still lacks 23,500.
test('what a client pays ahead on a case goes towards its next invoices, once they are sent', async () => {
  const firm = await firmWithWork();
  const { api, context, file, draft, pack, runDueWork } = firm;
  await openGateway(firm);
  // Without an invoice id the link asks for money on the case itself.
  const link = await api.post<PaymentLinkReply>(`${file}/payment-links`, { amountTzs: 400_000 });
  const linkStatus = async () => (await pack()).financeLinks?.at(-1)?.paymentStatus;
  expect(await linkStatus()).toBe('pending');
  await api.send('POST', new URL(link.checkoutUrl ?? '').pathname, { decision: 'pay' });
  expect(await linkStatus()).toBe('completed');

  const { invoiceId, outstandingAmount } = await draft();
  // A draft does not draw on the money yet; it is used when the invoice is sent.
  expect(outstandingAmount).toBe(305_500);
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'sent' });
  expect(documents.get(context, invoiceId)).toMatchObject({ status: 'paid', paidAmount: 305_500 });
  const retainer = { amountTzs: 50_000, cycle: 'monthly', description: 'Retainer', currency: 'TZS' };
  await api.post(`${file}/recurring-invoices`, retainer);
  runDueWork(inDays(32));
  const paid = documents.list(context, { documentType: 'invoice' }).map((invoice) => invoice.paidAmount);
  expect(paid).toEqual([305_500, 59_000, 35_500]);
  // Nothing of the advance is left on 2300, and 1200 shows the 59,000 - 35,500 = 23,500 that is
  // still owed.
  expect([accountBalance(context, '2300'), accountBalance(context, '1200')]).toEqual([0, 23_500]);
});

// 20 minutes at 200,000 an hour are 66,666.67, and with 12,000 VAT 78,666.67. The client pays the
// whole shillings, 78,667.
test('whoever pays the sum shown for 20 minutes has paid, from trust money too', async () => {
  const { api, context, matterId, file, member } = await firmWithCase();
  const time = { matterId, userId: member.userId, narrative: 'Call', rateSnapshot: 200_000, startedAt: inDays(0) };
  await api.post(`${AT}/time-entries`, { ...time, minutes: 20, billable: true });
  const { invoice } = await api.post<{ invoice: AccountingDocument }>(`${file}/invoices/draft`, {});
  const trust = (kind: string, amountTzs: number) =>
    api.post(`${file}/trust-intents`, { kind, amountTzs, accountingInvoiceId: invoice.invoiceId });
  await trust('deposit', 78_667);
  // Trust money cannot pay a draft, even when enough of it is held.
  await expect(trust('apply_to_invoice', 78_667)).rejects.toMatchObject({ error: 'invoice_not_sent' });
  await api.put(`/api/accounting/invoices/${invoice.invoiceId}`, { status: 'sent' });
  await trust('apply_to_invoice', 78_667);
  expect(documents.get(context, invoice.invoiceId)).toMatchObject({ status: 'paid', paidAmount: 78_666.67 });
  // The invoice books 78,666.67 as paid, yet the full 78,667 has left trust, so the 0.33 does not
  // linger there.
  expect(accountBalance(context, '1460')).toBe(0);
});

test('a retainer bills its case today and again next month', async () => {
  const { api, context, file, pack, runDueWork } = await firmWithCase();
  await api.post(`${file}/recurring-invoices`, {
    amountTzs: 100_000,
    cycle: 'monthly',
    description: 'Retainer',
    currency: 'TZS',
  });
  // 32 days is longer than any month and shorter than two, so exactly one more invoice falls due
  // whatever the date. Both are 100,000 plus 18% VAT, together 236,000 unpaid.
  runDueWork(inDays(32));
  expect(documents.list(context).map((invoice) => invoice.totalAmount)).toEqual([118_000, 118_000]);
  expect((await pack()).financeLinks).toHaveLength(2);
  expect(await api.get(`${AT}/today`)).toMatchObject({ unpaidInvoiceOutstandingTzs: 236_000 });
});

// The case passes from a person to a company while a retainer runs, and a new retainer is started
// for the new client.
test('a case’s former client is billed no more, and their invoice is not collected from the new one', async () => {
  const { api, context, file, runDueWork } = await firmWithCase();
  const retainer = { amountTzs: 100_000, cycle: 'monthly', description: 'Retainer', currency: 'TZS' };
  const startRetainer = () => api.post(`${file}/recurring-invoices`, retainer);
  await startRetainer();
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, { displayName: 'Bahari Ltd', clientKind: 'org' });
  await api.patch(file, { clientId });
  await startRetainer();
  // The invoice listed first is the one of the former client, as the names at the end confirm.
  const [former] = documents.list(context);
  await api.post(`${file}/trust-intents`, { kind: 'deposit', amountTzs: 500_000 });
  // The 500,000 held covers the 1000 asked for, so the refusal comes from whose invoice it is and
  // not from a lack of money.
  await expect(
    api.post(`${file}/trust-intents`, {
      kind: 'apply_to_invoice',
      amountTzs: 1000,
      accountingInvoiceId: former?.invoiceId,
    }),
  ).rejects.toMatchObject({ error: 'invoice_of_former_client' });
  runDueWork(inDays(32));
  // A month later only the new client is billed again; the first retainer ended with its client.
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
  // A proceeding on day 10 cannot be adjourned to day 5.
  await expect(adjourn(5)).rejects.toMatchObject({ status: 400 });
  // The first call sets a next hearing on day 20, the repeat must not add another, and the third
  // moves that hearing to day 30. That leaves two hearings, not four.
  for (const days of [20, 20, 30]) await adjourn(days);

  const { hearings = [], reminders = [] } = await pack();
  expect(hearings.map((hearing) => hearing.scheduledAt)).toEqual([inDays(30), inDays(10)]);
  // Two reminders for each date: those of day 30 are pending, those of day 20 were cancelled by
  // the move, and those of day 10 by the adjournment.
  expect(reminders.map(({ status, reason }) => reason ?? status)).toEqual([
    'pending',
    'pending',
    'proceeding_moved',
    'proceeding_moved',
    'status_adjourned',
    'status_adjourned',
  ]);
  // The reminder a week before day 30 falls due on day 23. The run on day 24 sends it and the run
  // on day 25 must not send it again; the one for the day before is still ahead.
  for (const days of [24, 25]) runDueWork(inDays(days));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).toHaveLength(1);

  const moved = { status: 'scheduled', venue: '', outcome: '', nextHearingAt: '', scheduledAt: inDays(40) };
  await api.patch(`${AT}/hearings/${hearings[0]?.hearingId}`, moved);
  // Moving the new hearing itself also corrects the next date noted on the hearing that was
  // adjourned, which is listed second.
  expect((await pack()).hearings?.[1]?.nextHearingAt).toBe(inDays(40));
});

test('a closed case calls nobody to court, and one that is opened again to what is still ahead', async () => {
  const phone = '0754987655';
  const { api, context, clientId, file, pack, runDueWork } = await firmWithCase(phone);
  await api.post(`${file}/hearings`, { scheduledAt: inDays(10), kind: 'mention' });
  await api.post(`${file}/filings`, { title: 'Reply', type: 'pleading', dueAt: inDays(10) });
  await api.put(`${file}/compliance`, { ...RENEWAL, renewalAt: inDays(10) });
  // Gathers the reason where there is one and otherwise the status, so a set with a single entry
  // says that all reminders ended the same way.
  const states = async () => new Set((await pack()).reminders?.map(({ status, reason }) => reason ?? status));
  const planned = ((await pack()).reminders ?? []).length;
  // The closing status is one the firm made itself: it is `closes` that counts, not a fixed name.
  const { key } = await api.post<FirmTerm>(`${AT}/matter-statuses`, { label: 'Settled', closes: true });
  const inCalendar = async () =>
    (await api.get<{ hearings: object[] }>(`${AT}/calendar?from=${inDays(0)}&to=${inDays(30)}`)).hearings.length;
  expect(await inCalendar()).toBe(1);
  await api.patch(file, { clientId, status: key });
  expect(await states()).toEqual(new Set(['case_closed']));
  expect(await inCalendar()).toBe(0);
  await api.post(`${file}/hearings`, { scheduledAt: inDays(12), kind: 'mention' });
  // A hearing added to the closed case gets no reminders, so their number stays as it was.
  expect((await pack()).reminders).toHaveLength(planned);
  await api.patch(file, { clientId, status: 'open' });
  // More than before, because the hearing of day 12, added while the case was closed, now has its
  // reminders too.
  expect((await pack()).reminders?.filter(({ status }) => status === 'pending').length).toBeGreaterThan(planned);

  // Closed before closing cancelled anything.
  matters.update(context, (await pack()).detail.matterId, { status: 'withdrawn' });
  // The status was written straight to the store, so no route cancelled the reminders. The due
  // work must look at the case itself before it sends, and cancels them instead.
  runDueWork(inDays(11));
  expect(await states()).toEqual(new Set(['case_closed']));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).toEqual([]);
});

// Nine digits instead of ten. A message that reaches nobody must be reported as failed and not as
// sent.
test('a client whose phone number lacks a digit counts as reminded only by e-mail', async () => {
  const { api, context, clientId, file, pack, runDueWork } = await firmWithCase('075400011');
  const { hearingId: entityId } = await api.post<Hearing>(`${file}/hearings`, {
    scheduledAt: inDays(10),
    kind: 'mention',
  });
  const remind = () => api.post<ClientReminder>(`${AT}/reminders/send-now`, { kind: 'hearing_reminder', entityId });
  await expect(remind()).rejects.toMatchObject({ error: 'notify_failed' });
  // On day 4 the reminder due a week before the hearing is tried by the scheduled run, and fails
  // in the same way as the one sent by hand.
  runDueWork(inDays(4));
  expect((await pack()).reminders?.map(({ status, reason }) => reason ?? status)).toContain('notify_failed');

  clients.update(context, clientId, { email: 'asha@example.com' });
  const { status, results } = await remind();
  // The phone is still wrong, so e-mail is the only channel that succeeds, and one is enough for
  // the reminder to count as sent.
  expect([status, results?.filter(({ ok }) => ok)]).toEqual(['sent', [{ channel: 'email', ok: true }]]);
});

test('of the reminders of one date that fell due together, only the latest goes out', async () => {
  const phone = '0754987657';
  const { api, context, file, pack, runDueWork } = await firmWithCase(phone);
  for (const days of [10, 11]) await api.post(`${file}/hearings`, { scheduledAt: inDays(days), kind: 'mention' });
  // One hour before the first hearing. Both of its reminders are overdue, so only the later goes
  // out and the other is marked a duplicate. For the hearing on day 11 the weekly reminder is due
  // and sent, while the last one falls due an hour from now. That makes two messages.
  runDueWork(new Date(Date.parse(inDays(10)) - 3_600_000));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).toHaveLength(2);
  const told = (await pack()).reminders?.map(({ offsetKey, status, reason }) => [offsetKey, reason ?? status]);
  expect(told?.toSorted()).toEqual([
    ['T-1d', 'pending'],
    ['T-1d', 'sent'],
    ['T-7d', 'duplicate'],
    ['T-7d', 'sent'],
  ]);
});

// Opening the case again does not restart the retainer. Months pass both while it is closed and
// after it is reopened, and the single invoice is the one made when the retainer was set up.
test('a case that is closed bills no retainer until somebody resumes it', async () => {
  const { api, context, clientId, file, pack, runDueWork } = await firmWithCase();
  const retainer = { amountTzs: 50_000, cycle: 'monthly', description: 'Retainer', currency: 'TZS' };
  await api.post(`${file}/recurring-invoices`, retainer);
  await api.patch(file, { clientId, status: 'closed' });
  expect((await pack()).timeline?.map(({ title }) => title)).toContain('The recurring retainer is paused');
  runDueWork(inDays(40));
  await api.patch(file, { clientId, status: 'open' });
  runDueWork(inDays(70));
  expect(documents.count(context, { documentType: 'invoice' })).toBe(1);
});

test('a filing that was still to be filed is completed, and its client reminded no more', async () => {
  const { api, file, pack } = await firmWithCase();
  const filing = { title: 'Reply', type: 'pleading', dueAt: inDays(9) };
  await api.post(`${file}/filings`, { ...filing, notes: 'By courier' });
  await api.post(`${file}/filings`, { ...filing, title: 'Affidavit' });
  const filingId = (await pack()).filings?.find(({ title }) => title === 'Reply')?.filingId;
  // Sending the filingId completes the existing filing instead of adding one. The notes are not
  // sent again and must survive.
  await api.post(`${file}/filings`, { ...filing, filingId, filedAt: inDays(0) });
  // A colleague who reports the same filing with another date is refused, so the first date
  // stands.
  const colleagues = api.post(`${file}/filings`, { ...filing, filingId, filedAt: inDays(1) });
  await expect(colleagues).rejects.toMatchObject({ status: 409 });
  const { filings = [], reminders = [] } = await pack();
  expect(filings.map(({ title, notes, filedAt = '' }) => [title, notes, filedAt])).toEqual([
    ['Affidavit', undefined, ''],
    ['Reply', 'By courier', inDays(0)],
  ]);
  // The reminders of the reply end as filed, while those of the affidavit stay pending.
  expect(new Set(reminders.map(({ status, reason }) => reason ?? status))).toEqual(new Set(['pending', 'filed']));
});

test('a deadline that was written down wrongly is corrected, and its client is reminded of the right one', async () => {
  const phone = '0754987656';
  const { api, context, file, pack, runDueWork } = await firmWithCase(phone);
  const filing = { title: 'Notice of appeal', type: 'notice' };
  const { filingId } = await api.post<Filing>(`${file}/filings`, { ...filing, dueAt: inDays(9) });
  await api.patch(`${AT}/filings/${filingId}`, { ...filing, dueAt: inDays(19) });
  // Day 8 is the day before the wrong deadline, so a reminder left over from it would go out now.
  runDueWork(inDays(8));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).toEqual([]);
  // The day before the right deadline.
  runDueWork(inDays(18));
  expect(context.outbox.messages().filter(({ to }) => to === phone)).not.toEqual([]);
  await api.patch(`${AT}/filings/${filingId}`, { ...filing, filedAt: inDays(0), servedAt: inDays(3) });
  expect((await pack()).filings).toMatchObject([{ filedAt: inDays(0), servedAt: inDays(3) }]);
});

test('the terms of an engagement are corrected, and what they no longer say is gone', async () => {
  const { api, file, pack } = await firmWithCase();
  const typed = { feeModel: 'fixed', status: 'draft', retainerAmountTzs: 10 };
  const { id } = await api.post<{ id: string }>(`${file}/engagements`, typed);
  // The terms are replaced as a whole: the retainer amount is not sent, so it disappears.
  // Completing a filing, by contrast, keeps notes that are not sent.
  await api.put(`${file}/engagements/${id}`, { feeModel: 'contingency', status: 'signed', notes: '10%' });
  const { engagements = [] } = await pack();
  expect(engagements).toMatchObject([{ feeModel: 'contingency', status: 'signed', notes: '10%' }]);
  expect(engagements[0]?.retainerAmountTzs).toBeUndefined();
});

test('a wrong wall, colleague or party is taken off a case, and its evidence is not for a clerk to delete', async () => {
  const { api, context, matterId, file, pack, addMember } = await firmWithCase();
  const clerk = addMember({ roles: ['attorneys_clerk'] });
  await api.post(`${file}/ethical-walls`, { userId: clerk.member.userId, reason: '' });
  // Behind the wall the case looks as if it did not exist, hence 404 and not 403. The clerk cannot
  // lift the wall either.
  await expect(clerk.api.get(`${file}/pack`)).rejects.toMatchObject({ status: 404 });
  const wall = `${file}/ethical-walls/${clerk.member.userId}`;
  await expect(clerk.api.delete(wall)).rejects.toMatchObject({ status: 403 });
  await api.delete(wall);
  await clerk.api.get(`${file}/pack`);
  await api.post(`${file}/assignments`, { userId: clerk.member.userId, role: 'clerk' });
  await api.delete(`${file}/assignments/${clerk.member.userId}`);
  expect((await pack()).assignments).toEqual([]);

  const screen = () => api.post(`${AT}/conflict-checks`, { name: 'Bahari Ltd' });
  const { partyId } = await api.post<MatterPartyLink>(`${file}/parties`, {
    partyName: 'Bahari Ltd',
    role: 'defendant',
  });
  // As a party to a case the name blocks; once that party is taken off, the same search still
  // finds something, but only a potential conflict.
  expect(await screen()).toMatchObject({ result: 'blocked' });
  await api.delete(`${file}/parties/${partyId}?role=defendant`);
  expect(await screen()).toMatchObject({ result: 'potential' });
  // What is taken off a case is recorded in its history, in the order in which it happened.
  expect(auditRecords.list(context, { entityId: matterId }).map(({ action }) => action)).toEqual([
    'created',
    'ethical_wall_lifted',
    'staff_removed',
    'party_removed',
  ]);

  // A clerk may add evidence but not delete it. The deletion heads the timeline with the title of
  // the paper, and is not marked as visible to the client.
  const paper = { title: 'Title deed', category: 'evidence', externalUrl: 'https://example.com/deed' };
  const { documentId } = await clerk.api.post<CaseDocument>(`${file}/documents`, paper);
  const address = `${AT}/documents/${documentId}`;
  await expect(clerk.api.delete(address)).rejects.toMatchObject({ status: 403 });
  await api.delete(address);
  const [deleted] = (await pack()).timeline ?? [];
  expect(deleted).toMatchObject({ title: expect.stringContaining('Title deed'), summary: expect.any(String) });
  expect(deleted?.clientVisible).toBeUndefined();
});

test('roles and ethical walls hold on the server', async () => {
  const { api, file, draft, addMember } = await firmWithWork();
  const advocate = addMember({ roles: ['attorneys_advocate'] });
  const reception = addMember({ roles: ['attorneys_reception'] });
  const invoice = `/api/accounting/invoices/${(await draft()).invoiceId}`;

  // Reception is kept from money: no trust deposits, no invoice, and a case pack without its
  // finance links. The advocate may send an invoice but not void it.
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
  // Lists simply leave the walled case out, while asking for it by its address is refused. The
  // activity and the party were added before the wall, so the empty lists show that it hides them
  // and not that there was nothing to list.
  expect(await advocate.api.get(`${AT}/matters?q=Mrisho`)).toEqual({ matters: [] });
  expect(await advocate.api.get(`${AT}/activities`)).toMatchObject({ activities: [] });
  expect(await advocate.api.get(`${AT}/matter-parties`)).toEqual({ links: [] });
  await expect(advocate.api.get(`${file}/pack`)).rejects.toMatchObject({ status: 404 });
  await expect(advocate.api.get(invoice)).rejects.toMatchObject({ status: 403 });
});

// Leaves traces of one client in many places first, such as payments, a credit note, a recurring
// invoice, a gateway payment, e-mails, a referral fee and a report, then reads those places as an
// accountant before and after a wall goes up.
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
    '/api/accounting/invoices?summed=customer',
    '/api/accounting/invoices?summed=settled',
    '/api/payments/transactions',
    '/api/payments/gateways/checkout-sessions',
    '/api/reporting/executive-dashboard',
    '/api/notifications',
    '/api/bulk-sms/recipients/255754000111/history',
    '/api/bulk-sms/recipients',
    '/api/bulk-sms/messages',
  ];
  // All answers become one text, so a name is found wherever it sits, even in a field that no
  // expectation mentions.
  const readAll = async () =>
    JSON.stringify(await Promise.all([...lists, ...others].map((address) => walled.get(address))));
  // The name must be readable before the wall is set; otherwise its absence afterwards would prove
  // nothing.
  expect(await readAll()).toMatch(/Asha/);
  await api.post(`${file}/ethical-walls`, { userId: member.userId, reason: '' });
  // Looks for the client's name, the case title, the description of the work and the cost, the
  // case number and the phone.
  expect(await readAll()).not.toMatch(/Asha|Mrisho|Drafting|Court fee|MAT-|754000111/i);
  expect(await walled.get('/api/bulk-sms/reports/recipients/255754000111')).toMatchObject({ report: { rows: [] } });

  const { invoices } = await walled.get<{ invoices: AccountingDocument[] }>('/api/accounting/invoices');
  // The advance from the payment link and the bill for the referral fee are not money owed by this
  // client, so they are left out. The rest is 305,500 - 100,000 paid - 5,500 credited = 200,000,
  // equal to the balance on 1200: hiding the names must not shift the totals.
  const owed = invoices
    .filter(({ documentType }) => !['customer_advance', 'bill'].includes(documentType))
    .reduce((sum, { outstandingAmount }) => sum + outstandingAmount, 0);
  expect([owed, accountBalance(context, '1200')]).toEqual([200_000, 200_000]);
  expect(invoices.find((listed) => listed.invoiceId === invoiceId)).toMatchObject({
    referenceNumber,
    customerName: 'Confidential case',
    totalAmount: 305_500,
  });
  // Filtering by the customer's id finds nothing, since a match would tell whose the confidential
  // invoice is.
  expect(await walled.get(`/api/accounting/invoices?customerId=${customerId}`)).toMatchObject({ invoices: [] });
  const portalLink = `/api/accounting/customers/${customerId}/portal-link`;
  // A sign-in link to the client's portal would be a way round the wall, so both kinds are
  // refused.
  for (const signIn of [portalLink, `${AT}/clients/${clientId}/portal-session`])
    await expect(walled.post(signIn)).rejects.toMatchObject({ status: 403 });
  // Nor may the walled member change the customer's name or phone.
  const takeOver = walled.put(`/api/accounting/customers/${customerId}`, { displayName: 'Asha', phone: '0713999999' });
  await expect(takeOver).rejects.toMatchObject({ error: 'customer_confidential' });
  await expect(walled.get(invoice)).rejects.toMatchObject({ status: 404 });
  await expect(walled.post(`${invoice}/pay`, { paidAmount: 1 })).rejects.toMatchObject({ status: 404 });
});
