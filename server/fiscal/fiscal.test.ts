/*
 * Tests filing from end to end: sales are made through the API of a test company, and the outcome
 * is read from its stores and from further calls. `shopWithSale` sets up a company with one sale,
 * and its `sync` runs the processor that files what is due. Without a device profile the same run
 * leaves a task for a person instead. Tests share constants only, and each makes its own company.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import type { JoinedReceipt, ReceiptSum } from '#contract/fiscal/receipt.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { trackedMessages } from '#server/notifications/tracking-area.ts';
import { TEST_TINS } from '#server/outside/fiscal-device.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { deviceProfiles } from './devices.ts';
import { receipts } from './receipts.ts';

const VENDOR = { provider: 'totalvfd', tin: '123-456-789', credentials: { serial: '10TZ1', apiKey: 'very-secret' } };

/**
 * A paid sale of 1000 plus 18%, unless `sale` says otherwise. `receipt` reads the store anew on
 * each call, and `onReceipt` takes the id from it, so a sync or a prepare has to come first.
 */
async function shopWithSale(sale: DocumentInput = {}, { connected = true } = {}) {
  const company = await testCompany();
  const { api, context } = company;
  if (connected) await api.post('/api/tra-vfd/profiles', VENDOR);
  const lines = [{ description: 'Cement', unitPrice: 1000, taxRate: 0.18 }];
  const body = { customerName: 'Juma', status: 'paid', lines, ...sale };
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', body);
  const invoicePath = `/api/accounting/invoices/${invoiceId}`;
  const receipt = () => receipts.findBy(context, { invoiceId });
  return {
    ...company,
    invoiceId,
    invoicePath,
    receipt,
    sync: () => api.post('/api/payments/invoices/fiscalization/processor/run'),
    onReceipt: (action: string) => api.post(`/api/tra-vfd/receipts/${receipt()?.receiptRecordId}/${action}`),
  };
}

it('files a foreign invoice in shillings, and only once', async () => {
  const shop = await shopWithSale({ currencyCode: 'USD', exchangeRate: 2500 });
  expect(await shop.sync()).toEqual({ processed: 1, failed: 0 });
  const filed = shop.receipt();
  // 1000 USD at 2500 make 2,500,000 shillings, and 18% adds 450,000.
  expect(filed?.requestPayload.totals).toEqual({ totalTaxInclusive: 2_950_000, totalTaxExclusive: 2_500_000 });

  // A second submit goes through without an error and must change nothing: the last line compares
  // the store with the receipt read before it.
  await shop.onReceipt('submit');
  expect(await shop.sync()).toEqual({ processed: 0, failed: 0 });
  await expect(shop.onReceipt('reconcile')).rejects.toMatchObject({ error: 'tra_vfd_receipt_already_confirmed' });
  expect(receipts.list(shop.context)).toEqual([filed]);
});

it('keeps refusing a bad TIN under one task, and files the corrected invoice', async () => {
  const shop = await shopWithSale({ customerTin: '12' });
  await shop.sync();
  await expect(shop.onReceipt('submit')).rejects.toMatchObject({
    error: 'tra_vfd_invalid_tin',
    message: expect.stringMatching(/A TIN has nine digits\.$/),
  });
  expect(await shop.onReceipt('reconcile')).toMatchObject({ providerStatus: 'failed' });
  // After the sync, the submit and the reconcile there is still one task, for `toMatchObject` on
  // an array checks its length too.
  expect(tasks.list(shop.context)).toMatchObject([{ status: 'failed' }]);

  // The receipt was prepared with the bad TIN, so the submit has to take the new one from the
  // invoice, and it completes the same task.
  await shop.api.put(shop.invoicePath, { customerTin: '100-200-300' });
  await shop.onReceipt('submit');
  expect(await shop.api.get(shop.invoicePath)).toMatchObject({ fiscalizationStatus: 'submitted' });
  expect(tasks.list(shop.context)).toMatchObject([{ status: 'completed' }]);
});

it('finds by reconciliation a receipt whose reply was lost', async () => {
  const shop = await shopWithSale({ customerTin: TEST_TINS.lostReply });
  // The run counts the receipt both as processed and as failed, since it was sent but no answer
  // came back.
  expect(await shop.sync()).toEqual({ processed: 1, failed: 1 });
  expect(await shop.onReceipt('reconcile')).toMatchObject({ providerStatus: 'submitted' });
  // One attempt shows that reconciling fetched the outcome and did not send the receipt again.
  expect(shop.receipt()).toMatchObject({ attempts: 1, verificationCode: expect.stringMatching(/^SBX/) });
});

it('never files an invoice that was voided after it was prepared', async () => {
  const shop = await shopWithSale({ status: 'sent' });
  // A receipt exists before the voiding, and by the end of the run it must be gone, not just left
  // unsent.
  await shop.api.post(`/api/payments/invoices/${shop.invoiceId}/fiscalization/prepare`);
  await shop.api.put(shop.invoicePath, { status: 'voided' });
  await shop.sync();
  expect(shop.receipt()).toBeUndefined();
});

it('files what was sold: neither what came back nor what earlier books had filed', async () => {
  const shop = await shopWithSale({ lines: [{ description: 'Chair', quantity: 4, unitPrice: 1000, taxRate: 0.18 }] });
  const { api } = shop;
  const credit = (linkedDocumentId: string, ...lines: DocumentInput['lines'] & {}) =>
    api.post('/api/accounting/invoices', {
      documentType: 'credit_note',
      linkedDocumentId,
      customerName: 'Juma',
      lines,
    });
  // Of 4 chairs 1 comes back, and the 300 for scratches is taken off the other 3: 3000 less 300 is
  // 2700, or 900 a chair.
  await credit(
    shop.invoiceId,
    { description: 'Chair', quantity: 1, unitPrice: 1000, taxRate: 0.18 },
    { description: 'Scratches', quantity: 1, unitPrice: 300, taxRate: 0.18 },
  );

  const lines = [{ description: 'Bed', quantity: 1, unitPrice: 600_000, taxRate: 0.18 }];
  const [refunded, unpaid] = await Promise.all(
    (['paid', 'sent'] as const).map((status) =>
      api.post<AccountingDocument>('/api/accounting/invoices', { customerName: 'Asha', status, lines }),
    ),
  );
  // Both are credited in full, so nothing is left to file, and being paid makes no difference:
  // preparing is refused.
  for (const { invoiceId } of [refunded, unpaid] as AccountingDocument[]) {
    await credit(invoiceId, ...lines);
    const preparing = api.post(`/api/payments/invoices/${invoiceId}/fiscalization/prepare`);
    await expect(preparing).rejects.toMatchObject({ error: 'invoice_credited' });
  }

  // Takes an invoice in from other books and pays it in full: 600,000 plus 18% is 708,000. Without
  // `areNew` it counts as filed there, and the processor passes it over.
  const importPaid = async (sourceReference: string, areNew?: boolean) => {
    const records = [{ sourceReference, partyName: 'Neema', lines }];
    const imported = await api.post<{ created: [string] }>('/api/accounting/imports/documents', {
      documentType: 'invoice',
      records,
      areNew,
    });
    const [invoiceId] = imported.created;
    await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'sent' });
    await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 708_000 });
    return invoiceId;
  };
  const oldDebt = await importPaid('OLD-7');

  expect(await shop.sync()).toEqual({ processed: 1, failed: 0 });
  expect(shop.receipt()?.requestPayload).toMatchObject({
    lines: [{ description: 'Chair', quantity: 3, unitPrice: 900 }],
    totals: { totalTaxInclusive: 3186, totalTaxExclusive: 2700 },
  });
  const { invoices } = await api.get<{ invoices: AccountingDocument[] }>('/api/accounting/invoices?fiscal=submitted');
  // The invoice still says 4 chairs at 1000 plus 18%, which is 4720, so the list adds what was
  // filed: 3186, of which 486 is VAT.
  expect(invoices).toMatchObject([{ totalAmount: 4720, filedAs: { totalAmount: 3186, vatAmount: 486 } }]);
  // Paid but from earlier books, or credited in full: none of these may show up as still to be
  // prepared.
  const waiting = await api.get<{ total: number }>('/api/accounting/invoices?limit=1&offset=0&fiscal=not_prepared');
  expect(waiting.total).toBe(0);
  // A person may still ask for the old debt to be filed; once it is prepared by hand, the next run
  // takes it.
  await api.post(`/api/payments/invoices/${oldDebt}/fiscalization/prepare`);
  expect(await shop.sync()).toEqual({ processed: 1, failed: 0 });
  expect(receipts.findBy(shop.context, { invoiceId: oldDebt })?.requestPayload).toMatchObject({
    lines: [{ unitPrice: 600_000, taxRate: 0.18 }],
    totals: { totalTaxInclusive: 708_000, totalTaxExclusive: 600_000 },
  });

  await importPaid('NEW-8', true);
  expect(await shop.sync()).toEqual({ processed: 1, failed: 0 });
});

const CHAIRS = { description: 'Chair', quantity: 2, unitPrice: 10_000, taxRate: 0.18 };
/**
 * A credit on the opening balances account takes away debt, not goods, so it must not lower what
 * is filed.
 */
const FORGIVEN = { description: 'Owed', quantity: 1, unitPrice: 100_000, accountCode: ACCOUNT.openingBalances };

// Each row holds the lines of the credit note and the totals expected on receipts: 2 chairs at
// 10,000 plus 18% make 23,600, and 1 makes 11,800. The old debt of 500,000 is in none of them.
it.each([
  ['is filed without it', [], [23_600]],
  ['is filed without what came back of it', [{ ...CHAIRS, quantity: 1 }], [11_800]],
  ['is filed whole when a part of the debt is forgiven', [FORGIVEN], [23_600]],
  ['is not filed once all of it came back', [CHAIRS], []],
])('what is sold on the invoice of an old debt %s', async (_case, credited, filed) => {
  const { api, context } = await testCompany();
  await api.post('/api/tra-vfd/profiles', VENDOR);
  const records = [{ partyName: 'Asha', lines: [{ unitPrice: 500_000 }] }];
  await api.post('/api/accounting/imports/documents', { documentType: 'invoice', records });
  const [debt] = documents.list(context);
  const path = `/api/accounting/invoices/${debt?.invoiceId}`;
  await api.put(path, { lines: [...(debt?.lines ?? []), CHAIRS] });
  const credit = {
    documentType: 'credit_note',
    linkedDocumentId: debt?.invoiceId,
    customerName: 'Asha',
    lines: credited,
  };
  if (credited.length > 0) await api.post('/api/accounting/invoices', credit);
  // Read after the credit, so that the payment settles what is left of the invoice and no more.
  const { outstandingAmount } = await api.get<AccountingDocument>(path);
  await api.post(`${path}/pay`, { paidAmount: outstandingAmount });
  await api.post('/api/payments/invoices/fiscalization/processor/run');
  expect(receipts.list(context).map(({ requestPayload }) => requestPayload.totals?.totalTaxInclusive)).toEqual(filed);
});

it('completes a capture task only with a receipt, and sends that once', async () => {
  const buyer = { customerEmail: 'capture@juma.test', customerPhone: '075400011' };
  const shop = await shopWithSale(buyer, { connected: false });
  await shop.sync();
  const task = `/api/teamwork/tasks/${tasks.list(shop.context)[0]?.taskId}`;
  const bare = { error: 'efd_task_requires_attachment' };
  await expect(shop.api.post(`${task}/complete`)).rejects.toMatchObject(bare);
  await expect(shop.api.put(task, { status: 'completed' })).rejects.toMatchObject(bare);

  await shop.api.post(`${task}/fetch-tra-receipt`, { verificationCode: 'ab12cd34', time: '1823' });
  await shop.api.post(`${task}/complete`);
  // The second completion must succeed without a second message, which the count of one email
  // below proves.
  await shop.api.post(`${task}/complete`);
  expect(await shop.api.get(shop.invoicePath)).toMatchObject({ fiscalReceiptNumber: 'AB12CD34' });
  expect(shop.context.outbox.messages().filter(({ to }) => to === 'capture@juma.test')).toHaveLength(1);
  const outcomes = trackedMessages.list(shop.context).map(({ channel, status }) => [channel, status]);
  expect(Object.fromEntries(outcomes)).toEqual({ email: 'sent', sms: 'failed', whatsapp: 'failed' });
});

it('keeps a secret sealed, and keeps it through an edit that leaves it blank', async () => {
  const { api, context } = await testCompany();
  const { profileId } = await api.post<DeviceProfile>('/api/tra-vfd/profiles', VENDOR);
  const edited = await api.put(`/api/tra-vfd/profiles/${profileId}`, { credentials: { serial: '10TZ2', apiKey: '' } });
  const stored = deviceProfiles.get(context, profileId);

  expect(JSON.stringify([edited, stored])).not.toContain('very-secret');
  // The new serial is in place while the key is the one from the first post, so the edit merges
  // with the credentials it finds.
  expect(JSON.parse(context.secrets.open(stored.sealed))).toEqual({ serial: '10TZ2', apiKey: 'very-secret' });
});

it('joins receipts with their invoices and tasks, pages them, and adds up each month', async () => {
  const shop = await shopWithSale({ customerName: 'Asha' }, { connected: false });
  const { api } = shop;
  await shop.sync();
  const photo = {
    filename: 'receipt.jpg',
    contentType: 'image/jpeg',
    fileData: Buffer.from('photo').toString('base64'),
  };
  const byHand = `/api/teamwork/tasks/${tasks.list(shop.context)[0]?.taskId}`;
  await api.post(`${byHand}/attachments`, photo);
  await api.post(`${byHand}/complete`);
  // Connected only after Asha's task is done, so her sale stays with its photo and has no receipt,
  // while the next two go to the device.
  await api.post('/api/tra-vfd/profiles', VENDOR);
  await api.patch('/api/settings', { taxTypes: [{ id: 'custom_excise', name: 'Excise', rate: 10, custom: true }] });
  const sell = (sale: DocumentInput) =>
    api.post('/api/accounting/invoices', {
      status: 'paid',
      lines: [{ description: 'Nails', quantity: 1, unitPrice: 500, taxRate: 0.18 }],
      ...sale,
    });
  // The rate matches the 10% excise set above, so its tax of 100 counts as other tax and the VAT
  // below is 0.
  await sell({ customerName: 'Juma', lines: [{ description: 'Soda', quantity: 1, unitPrice: 1000, taxRate: 0.1 }] });
  await sell({ customerName: 'Neema', customerTin: '12' });
  await shop.sync();

  const page = async (query: string) => {
    const { rows, total } = await api.get<{ rows: JoinedReceipt[]; total: number }>(
      `/api/tra-vfd/receipts?joined=1&${query}`,
    );
    return [total, ...rows.map(({ record, invoice, task }) => [invoice?.customerName, record?.status, task?.status])];
  };
  const [neema, juma, asha] = [
    ['Neema', 'failed', 'failed'],
    ['Juma', 'submitted', undefined],
    ['Asha', undefined, 'completed'],
  ];
  expect(await page('')).toEqual([3, neema, juma, asha]);
  // This page starts among the receipts and ends among the tasks that have none.
  expect(await page('limit=2&offset=1')).toEqual([3, juma, asha]);
  expect(await page('status=completed')).toEqual([2, juma, asha]);
  expect(await page('search=1,100')).toEqual([1, juma]);
  expect(await page('search=asha')).toEqual([1, asha]);

  const day = startOfMonth(today());
  const { sums, failed } = await api.get<{ sums: ReceiptSum[]; failed: string[] }>(
    '/api/tra-vfd/receipts?summed=month',
  );
  expect(failed).toHaveLength(1);
  expect(sums).toHaveLength(3);
  // Asha's 1180 comes from the task and Juma's 1100 from a receipt; the two stay apart though
  // status and month agree.
  expect(sums).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ status: 'failed', count: 1 }),
      { status: 'completed', day, count: 1, total: 1100, vat: 0, net: 1000 },
      { status: 'completed', day, count: 1, total: 1180, vat: 180, net: 1000 },
    ]),
  );
});
