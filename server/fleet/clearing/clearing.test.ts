/*
 * Runs clearing jobs from quotation to payment through the HTTP endpoints, to show that the
 * client's ledger, the job's amount and the invoices in Accounting agree after each change. Each
 * test makes a company of its own, so its balances start from nothing. The steps within a test
 * build on one another: a balance expected late holds only after the posts before it. Charges
 * raise the balance, payments and credits lower it, and a negative one is money that the client
 * has in credit.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { ledgerBalance } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingSnapshot } from '#contract/fleet/portal-requests.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { refundHeld } from '#server/accounting/documents/payments.ts';
import { companies } from '#server/platform/company/members.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { recordsOf } from '../fleet-store.ts';

it('debits billable charges, credits payments, and shows the client no internal cost', async () => {
  const { api, context } = await testCompany();
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  // Only the disbursement counts towards the price. The expense of 70,000 stays out although it is
  // marked billableToClient, so the quotation and the job come to 500,000 and not 570,000.
  const lines = [
    { chargeName: 'Port charges', unitAmount: 500_000, chargeType: 'disbursement' },
    { chargeName: 'Secret runner', unitAmount: 70_000, chargeType: 'expense', billableToClient: true },
  ];
  const { quotationId, totalAmount } = await post<RecordOf<'clearing_quotation'>>('clearing-quotations', {
    clientName: 'Mwanza Tiles',
    lines,
  });
  const convert = async () =>
    (await post<{ clearingJob: RecordOf<'clearing_job'> }>(`clearing-quotations/${quotationId}/convert`, {}))
      .clearingJob;
  const { clearingJobId, chargeAmount } = await convert();
  // Converts a second time within the expectation: the answer has to be the same job, not another
  // one with the same charges.
  expect([totalAmount, chargeAmount, (await convert()).clearingJobId]).toEqual([500_000, 500_000, clearingJobId]);

  const { portalLink } = await post<{ portalLink: { url: string } }>('clearing-jobs/portal-link', { clearingJobId });
  const visitor = await testVisitor();
  // Each call fetches the snapshot anew as a visitor, not as the agency. What follows the replaced
  // part of the link, the token included, stays as it was.
  const track = () =>
    visitor.get<ClearingSnapshot>(
      portalLink.url.replace('/tarvolt360/portal/', '/api/tarvolt360/customer-portal/clearing'),
    );
  const { chargeId } = await post<RecordOf<'clearing_charge'>>('clearing-charges', {
    clearingJobId,
    chargeName: 'Storage',
    quantity: 2,
    unitAmount: 40_000,
  });
  await post('client-ledger', { clearingJobId, entryType: 'payment', creditAmount: 100_000 });
  // 500,000 from the quotation and 2 × 40,000 for storage, less the 100,000 paid.
  expect((await track()).finance?.openBalanceAmount).toBe(480_000);
  // Cancelling voids the charge's debit and takes its 80,000 off the balance. The job's amount
  // falls back from 580,000 to 500,000 too, because it follows the billed charges.
  await post('clearing-charges/update', { chargeId, status: 'cancelled' });
  expect((await track()).finance?.openBalanceAmount).toBe(400_000);
  expect(recordsOf('clearing_job').get(context, clearingJobId).chargeAmount).toBe(500_000);
  // Searches the whole answer as text, so neither the name nor the amount of the expense may turn
  // up in any field.
  expect(JSON.stringify(await track())).not.toMatch(/Secret|70000/);
  expect((await visitor.send('GET', `/api/tarvolt360/customer-portal/clearing?token=${clearingJobId}`)).status).toBe(
    401,
  );

  // The job was another client's: whoever holds the first link sees nothing of theirs.
  await post('clearing-jobs/update', { clearingJobId, clientName: 'Mwanza  TILES' });
  // The name now differs only in letter case and a doubled space. That still counts as the same
  // client, so this call must not reject.
  await track();
  await post('clearing-jobs/update', { clearingJobId, clientName: 'Bahari Traders' });
  await expect(track()).rejects.toMatchObject({ status: 401 });
});

it('bills a charge once with the tax that it bears, and credits the client with what is paid on the invoice', async () => {
  const { api, context } = await testCompany();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  const { clearingJobId } = await post<RecordOf<'clearing_job'>>('clearing-jobs', { clientName: 'Mwanza Tiles' });
  const addCharge = (chargeName: string, unitAmount = 500_000, taxTreatment = 'vatable') =>
    post<RecordOf<'clearing_charge'>>('clearing-charges', { clearingJobId, chargeName, unitAmount, taxTreatment });
  // The price of 500,000 equals the sum of the two charges made below. That is what makes withTax
  // list the charges in place of this single line.
  const invoice = (recordType: string, recordId: string) => ({
    mode: 'clearing_forwarding',
    recordType,
    recordId,
    sourceReference: 'CF',
    customerName: 'Mwanza Tiles',
    lines: [{ description: 'Clearing', quantity: 1, unitPrice: 500_000 }],
  });
  // The response is read here also when the request is refused, so that the error code can be
  // compared.
  const refusal = async (path: string, body: object) =>
    (await (await api.send('POST', `/api/tarvolt360/${path}`, body)).json()).error;

  const first = await addCharge('Agency fee', 118_000);
  await addCharge('Import duty', 382_000, 'out_of_scope');
  const { invoiceId } = await post<AccountingDocument>(
    'accounting/invoice-requests',
    invoice('clearing_job', clearingJobId),
  );
  // Prices include their VAT. The fee of 118,000 holds 18,000 of it, and the duty of 382,000 is
  // out of scope and holds none.
  expect(documents.get(context, invoiceId)).toMatchObject({ totalAmount: 500_000, taxAmount: 18_000 });
  expect(await refusal('accounting/invoice-requests', invoice('clearing_charge', first.chargeId))).toBe('job_invoiced');
  // It stays free for an invoice of its own, also after another charge is corrected.
  const later = await addCharge('Storage');
  // Doubles the fee and sets it back. The invoice is out already and has to follow both ways, or
  // its tax would no longer fit the charge.
  for (const [unitAmount, taxAmount] of [
    [236_000, 36_000],
    [118_000, 18_000],
  ]) {
    await post('clearing-charges/update', { chargeId: first.chargeId, unitAmount });
    expect(documents.get(context, invoiceId).taxAmount).toBe(taxAmount);
  }
  // This charge came after the job's invoice and isn't among the charges on it, so
  // requireBilledOnce lets it pass where it refused the first one.
  await post('accounting/invoice-requests', invoice('clearing_charge', later.chargeId));

  const balance = () => ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }));
  const payment = { clearingJobId, entryType: 'payment', creditAmount: 200_000 };
  // The job's invoice still has an amount outstanding, so the money has to be received there, from
  // where it is credited to this ledger.
  expect(await refusal('client-ledger', payment)).toBe('pay_on_invoice');
  const pay = (paidAmount: number) => api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount });
  await pay(200_000);
  // The three charges add up to 118,000 + 382,000 + 500,000 = 1,000,000, less the 200,000 paid.
  // The second payment raises the same ledger entry to 500,000.
  expect(balance()).toBe(800_000);
  await pay(300_000);
  expect(balance()).toBe(500_000);
});

it('takes a duty that was typed as income out of the income and the VAT of an invoice that is out already', async () => {
  const { api, context } = await testCompany();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  const { clearingJobId } = await post<RecordOf<'clearing_job'>>('clearing-jobs', { clientName: 'Mwanza Tiles' });
  const charge = (chargeName: string, unitAmount: number) =>
    post<RecordOf<'clearing_charge'>>('clearing-charges', { clearingJobId, chargeName, unitAmount });
  // Neither charge names a type or a tax treatment, so both start as vatable revenue, and the
  // invoice goes out with VAT on the duty as well.
  await charge('Agency fee', 118_000);
  const { chargeId } = await charge('Import duty', 1_180_000);
  const { invoiceId } = await post<AccountingDocument>('accounting/invoice-requests', {
    mode: 'clearing_forwarding',
    recordType: 'clearing_job',
    recordId: clearingJobId,
    sourceReference: 'CF',
    customerName: 'Mwanza Tiles',
    lines: [{ description: 'Clearing', quantity: 1, unitPrice: 1_298_000 }],
  });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 100_000 });
  const duty = { chargeId, chargeType: 'disbursement', taxTreatment: 'out_of_scope' };
  await post('clearing-charges/update', duty);
  // The total stays as it was, and only its split changes. The duty's 180,000 of VAT goes, the
  // fee's 18,000 remains, and the second line moves to account 1460. The part payment before it
  // doesn't hold this up.
  const invoice = { totalAmount: 1_298_000, taxAmount: 18_000, lines: [{}, { accountCode: '1460', taxRate: 0 }] };
  expect(documents.get(context, invoiceId)).toMatchObject(invoice);
});

it('holds a payment that comes before the invoice, and the client account follows its use, refunds and credits', async () => {
  const { api, context } = await testCompany();
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  const { clearingJobId } = await post<RecordOf<'clearing_job'>>('clearing-jobs', { clientName: 'Mwanza Tile' });
  const charge = { clearingJobId, taxTreatment: 'out_of_scope' };
  await post('clearing-charges', { ...charge, chargeName: 'Agency fee', unitAmount: 500_000 });
  await post('clearing-charges', { ...charge, chargeName: 'Duty', unitAmount: 4_000_000, chargeType: 'disbursement' });
  const payment = { clearingJobId, entryType: 'payment', creditAmount: 5_000_000, method: 'bank_transfer' };
  const { ledgerEntryId } = await post<RecordOf<'client_ledger_entry'>>('client-ledger', payment);
  const entries = recordsOf('client_ledger_entry');
  const balance = () => ledgerBalance(entries.list(context, { clearingJobId }));
  // The charges come to 4,500,000 and the client paid 5,000,000.
  expect(balance()).toBe(-500_000);

  const { invoiceId } = await post<AccountingDocument>('accounting/invoice-requests', {
    mode: 'clearing_forwarding',
    recordType: 'clearing_job',
    recordId: clearingJobId,
    sourceReference: 'CF',
    customerName: 'Mwanza Tile',
    useHeld: true,
    lines: [{ description: 'Clearing', quantity: 1, unitPrice: 4_500_000 }],
  });
  const invoice = documents.get(context, invoiceId);
  expect(invoice).toMatchObject({ outstandingAmount: 0, lines: [{}, { accountCode: '1460' }] });
  // Settling the invoice from held money adds no second credit, since the ledger counted that
  // money when it came. The balance therefore doesn't move.
  expect(balance()).toBe(-500_000);
  // The ledger entry holds the id of its advance. The invoice used 4,500,000 of the 5,000,000, and
  // refunding the rest lowers the entry's credit to 4,500,000.
  const advance = documents.get(context, entries.get(context, ledgerEntryId).advanceId ?? '');
  refundHeld(context, advance, { source: 'cash' });
  expect(balance()).toBe(0);

  await api.post('/api/accounting/invoices', {
    documentType: 'credit_note',
    linkedDocumentId: invoiceId,
    customerName: 'Mwanza Tiles',
    lines: [{ description: 'Discount', quantity: 1, unitPrice: 100_000, taxRate: 0 }],
  });
  // After the credit note the invoice is worth 4,400,000, while the charges still add up to
  // 4,500,000. An adjustment credits the client with the difference.
  expect(balance()).toBe(-100_000);

  const { customerId: clientId } = await api.post<{ customerId: string }>('/api/accounting/customers', {
    displayName: 'Mwanza Tiles',
  });
  // Until now the job and its documents carried a name alone. With a clientId on the job,
  // claimDocuments can put the customer on both the advance and the invoice.
  await post('clearing-jobs/update', { clearingJobId, clientId, clientName: 'Mwanza Tiles' });
  const theirs = { customerId: clientId, customerName: 'Mwanza Tiles' };
  // A credited invoice keeps the name that it went out in.
  expect([advance.invoiceId, invoiceId].map((id) => documents.get(context, id))).toMatchObject([
    theirs,
    { customerId: clientId, customerName: 'Mwanza Tile' },
  ]);
});

it('debits the client with the amount that was agreed for a whole job, once it is invoiced', async () => {
  const { api, context } = await testCompany();
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  const { clearingJobId } = await post<RecordOf<'clearing_job'>>('clearing-jobs', {
    clientName: 'Mwanza Tiles',
    chargeAmount: 500_000,
  });
  const charge = { clearingJobId, chargeName: 'Storage', unitAmount: 80_000 };
  const { chargeId } = await post<RecordOf<'clearing_charge'>>('clearing-charges', charge);
  const invoice = (recordType: string, recordId: string) =>
    post<AccountingDocument>('accounting/invoice-requests', {
      mode: 'clearing_forwarding',
      recordType,
      recordId,
      sourceReference: 'CF',
      customerName: 'Mwanza Tiles',
      lines: [{ description: 'Clearing', quantity: 1, unitPrice: 500_000 }],
    });
  const { invoiceId } = await invoice('clearing_job', clearingJobId);
  const balance = () => ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }));
  // The charge debits 80,000, and an adjustment of 420,000 makes up the rest of the agreed
  // 500,000.
  expect(balance()).toBe(500_000);
  await post('clearing-charges/update', { chargeId, unitAmount: 90_000 });
  // The charge lies within the agreed sum, so its rise to 90,000 only shrinks the adjustment to
  // 410,000.
  expect(balance()).toBe(500_000);
  const later = await post<RecordOf<'clearing_charge'>>('clearing-charges', { ...charge, unitAmount: 50_000 });
  // What is added after the invoice comes on top: 500,000 + 50,000.
  expect(balance()).toBe(550_000);
  await post('clearing-jobs/update', { clearingJobId, clientName: 'Mwanza Tiles', chargeAmount: 600_000 });
  expect(balance()).toBe(600_000);
  // With the job's sum typed as 600,000, the later charge belongs to the job's invoice and can't
  // have one of its own.
  await expect(invoice('clearing_charge', later.chargeId)).rejects.toMatchObject({ error: 'job_invoiced' });
  const put = (status: string) => api.put(`/api/accounting/invoices/${invoiceId}`, { status });
  await put('voided');
  // With the invoice voided its adjustment drops out, and the charges alone count: 90,000 +
  // 50,000.
  expect(balance()).toBe(140_000);
  await put('sent');
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 600_000 });
  expect(balance()).toBe(0);
});
