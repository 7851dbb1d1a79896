import { describe, expect, it } from 'vitest';
import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, PaymentTrashEntry } from '#contract/accounting/document.ts';
import { heldMoney, refundOfHeld, UNKNOWN_PAYER, useOfHeld } from '#contract/accounting/held-money.ts';
import { openItems } from '#contract/accounting/open-items.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import type { ExportReply } from '#contract/reporting/report-export.ts';
import { accountBalance, accountTotals } from '#server/ledger/balances.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from './document-store.ts';

const INVOICES = '/api/accounting/invoices';
const line = (unitPrice: number, taxRate = 0, more = {}) => ({
  description: 'Cement',
  quantity: 1,
  unitPrice,
  taxRate,
  ...more,
});

/** Whoever corrects a document waits until it is there. */
function typed(document: AccountingDocument | undefined): AccountingDocument {
  if (!document) throw new Refusal(404, 'not_typed_yet', ['', '']);
  return document;
}

async function openBooks() {
  const { api, context } = await testCompany();
  const at = (document: AccountingDocument, action = '') => `${INVOICES}/${document.invoiceId}${action}`;
  return {
    api,
    at,
    create: (body: object) =>
      api.post<AccountingDocument>(INVOICES, {
        customerName: 'Juma',
        issueDate: '2026-01-31',
        status: 'sent',
        lines: [line(1000)],
        ...body,
      }),
    pay: (document: AccountingDocument, paidAmount: number, more = {}) =>
      api.post(at(document, '/pay'), { paidAmount, ...more }),
    /** In shillings by account code, debit positive. */
    balances: () =>
      Object.fromEntries(
        accountTotals(context).flatMap(({ account, net }) => (net ? [[account.accountCode, net / 100]] : [])),
      ),
  };
}

describe('postings', () => {
  it.each([
    [{}, { 1200: 1180, 2100: -180, 4000: -1000 }],
    [{ status: 'draft' }, {}],
    [{ documentType: 'estimate' }, {}],
    [
      { status: 'paid', paymentMethod: 'M-Pesa' },
      { 1120: 1180, 2100: -180, 4000: -1000 },
    ],
    [
      { documentType: 'credit_note', status: undefined },
      { 1200: -1180, 2100: 180, 4000: 1000 },
    ],
    [
      { documentType: 'bill', status: 'received', accountCode: '6100' },
      { 1410: 180, 2000: -1180, 6100: 1000 },
    ],
    [
      { documentType: 'expense', status: 'paid', paymentMethod: 'account:1100' },
      { 1100: -1180, 1410: 180, 6700: 1000 },
    ],
    [
      { documentType: 'vendor_credit', status: undefined },
      { 1410: -180, 2000: 1180, 6700: -1000 },
    ],
    [
      { documentType: 'customer_advance', lines: undefined, totalAmount: 500 },
      { 1000: 500, 2300: -500 },
    ],
    [
      { currencyCode: 'USD', exchangeRate: 2500 },
      { 1200: 2_950_000, 2100: -450_000, 4000: -2_500_000 },
    ],
  ])('of %o', async (document, expected) => {
    const { create, balances } = await openBooks();
    await create({ lines: [line(1000, 0.18)], ...document });
    expect(balances()).toEqual(expected);
  });

  it('follow an invoice through issue, trash, restore and void, with its stock', async () => {
    const { api, at, create, pay, balances } = await openBooks();
    const { itemId } = await api.post<Item>('/api/inventory/items', {
      name: 'Cement',
      itemType: 'goods',
      standardCost: 600,
      quantity: 5,
    });
    const opening = balances();
    const invoice = await create({ status: 'draft', lines: [line(1000, 0, { productId: itemId, quantity: 2 })] });
    expect(balances()).toEqual(opening);

    await api.put(at(invoice), { status: 'sent' });
    await pay(invoice, 500);
    const issued = { ...opening, 1000: 500, 1200: 1500, 1300: 1800, 4000: -2000, 5000: 1200 };
    expect(balances()).toEqual(issued);
    await api.delete(at(invoice));
    expect(balances()).toEqual(opening);
    await api.post(at(invoice, '/restore'));
    expect(balances()).toEqual(issued);
    await api.put(at(invoice), { status: 'voided' });
    expect(balances()).toEqual(opening);
    expect(await api.get(`/api/inventory/items/${itemId}`)).toMatchObject({ quantityOnHand: 5 });
    await expect(pay(invoice, 1)).rejects.toMatchObject({ error: 'document_voided' });
  });

  it('of a locked period stand, while today’s payment and a note are still taken', async () => {
    const { api, at, create, pay } = await openBooks();
    const invoice = await create({ issueDate: '2020-01-31' });
    await api.put('/api/accounting/transaction-lock', { date: '2020-02-01' });
    await pay(invoice, 400);
    await api.put(at(invoice), { notes: 'Called' });
    await expect(api.put(at(invoice), { lines: [line(900)] })).rejects.toMatchObject({ error: 'period_locked' });
    await expect(api.delete(at(invoice))).rejects.toMatchObject({ error: 'period_locked' });
  });
});

it('tells what a tablet has cost to the cent, and which credit notes have nothing left', async () => {
  const { api, create, pay, at } = await openBooks();
  const { itemId: productId } = await api.post<Item>('/api/inventory/items', {
    name: 'Tablets',
    quantity: 1000,
    standardCost: 12.5,
  });
  const invoice = await create({ lines: [line(100, 0, { productId, quantity: 10 })] });
  expect(await api.get(at(invoice))).toMatchObject({ lines: [{ costPrice: 12.5 }] });

  await pay(invoice, 600);
  const credit = { documentType: 'credit_note', status: undefined, linkedDocumentId: invoice.invoiceId };
  const notes = [await create({ ...credit, lines: [line(300)] }), await create({ ...credit, lines: [line(200)] })];
  const statuses = () =>
    Promise.all(notes.map(async (note) => shownStatus(await api.get<AccountingDocument>(at(note)))));
  expect(await statuses()).toEqual(['settled', 'issued']);
  await create({ ...refundOfHeld(notes[1] ?? invoice, 'cash', { amount: 100 }), issueDate: undefined });
  expect(await statuses()).toEqual(['settled', 'settled']);
});

describe('payments', () => {
  it('decide the status, and go to the Trash and back', async () => {
    const { api, at, create, pay, balances } = await openBooks();
    const invoice = await create({ dueDate: '2020-01-01' });
    expect(await api.put(at(invoice), { status: 'paid' })).toMatchObject({ status: 'overdue' });
    expect(await pay(invoice, 400)).toMatchObject({ status: 'partially_paid', outstandingAmount: 600 });
    await expect(pay(invoice, 601)).rejects.toMatchObject({ error: 'overpayment' });
    await expect(api.put(at(invoice), { lines: [line(300)] })).rejects.toMatchObject({ error: 'total_below_payments' });
    await pay(invoice, 550);
    await expect(pay(invoice, 0)).rejects.toMatchObject({ status: 400 });
    // The certificate of the tax that was withheld came later than the money.
    expect(await pay(invoice, 0, { withholdingTaxAmount: 30, vatWithheldAmount: 20 })).toMatchObject({
      status: 'paid',
    });

    await api.post(at(invoice, '/delete-payments'));
    expect(balances()).toEqual({ 1200: 1000, 4000: -1000 });
    const { payments } = await api.get<{ payments: PaymentTrashEntry[] }>('/api/accounting/payment-trash');
    expect(await api.post(`/api/accounting/payment-trash/${payments[0]?.trashId}/restore`)).toMatchObject({
      status: 'paid',
    });
    expect(balances()).toEqual({ 1000: 950, 1420: 50, 4000: -1000 });
  });

  it.each([
    ['invoice', { 1000: 260_000, 4000: -250_000, 4040: -10_000 }],
    ['bill', { 1000: -260_000, 6620: 10_000, 6700: 250_000 }],
  ])('at their own rate book the difference on a foreign %s', async (documentType, expected) => {
    const { create, pay, balances } = await openBooks();
    await pay(await create({ documentType, currencyCode: 'USD', exchangeRate: 2500, lines: [line(100)] }), 100, {
      exchangeRate: 2600,
    });
    expect(balances()).toEqual(expected);
  });

  it('follow the edit of a paid expense', async () => {
    const { api, at, create, balances } = await openBooks();
    const expense = await create({ documentType: 'expense', status: 'paid' });
    await api.put(at(expense), { status: 'paid', lines: [line(700)] });
    await api.put(at(expense), { paymentMethod: 'account:1100' });
    expect(balances()).toEqual({ 1100: -700, 6700: 700 });
  });

  it('come from an advance, and are lessened by a credit note', async () => {
    const { api, at, create, balances } = await openBooks();
    const advance = await create({ documentType: 'customer_advance' });
    await api.post(`/api/accounting/customer-advances/${advance.invoiceId}/convert`, { amount: 1000 });
    expect(await api.get(at(advance))).toMatchObject({ paidAmount: 1000 });
    expect(balances()).toEqual({ 1000: 1000, 4000: -1000 });

    const invoice = await create({});
    const note = await create({ documentType: 'credit_note', linkedDocumentId: invoice.invoiceId, lines: [line(300)] });
    expect(await api.get(at(invoice))).toMatchObject({ outstandingAmount: 700, status: 'sent' });
    await api.delete(at(note));
    expect(await api.get(at(invoice))).toMatchObject({ outstandingAmount: 1000 });
  });
});

describe('money held for a customer', () => {
  const today = { issueDate: undefined };

  it.each([false, true])('pays another invoice, and is refunded, with the first month locked: %s', async (isLocked) => {
    const { api, at, create, pay, balances } = await openBooks();
    const sold = await create({ lines: [line(100_000, 0.18)] });
    await pay(sold, 118_000, { paymentDate: '2026-01-31' });
    if (isLocked) await api.put('/api/accounting/transaction-lock', { date: '2026-01-31' });
    const credit = await create({
      ...today,
      documentType: 'credit_note',
      linkedDocumentId: sold.invoiceId,
      lines: sold.lines,
    });
    const next = await create({ ...today, lines: [line(50_000, 0.18)] });

    await expect(api.post(at(next, '/pay'), useOfHeld(credit, { amount: 59_001 }))).rejects.toThrow('left to pay');
    await api.post(at(next, '/pay'), useOfHeld(credit, { amount: 59_000 }));
    const refund = (amount: number) => create({ ...refundOfHeld(credit, 'cash', { amount }), ...today });
    await expect(refund(59_001)).rejects.toMatchObject({ error: 'more_than_held' });
    const given = await refund(59_000);
    await expect(refund(59_000)).rejects.toMatchObject({ error: 'more_than_held' });
    expect(balances()).toEqual({ 1000: 59_000, 2100: -9000, 4000: -50_000 });
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(INVOICES);
    expect(openItems(invoices, 'sales')).toEqual([]);
    expect(heldMoney(invoices)).toMatchObject([{ held: 118_000, drawn: 118_000, left: 0 }]);
    // Another server may not note what was drawn.
    const others = invoices.map((document) => ({
      ...document,
      paidAmount: document.documentType === 'credit_note' ? 0 : document.paidAmount,
      payments: document.payments.map(({ advanceId: _own, ...payment }) => payment),
    }));
    expect(heldMoney(others)).toMatchObject([{ drawn: 118_000 }]);

    for (const undo of [
      () => api.put(at(credit), { status: 'voided' }),
      () => api.delete(at(credit)),
      () => api.post(at(sold, '/delete-payments')),
    ])
      await expect(undo()).rejects.toMatchObject({ status: 409 });
    await api.delete(at(given));
    expect(balances()).toEqual({ 1000: 118_000, 1200: -59_000, 2100: -9000, 4000: -50_000 });
  });

  it('as a deposit pays an invoice that exists, so that the sale counts once', async () => {
    const { api, at, create, balances } = await openBooks();
    const advance = await create({ documentType: 'customer_advance', lines: undefined, totalAmount: 2_000_000 });
    const invoice = await create({ lines: [line(1_800_000, 0.18)] });
    expect(await api.post(at(invoice, '/pay'), useOfHeld(advance, { amount: 2_000_000 }))).toMatchObject({
      outstandingAmount: 124_000,
    });
    expect(await api.get(at(advance))).toMatchObject({ outstandingAmount: 0 });
    expect(balances()).toEqual({ 1000: 2_000_000, 1200: 124_000, 2100: -324_000, 4000: -1_800_000 });
    expect(await api.get('/api/accounting/payments?direction=in')).toMatchObject({ payments: [] });
    await expect(create(refundOfHeld(advance, 'cash', { amount: 1 }))).rejects.toMatchObject({
      error: 'more_than_held',
    });
    await api.post(at(invoice, '/delete-payments'));
    expect(await api.get(at(advance))).toMatchObject({ outstandingAmount: 2_000_000 });
  });

  it.each([
    ['customer_advance', 'invoice', ACCOUNT.customerDeposits],
    ['credit_note', 'invoice', ACCOUNT.receivables],
    ['vendor_credit', 'bill', ACCOUNT.payables],
  ])('leaves the branch whose %s held it for the one whose %s it pays', async (documentType, paid, account) => {
    const { api, context, branchId } = await testCompany();
    const branches = [branchId, addBranch(context, { name: 'Mwanza' }).branchId];
    const create = (body: object) =>
      api.post<AccountingDocument>(INVOICES, { customerName: 'Juma', status: 'sent', lines: [line(1000)], ...body });
    const held = await create({ documentType, branchId });
    const { invoiceId } = await create({ documentType: paid, branchId: branches[1] });
    const books = () =>
      branches.map((id) =>
        [account, ACCOUNT.stockInTransit].map((code) => accountBalance(context, code, { branchIds: [id] })),
      );
    const before = books();
    await api.post(`${INVOICES}/${invoiceId}/pay`, useOfHeld(held, { amount: 1000 }));
    const owed = paid === 'bill' ? -1000 : 1000;
    expect(books()).toEqual([
      [0, -owed],
      [0, owed],
    ]);
    // It turns out to belong to the other branch.
    await api.put(`${INVOICES}/${held.invoiceId}`, { branchId: branches[1] });
    expect(books()).toEqual([
      [0, 0],
      [0, 0],
    ]);
    await api.put(`${INVOICES}/${held.invoiceId}`, { branchId });
    await api.post(`${INVOICES}/${invoiceId}/delete-payments`);
    expect(books()).toEqual(before);
  });

  it('is gone with a voided or deleted advance, and never becomes cash', async () => {
    const { api, at, create, balances } = await openBooks();
    const deposit = () => create({ documentType: 'customer_advance', lines: undefined, totalAmount: 500 });
    const [voided, deleted, used] = [await deposit(), await deposit(), await deposit()];
    const given = await create(refundOfHeld(deleted, 'cash', { amount: 500 }));
    await api.delete(at(given));
    await api.put(at(voided), { status: 'voided' });
    await api.delete(at(deleted));
    for (const refund of [
      () => create(refundOfHeld(voided, 'cash', { amount: 500 })),
      () => create(refundOfHeld(deleted, 'cash', { amount: 500 })),
      () => api.post(at(given, '/restore')),
    ])
      await expect(refund()).rejects.toMatchObject({ error: 'advance_not_available' });

    const invoice = await create({});
    await api.post(at(invoice, '/pay'), useOfHeld(used, { amount: 500 }));
    await api.put(at(invoice), { paymentMethod: 'account:1100' });
    expect(balances()).toEqual({ 1000: 500, 1200: 500, 4000: -1000 });
  });

  it('pays only what its own customer owes, who may be known by id in one place and by name in another', async () => {
    const { api, at, create } = await openBooks();
    const deposit = (party: object) =>
      create({ documentType: 'customer_advance', lines: undefined, totalAmount: 100, ...party });
    const juma = { customerId: 'customer-juma', customerName: 'Juma' };
    const invoice = await create(juma);
    const use = async (party: object) =>
      api.post(at(invoice, '/pay'), useOfHeld(await deposit(party), { amount: 100 }));
    for (const other of [{ customerName: 'Asha' }, { customerId: 'customer-other', customerName: 'Juma' }])
      await expect(use(other)).rejects.toMatchObject({ error: 'held_for_another' });
    for (const own of [juma, { customerName: 'juma' }, { customerName: UNKNOWN_PAYER[0] }]) await use(own);
    const asha = { customerId: 'customer-asha', customerName: 'Asha' };
    const paid = await api.get<AccountingDocument>(at(invoice));
    expect(paid).toMatchObject({ paidAmount: 300 });
    for (const id of [paid.invoiceId, paid.payments[0]?.advanceId])
      await expect(api.put(`${INVOICES}/${id}`, asha)).rejects.toMatchObject({ error: 'held_for_another' });

    const bill = await create({ documentType: 'bill', ...juma });
    const payment = useOfHeld(await deposit(juma), { amount: 100 });
    await expect(api.post(at(bill, '/pay'), payment)).rejects.toMatchObject({ error: 'advance_not_available' });
  });

  it('is told in the currency of the credit, whatever its invoice is in', async () => {
    const { create, pay } = await openBooks();
    const invoice = await create({ currencyCode: 'USD', exchangeRate: 2500, lines: [line(100)] });
    await pay(invoice, 100);
    const credit = await create({
      documentType: 'credit_note',
      linkedDocumentId: invoice.invoiceId,
      lines: [line(125_000)],
    });
    await create(refundOfHeld(credit, 'cash', { amount: 125_000 }));
    await expect(create(refundOfHeld(credit, 'cash', { amount: 100 }))).rejects.toMatchObject({ status: 409 });
  });

  it.each([
    ['invoice', 'credit_note', { 1100: 2500 - 2850, 6620: 350 }],
    ['bill', 'vendor_credit', { 1100: 2850 - 2500, 4040: -350 }],
  ])('goes back at the rate of that day, when an %s in dollars was paid and credited', async (type, note, left) => {
    const { create, pay, balances } = await openBooks();
    const dollars = { currencyCode: 'USD', exchangeRate: 2500, lines: [line(1)] };
    const paid = await create({ documentType: type, ...dollars });
    await pay(paid, 1, { paymentMethod: 'account:1100' });
    const credit = await create({ documentType: note, linkedDocumentId: paid.invoiceId, ...dollars });
    await create(refundOfHeld(credit, 'account:1100', { amount: 1, paymentRate: 2850 }));
    expect(balances()).toEqual(left);
  });

  it.each([
    ['invoice', 'credit_note', '1420'],
    ['bill', 'vendor_credit', '2120'],
  ])('gives back in cash only what came in cash, and the tax withheld from one %s as tax', async (type, note, tax) => {
    const { api, create, pay, balances } = await openBooks();
    const sold = await create({ documentType: type });
    await pay(sold, 950, { withholdingTaxAmount: 50 });
    const credit = await create({ documentType: note, linkedDocumentId: sold.invoiceId });
    const money = async () => heldMoney((await api.get<{ invoices: AccountingDocument[] }>(INVOICES)).invoices);
    expect(await money()).toMatchObject([{ left: 1000, inCash: 950, asTax: 50 }]);

    await expect(create(refundOfHeld(credit, 'cash', { amount: 951 }))).rejects.toMatchObject({
      error: 'withheld_not_cash',
    });
    await create(refundOfHeld(credit, 'cash', { amount: 950 }));
    expect(await money()).toMatchObject([{ left: 50, inCash: 0, asTax: 50 }]);
    await create(refundOfHeld(credit, `account:${tax}`, { amount: 50 }));
    expect(balances()).toEqual({});
  });

  it('keeps apart the tax that was withheld, also once a credit has paid another invoice', async () => {
    const { api, create, pay } = await openBooks();
    const first = await create({});
    await pay(first, 950, { withholdingTaxAmount: 50 });
    const credit = await create({ documentType: 'credit_note', linkedDocumentId: first.invoiceId });
    const second = await create({});
    await api.post(`${INVOICES}/${second.invoiceId}/pay`, useOfHeld(credit, { amount: 1000 }));
    const later = await create({ documentType: 'credit_note', linkedDocumentId: second.invoiceId });
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(INVOICES);
    const byNote = new Map(heldMoney(invoices).map((money) => [money.holder.invoiceId, money]));
    expect(byNote.get(credit.invoiceId)).toMatchObject({ left: 0 });
    expect(byNote.get(later.invoiceId)).toMatchObject({ left: 1000, inCash: 950, asTax: 50 });
    await expect(create(refundOfHeld(later, 'cash', { amount: 1000 }))).rejects.toMatchObject({
      error: 'withheld_not_cash',
    });
    await create(refundOfHeld(later, 'cash', { amount: 950 }));
  });

  it('comes back from a supplier the other way round', async () => {
    const { create, balances } = await openBooks();
    const credit = await create({ documentType: 'vendor_credit', lines: [line(300)] });
    await create(refundOfHeld(credit, 'account:1100', { amount: 300 }));
    expect(balances()).toEqual({ 1100: 300, 6700: -300 });
    await expect(create(refundOfHeld(credit, 'cash', { amount: 1 }))).rejects.toMatchObject({
      error: 'more_than_held',
    });
  });
});

it.each([
  ['invoice', 'credit_note'],
  ['bill', 'vendor_credit'],
])('never credits more than the total of one %s', async (documentType, noteType) => {
  const { api, at, create, balances } = await openBooks();
  const document = await create({ documentType });
  const credit = (amount: number, more = {}) =>
    create({ documentType: noteType, linkedDocumentId: document.invoiceId, lines: [line(amount)], ...more });
  const refusal = { status: 409, error: 'total_below_credits' };

  await credit(600);
  const before = balances();
  await expect(credit(401)).rejects.toMatchObject(refusal);
  await expect(credit(1, { currencyCode: 'USD', exchangeRate: 2600 })).rejects.toMatchObject(refusal);
  await expect(api.put(at(document), { lines: [line(500)] })).rejects.toMatchObject(refusal);
  expect(balances()).toEqual(before);
  await credit(400);
});

it.each([
  ['invoice', 'credit_note'],
  ['bill', 'vendor_credit'],
])('takes one %s back only once', async (documentType, noteType) => {
  const { api, at, create, balances } = await openBooks();
  const document = await create({ documentType });
  const note = await create({ documentType: noteType, linkedDocumentId: document.invoiceId });
  const credited = balances();
  const refusal = { status: 409, error: 'credit_stands', message: expect.stringContaining(note.referenceNumber) };
  await expect(api.put(at(document), { status: 'voided' })).rejects.toMatchObject(refusal);
  await expect(api.delete(at(document))).rejects.toMatchObject(refusal);
  expect(balances()).toEqual(credited);

  await api.delete(at(note));
  await api.delete(at(document));
  await expect(api.post(at(note, '/restore'))).rejects.toMatchObject({ error: 'nothing_to_credit' });
  expect(balances()).toEqual({});
});

it('takes an agreed price as including the VAT of a registered company', async () => {
  const { api, create, balances } = await openBooks();
  await api.patch('/api/tenants/settings', { vrn: '40-031245-K' });
  const advance = await create({ documentType: 'customer_advance', lines: undefined, totalAmount: 1180 });
  await api.post(`/api/accounting/customer-advances/${advance.invoiceId}/convert`, {});
  expect(balances()).toEqual({ 1000: 1180, 2100: -180, 4000: -1000 });
});

it('refuses a total that is too large, and keeps the books readable under the largest that it takes', async () => {
  const { api, create, balances } = await openBooks();
  const tooLarge = { status: 'draft', lines: [line(1e9, 0, { quantity: 1e9 })] };
  await expect(create(tooLarge)).rejects.toThrow('The total is too large.');

  for (let count = 0; count < 10; count += 1) await create({ lines: [line(1e13)] });
  expect(balances()).toEqual({ 1200: 1e14, 4000: -1e14 });
  await api.get('/api/reporting/executive-dashboard?periodStart=2026-01-01&periodEnd=2026-12-31');
});

it('owes a tax of the company’s own apart from VAT, and counts it in the cost of a purchase', async () => {
  const { api, at, create, balances } = await openBooks();
  const taxTypes = [
    { id: 'vat', name: 'VAT', rate: 18 },
    { id: 'custom_excise', name: 'Excise Duty', rate: 10, custom: true },
    { id: 'custom_same', name: 'Same as VAT', rate: 18, custom: true },
  ];
  await api.patch('/api/settings', { taxTypes });
  const lines = [line(1000, 0.18), line(500, 0.1)];
  const sold = await create({ lines });
  expect(balances()).toEqual({ 1200: 1730, 2100: -180, 2150: -50, 4000: -1500 });
  await create({ documentType: 'bill', status: 'received', lines });
  expect(balances()).toMatchObject({ 1410: 180, 2000: -1730, 2150: -50, 6700: 1550 });
  const { content } = await api.post<ExportReply>('/api/reporting/export', {
    reportKey: 'vat-report',
    periodStart: '2026-01-01',
    periodEnd: '2026-12-31',
  });
  expect(content).toMatch(/Net VAT payable,+0\s*$/);

  // What the company's taxes say by now changes neither a sale that is edited nor the credit for it.
  await api.patch('/api/settings', { taxTypes: [] });
  await api.put(at(sold), { lines });
  await create({ documentType: 'credit_note', linkedDocumentId: sold.invoiceId, lines });
  expect(balances()).toEqual({ 1410: 180, 2000: -1730, 6700: 1550 });
});

it('gives the next free number for a generated reference, and refuses a typed one that is taken', async () => {
  const { api, create } = await openBooks();
  await api.patch('/api/tenants/settings', { invoiceNumberPrefix: 'FAC', invoiceNextNumber: 41 });
  const preview = { referenceNumber: 'FAC-2026-00041', referenceGenerated: true };
  expect(await create(preview)).toMatchObject({ referenceNumber: 'FAC-2026-00041' });
  expect(await create(preview)).toMatchObject({ referenceNumber: 'FAC-2026-00042' });
  await expect(create({ referenceNumber: 'FAC-2026-00042' })).rejects.toMatchObject({ error: 'reference_taken' });
});

it("an invoice for a customer's namesake with another phone number is not that customer's, and an existing one stays", async () => {
  const { api, create, at } = await openBooks();
  const rehema = { displayName: 'Rehema', phone: '0712 345 678' };
  const { customerId } = await api.post<Customer>('/api/accounting/customers', rehema);
  const own = await create({ customerName: 'Rehema', customerPhone: '+255712345678' });
  expect([own.customerId, (await create({ customerName: 'Rehema' })).customerId]).toEqual([customerId, customerId]);

  const other = { customerName: 'Rehema', customerPhone: '0765000111' };
  const others = [await create(other), await create(other)];
  expect(others.map((invoice) => invoice.customerName)).toEqual(['Rehema (0765000111)', 'Rehema (0765000111)']);
  expect(new Set([customerId, ...others.map((invoice) => invoice.customerId)]).size).toBe(2);
  expect(await api.put(at(own), other)).toMatchObject({ customerId, customerName: 'Rehema' });
});

it.each(['invoice', 'bill'] as const)(
  'leaves no debt on an %s that is credited at another rate',
  async (documentType) => {
    await everyOrder(async ({ api }) => {
      const dollars = (amount: number, exchangeRate: number) => ({
        customerName: 'Asha',
        currencyCode: 'USD',
        exchangeRate,
        lines: [{ description: 'Seeds', quantity: 1, unitPrice: amount, taxRate: 0 }],
      });
      const { invoiceId } = await api.post<AccountingDocument>(INVOICES, {
        ...dollars(100, 2500),
        documentType,
        status: 'sent',
      });
      const credit = (amount: number, rate: number) =>
        api.post<AccountingDocument>(INVOICES, {
          ...dollars(amount, rate),
          documentType: documentType === 'invoice' ? 'credit_note' : 'vendor_credit',
          linkedDocumentId: invoiceId,
        });
      let wrong: AccountingDocument | undefined;
      let right: AccountingDocument | undefined;
      return {
        paid: () => api.post(`${INVOICES}/${invoiceId}/pay`, { paidAmount: 40, exchangeRate: 2550 }),
        credited: async () => void (right = await credit(60, 2600)),
        'its month corrected': () => api.put(`${INVOICES}/${typed(right).invoiceId}`, { issueDate: '2026-02-10' }),
        'credited by mistake': async () => void (wrong = await credit(30, 2700)),
        'and voided': async () => {
          await api.put(`${INVOICES}/${typed(wrong).invoiceId}`, { status: 'voided' });
        },
      };
    });
  },
);

it('leaves no cent on a bill in yuan whose rest is paid after a credit in dollars', async () => {
  const { api, at, create, pay, balances } = await openBooks();
  const bill = await create({ documentType: 'bill', currencyCode: 'CNY', exchangeRate: 395 });
  const dollars = { currencyCode: 'USD', exchangeRate: 2850, lines: [line(80)] };
  await create({ documentType: 'vendor_credit', linkedDocumentId: bill.invoiceId, ...dollars });
  await pay(bill, 422.78, { exchangeRate: 400 });
  expect(balances()['2000'] ?? 0).toBe(0);

  // The exchange rate's difference goes along to the project, too.
  await api.put(at(bill), { projectId: 'project-road' });
  const posted = `/api/accounting/journal-entries?status=posted&referenceId=${bill.invoiceId}`;
  const { entries } = await api.get<{ entries: JournalEntry[] }>(posted);
  expect(entries.map(({ projectId }) => projectId)).toEqual(entries.map(() => 'project-road'));
});

it('a sale in the wrong name, credited and given back in part, and dollars held at a wrong rate: no trace once corrected', async () => {
  await everyOrder(
    async ({ api }) => {
      const create = (unitPrice: number, body: object) =>
        api.post<AccountingDocument>(INVOICES, { issueDate: '2026-01-05', lines: [line(unitPrice)], ...body });
      const dollars = { customerName: 'Asha', currencyCode: 'USD' };
      const change = ({ invoiceId }: AccountingDocument, changes: object) =>
        api.put(`${INVOICES}/${invoiceId}`, changes);
      const sale = await create(500, { customerName: 'Juma', status: 'paid' });
      const deposit = await create(100, { ...dollars, documentType: 'customer_advance', exchangeRate: 2600 });
      const owed = await create(80, { ...dollars, status: 'sent', exchangeRate: 2500 });
      let credit: AccountingDocument | undefined;
      return {
        credited: async () => {
          const { customerName } = await api.get<AccountingDocument>(`${INVOICES}/${sale.invoiceId}`);
          credit = await create(200, { documentType: 'credit_note', linkedDocumentId: sale.invoiceId, customerName });
        },
        'given back': () => api.post(INVOICES, refundOfHeld(typed(credit), 'cash', { amount: 50, day: '2026-02-05' })),
        "known to be Neema's": () => change(sale, { customerName: 'Neema' }),
        'deposit used': () =>
          api.post(`${INVOICES}/${owed.invoiceId}/pay`, useOfHeld(deposit, { amount: 60, day: '2026-02-05' })),
        'rate corrected': () => change(deposit, { exchangeRate: 2450 }),
      };
    },
    ({ context }) =>
      Object.fromEntries(
        heldMoney(documents.list(context)).map(({ holder, left }) => [`held for ${holder.customerName}`, left]),
      ),
  );
});
