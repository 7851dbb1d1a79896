/*
 * Tests instalment sales from the quote to the ledger. The quote tests call quoteContract
 * directly; the others mostly work through the API of a fresh test company, usually set up by
 * sell, and then compare contract, receipts, invoice and account totals. Amounts are small and
 * round so that every expected figure can be worked out by hand. Due dates are relative to today,
 * since positions and late fees depend on the current day.
 */
import * as v from 'valibot';
import { expect, it } from 'vitest';
import { useOfHeld } from '#contract/accounting/held-money.ts';
import {
  type ContractDetail,
  contractInput,
  type ContractPayment,
  type PaymentPlan,
} from '#contract/accounting/instalment-sale.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { Item } from '#contract/inventory/item.ts';
import { accountTotals } from '#server/ledger/balances.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';
import { settleOrHold } from '#server/payments/collect-money.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from '../documents/document-store.ts';
import { quoteContract } from './quote.ts';
import { sendDueReminders } from './reminders.ts';

const SALES = '/api/accounting/contract-sales';
const TERMS = {
  customerName: 'Asha Juma',
  items: [{ description: 'Fridge', unitCashPrice: 1000 }],
  installmentCount: 3,
  agreementDate: '2025-01-31',
};
const daysAgo = (days: number) => addDays(today(), -days);
/**
 * Parsing with contractInput first gives the quote the same shape of input that the route hands
 * over.
 */
const quote = (changes: object, rules = {}) => quoteContract(v.parse(contractInput, { ...TERMS, ...changes }), rules);

// The last instalment takes up the rounding: 1,000 over three gives 333, 333 and 334. With a price
// of 1,300 and a deposit of 200, 1,100 is spread, and the fee of 50 stays out of the instalments.
// In the last case the amount of 500 decides, so 1,100 makes three lines and the count of 9 is
// ignored.
it.each([
  ['the cash price', {}, [333, 333, 334]],
  ['a fixed price', { contractPrice: 1300, depositAmount: 200, processingFee: 50 }, [366, 366, 368]],
  ['a markup', { pricingMethod: 'markup', markupPercent: 20, depositAmount: 300 }, [300, 300, 300]],
  ['a fixed instalment', { pricingMethod: 'fixed_installment', installmentAmount: 350.5 }, [350.5, 350.5, 350.5]],
  [
    'an agreed price, in fixed instalments of whatever number,',
    {
      pricingMethod: 'fixed_installment',
      installmentAmount: 500,
      contractPrice: 1300,
      depositAmount: 200,
      installmentCount: 9,
    },
    [500, 500, 100],
  ],
])('spreads %s over the instalments', (_name, changes, amounts) => {
  expect(quote(changes).schedule.map(({ amount }) => amount)).toEqual(amounts);
});

// Monthly dates keep the day of signing: after 28 February comes 31 March, not the 28th. 2
// February 2025 is a Sunday, so the daily schedule steps over it and the weekly one moves to
// Monday. Grace days shift the whole schedule once: 10 days plus 5 lead to the 15th, and the next
// line follows 10 days later.
it.each([
  ['month ends', {}, {}, ['02-28', '03-31', '04-30']],
  ['days without Sunday', { frequency: 'daily', skipSundays: true }, {}, ['02-01', '02-03', '02-04']],
  ['grace days', { frequency: 'custom_days', intervalDays: 10 }, { graceDays: 5 }, ['02-15', '02-25', '03-07']],
  ['Sundays', { frequency: 'weekly', firstDueDate: '2025-02-02' }, { skipSundays: true }, ['02-03', '02-10', '02-17']],
])('dates a schedule with %s', (_name, changes, rules, dates) => {
  expect(quote(changes, rules).schedule.map(({ dueDate }) => dueDate.slice(5))).toEqual(dates);
});

/** 1,000 in four weekly instalments of 200 after a deposit of 200; the first two fell due 13 and 6 days ago. */
async function sell(changes: object = {}, settings: object = {}) {
  const { api, context } = await testCompany();
  // Saved before the contract is made, because the late-fee terms are copied at signing.
  await api.put(`${SALES}/settings`, { settings });
  // The third instalment falls due tomorrow and the fourth in eight days, so at most two are late
  // today.
  const terms = { ...TERMS, frequency: 'weekly', installmentCount: 4, agreementDate: daysAgo(20), depositAmount: 200 };
  const { contract } = await api.post<ContractDetail>(`${SALES}/contracts`, { ...terms, ...changes });
  const path = `${SALES}/contracts/${contract.contractId}`;
  const payment = async (address: string, body: object) =>
    (await api.post<{ payment: ContractPayment }>(address, body)).payment;
  return {
    api,
    context,
    path,
    invoicePath: `/api/accounting/invoices/${contract.accountingInvoiceId}`,
    read: () => api.get<ContractDetail>(path),
    pay: (amount: number, paidAt = today()) => payment(`${path}/payments`, { amount, paidAt }),
    reverse: ({ paymentId }: ContractPayment) => payment(`${SALES}/payments/${paymentId}/reverse`, {}),
    // Account totals in whole currency units, debits positive and credits negative. Accounts that
    // net to zero are left out, so an empty object means that everything cancelled out.
    books: () =>
      Object.fromEntries(
        accountTotals(context).flatMap(({ account, net }) => (net ? [[account.accountCode, net / 100]] : [])),
      ),
  };
}

// Each row breaks one rule against the base sale: the deposit of 200 is 20% of 1,000 and so misses
// a minimum of 25%, a deposit of 1,000 leaves nothing to spread, and 201 paid now is one more than
// the deposit.
it.each([
  ['deposit_below_minimum', {}, { minimumDepositPercent: 25 }],
  ['guarantor_required', {}, { requireGuarantor: true }],
  ['deposit_covers_price', { depositAmount: 1000 }, {}],
  ['contract_price_below_cash', { contractPrice: 900 }, {}],
  ['paid_now_exceeds_deposit', { depositPaidNow: 201 }, {}],
  ['installment_count_invalid', { installmentCount: 2.5 }, {}],
  ['interval_days_required', { frequency: 'custom_days' }, {}],
])('refuses a contract with %s', async (error, changes, settings) => {
  await expect(sell(changes, settings)).rejects.toMatchObject({ error });
});

it('allocates to the deposit, late fees and the oldest instalment, and recalculates after a reversal', async () => {
  const { read, pay, reverse, books } = await sell({ processingFee: 50 }, { lateFeePercent: 10 });
  // At signing 250 was due, the deposit of 200 and the fee of 50, so 100 is still open. With two
  // late instalments that makes arrears of 500. The late fee is 10% of the first instalment only,
  // as the second is still within the grace days.
  const deposit = await pay(150, daysAgo(20));
  expect((await read()).contract).toMatchObject({
    status: 'in_arrears',
    position: { balance: 900, arrearsAmount: 500, daysPastDue: 13, penaltyOutstanding: 20, nextDueAmount: 200 },
  });

  // Of the 400, 100 completes the deposit and 20 pays the late fee; the remaining 280 fills the
  // first instalment and 80 of the second.
  const allocations = [
    { installmentNo: 1, amount: 200 },
    { installmentNo: 2, amount: 80 },
  ];
  expect(await pay(400)).toMatchObject({ depositAmount: 100, penaltyAmount: 20, allocations });
  // Cash is 150 + 400. The buyer owes 1,050 less the 530 that went towards the price, and 4020
  // holds the contract fee of 50 with the late fee of 20.
  expect(books()).toEqual({ 1000: 550, 1200: 520, 4000: -1000, 4020: -70 });

  await reverse(deposit);
  // Without the first receipt, the 380 left after the late fee must cover the whole 250 due at
  // signing, which leaves 130 for the first instalment. The reversed receipt stays in the list,
  // hence index 1.
  expect((await read()).payments[1]).toMatchObject({ depositAmount: 250, allocations: [{ amount: 130 }] });
  await expect(reverse(deposit)).rejects.toMatchObject({ error: 'payment_already_reversed' });
  // 1,050 less 380 leaves 670, and the late fee is already paid, so one more is refused.
  await expect(pay(671)).rejects.toMatchObject({ error: 'amount_exceeds_balance' });
  await pay(670);
  // Settled and not completed, because the last receipt also clears the two instalments that are
  // still to come.
  expect((await read()).contract.status).toBe('settled');
  expect(books()).toEqual({ 1000: 1070, 4000: -1000, 4020: -70 });
});

// A late fee depends on the receipts dated before it, so typing an older receipt afterwards, or
// reversing one, must change fees that were already taken.
it('charges the late fees that were due, in whatever order the receipts are typed', async () => {
  await everyOrder(async ({ api }) => {
    await api.put(`${SALES}/settings`, { settings: { lateFeePercent: 10, lateFeeGraceDays: 0 } });
    const terms = { ...TERMS, frequency: 'weekly', installmentCount: 4, depositAmount: 200, depositPaidNow: 200 };
    const { contract } = await api.post<ContractDetail>(`${SALES}/contracts`, { ...terms, agreementDate: daysAgo(20) });
    const path = `${SALES}/contracts/${contract.contractId}/payments`;
    const pay = async (amount: number, days: number) =>
      (await api.post<{ payment: ContractPayment }>(path, { amount, paidAt: daysAgo(days) })).payment;
    // Shared by the two facts below, since the reversal needs the id of the payment typed in the
    // other.
    let wrong: ContractPayment | undefined;
    return {
      'in time': () => pay(200, 14),
      // The instalment due six days ago is unpaid in time, so this receipt owes a fee of 20. While
      // the mistaken 150 counts, only 50 of it is short and the fee is 5; the reversal has to
      // bring back the 20.
      late: () => pay(200, 2),
      'typed for another buyer': async () => void (wrong = await pay(150, 8)),
      'and reversed': async () => {
        // In an order that puts the reversal before its payment there is nothing to reverse yet,
        // which is reported as a Refusal, as a route would do.
        if (!wrong) throw new Refusal(404, 'not_typed_yet', ['', '']);
        await api.post(`${SALES}/payments/${wrong.paymentId}/reverse`);
      },
    };
  });
});

it('records a reversal that a locked period keeps out of the books, and catches up later', async () => {
  const { api, context, path, pay, reverse, books } = await sell();
  const bounced = await pay(200, daysAgo(20));
  transactionLock.merge(context, { date: daysAgo(5) });
  // The contract drops the receipt at once, though the ledger entry has to wait. That is why the
  // next payment may be the full 1,000 and not just 800.
  expect((await reverse(bounced)).accountingSync?.status).toBe('reversal_required');
  expect((await pay(1000)).accountingSync?.status).toBe('not_posted');

  transactionLock.merge(context, { date: '' });
  await api.post(`${path}/sync`);
  // After the sync the 200 and its reversal cancel out, and only the 1,000 remains.
  expect(books()).toEqual({ 1000: 1000, 4000: -1000 });
});

it('keeps the invoice in step with a contract that is returned or cancelled', async () => {
  const { api, path, invoicePath, books } = await sell({ depositPaidNow: 200 });
  // The contract owns its invoice: paying it with new money, deleting it or crediting it by hand
  // would leave the two disagreeing.
  const follows = { error: 'invoice_follows_contract' };
  await expect(api.post(`${invoicePath}/pay`, { paidAmount: 1 })).rejects.toMatchObject(follows);
  await expect(api.delete(invoicePath)).rejects.toMatchObject(follows);
  const creditNote = { documentType: 'credit_note', linkedDocumentId: invoicePath.split('/').at(-1), totalAmount: 50 };
  await expect(api.post('/api/accounting/invoices', creditNote)).rejects.toMatchObject(follows);
  await api.post(`${path}/return`);
  // A return keeps the money already paid as income and credits the rest, so 200 of the 1,000
  // remains as sales and nothing is owed.
  expect(books()).toEqual({ 1000: 200, 4000: -200 });

  const cancelled = await sell({ depositPaidNow: 200 });
  await cancelled.api.post(`${cancelled.path}/cancel`);
  // Cancelling credits the whole 1,000, so the 200 paid is no longer income but stands to the
  // buyer's credit in 1200.
  expect(cancelled.books()).toEqual({ 1000: 200, 1200: -200 });
  expect(documents.list(cancelled.context)).toMatchObject([
    { documentType: 'invoice', paidAmount: 200, creditedAmount: 1000 },
    { documentType: 'credit_note' },
  ]);

  const [note] = documents.list(cancelled.context, { documentType: 'credit_note' });
  const terms = { ...TERMS, agreementDate: today(), depositAmount: 100 };
  const again = await cancelled.api.post<ContractDetail>(`${SALES}/contracts`, terms);
  // Pays the new contract's invoice from the 200 that the credit note holds. This kind of payment
  // is let through where the plain one above was refused.
  const use = (amount: number) =>
    cancelled.api.post(`/api/accounting/invoices/${again.contract.accountingInvoiceId}/pay`, {
      ...(note && useOfHeld(note, { amount, day: today() })),
    });
  await expect(use(201)).rejects.toMatchObject({ error: 'more_than_held' });
  await use(150);
  const { contract, payments } = await cancelled.api.get<ContractDetail>(
    `${SALES}/contracts/${again.contract.contractId}`,
  );
  // Of the 150, 100 fills the deposit and 50 goes to the instalments, which leaves 850 of 1,000.
  expect(contract.position).toMatchObject({ totalPaid: 150, depositOutstanding: 0, balance: 850 });
  expect(payments).toMatchObject([{ method: 'held', depositAmount: 100, accountingSync: { status: 'posted' } }]);
  // Using held money moves no cash. Account 1200 goes from -200 to 800 with the new sale alone,
  // and reversing the receipt below leaves the totals as they are.
  expect(cancelled.books()).toEqual({ 1000: 200, 1200: 800, 4000: -1000 });
  for (const receipt of payments) await cancelled.reverse(receipt);
  expect(cancelled.books()).toEqual({ 1000: 200, 1200: 800, 4000: -1000 });

  const unpaid = await sell();
  await unpaid.api.post(`${unpaid.path}/cancel`);
  expect(unpaid.books()).toEqual({});
  await expect(unpaid.pay(1)).rejects.toMatchObject({ error: 'contract_closed' });
});

it('counts what a gateway brings for the invoice as a receipt of the contract', async () => {
  const { context, read, books } = await sell();
  const [invoice] = documents.list(context);
  // The gateway brings 1,100 for a contract that owes 1,000. The receipt takes no more than the
  // balance, and the other 100 is kept as a customer advance in 2300.
  settleOrHold(context, invoice, {
    amount: 1100,
    paymentMethod: 'mobile_money',
    reference: 'MP1',
    branchId: undefined,
  });
  expect(await read()).toMatchObject({
    contract: { position: { totalPaid: 1000, balance: 0 } },
    payments: [{ method: 'mobile_money', amount: 1000 }],
  });
  expect(documents.list(context, { documentType: 'customer_advance' })).toMatchObject([{ outstandingAmount: 100 }]);
  expect(books()).toMatchObject({ 2300: -100, 4000: -1000 });
});

it('sells at a price that holds the VAT, and credits it with the rest of a returned sale', async () => {
  const { api, path, pay, books } = await sell();
  const { itemId: productId } = await api.post<Item>('/api/inventory/items', { name: 'Fridge', taxRate: 0.18 });
  const items = [{ description: 'Fridge', unitCashPrice: 1180, productId }];
  // Calls off the contract that sell made, so the books hold only the taxed sale that follows. The
  // pay helper still points at the cancelled contract, which is why it is refused below and the
  // new receipt is posted by its own path.
  await api.post(`${path}/cancel`);
  const terms = { ...TERMS, items, agreementDate: daysAgo(20), depositAmount: 590 };
  const { contract } = await api.post<ContractDetail>(`${SALES}/contracts`, terms);
  // At 18%, a price of 1,180 holds 180 of VAT and 1,000 of sales.
  expect(books()).toEqual({ 1200: 1180, 2100: -180, 4000: -1000 });
  await expect(pay(1)).rejects.toMatchObject({ error: 'contract_closed' });

  await api.post(`${SALES}/contracts/${contract.contractId}/payments`, { amount: 590 });
  await api.post(`${SALES}/contracts/${contract.contractId}/return`, { restock: false });
  // Half the price was paid, so half of the sale stays: 500 of income and 90 of VAT against 590 in
  // cash.
  expect(books()).toEqual({ 1000: 590, 2100: -90, 4000: -500 });
});

it('sends an automatic reminder once, to the number that the buyer’s record has by now', async () => {
  const { api, context, read } = await sell({ customerPhone: '0754100200' }, { remindWhenOverdue: true });
  const { customerId, customerName: displayName } = (await read()).contract;
  // Changes the number in the customer book only; the contract keeps the one given at signing.
  await api.put(`/api/accounting/customers/${customerId}`, { displayName, phone: '0754100201' });
  sendDueReminders(context);
  sendDueReminders(context);
  // Two runs on the same day leave one message. Its 600 is the unpaid deposit of 200 with two late
  // instalments of 200.
  expect(smsMessages.list(context)).toMatchObject([
    { recipientPhoneNumber: '255754100201', body: expect.stringContaining('TSh 600 zimechelewa') },
  ]);
});

// The sent figures are running totals by days from today. In the daily case the overdue reminder
// goes out on day 0 and the one for the instalment due on day 1 makes two. On day 2 the buyer is
// late again, but the next overdue reminder waits until day 7, a week after the first.
it.each([
  { frequency: 'weekly', agreedDaysAgo: 20, paid: 200, sent: { 0: 1, 6: 1, 7: 2 } },
  // He catches up, is reminded of the next day's instalment, and is late with that one too.
  { frequency: 'daily', agreedDaysAgo: 2, paid: 400, sent: { 0: 1, 1: 2, 2: 2, 6: 2, 7: 3 } },
])(
  'reminds a $frequency buyer who is overdue a week after the last time, whatever was paid meanwhile',
  async (sale) => {
    const { frequency, agreedDaysAgo, paid, sent } = sale;
    const { context, pay } = await sell(
      { customerPhone: '0754100200', depositPaidNow: 200, frequency, agreementDate: daysAgo(agreedDaysAgo) },
      { remindWhenOverdue: true, remindOnDueDate: true },
    );
    const sentIn = (days: number) => {
      // Moves the clock for this run only, to nine in the morning at an offset of three hours, so
      // that the reminders see the later day.
      asOf(new Date(`${addDays(today(), days)}T09:00+03:00`), () => sendDueReminders(context));
      return smsMessages.count(context);
    };
    expect(sentIn(0)).toBe(1);
    await pay(paid);
    // Whole-number keys are listed in ascending order, so the days run forwards and each count
    // builds on the runs before it.
    expect(Object.fromEntries(Object.keys(sent).map((days) => [days, sentIn(Number(days))]))).toEqual(sent);
  },
);

it('drops a number that was cleared from a plan', async () => {
  const { api } = await testCompany();
  const terms = { name: 'Phones', installmentCount: 6 };
  const { plan } = await api.post<{ plan: PaymentPlan }>(`${SALES}/plans`, { ...terms, minimumDepositPercent: 25 });
  // The second body leaves out the 25 that was saved at first. A plain merge would keep it, so
  // this guards the explicit clearing of absent numbers.
  expect((await api.put(`${SALES}/plans/${plan.planId}`, terms)).plan).not.toHaveProperty('minimumDepositPercent');
});
