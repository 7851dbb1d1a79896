/*
 * Tests vehicle sales from end to end: requests go through the API of a fresh test company, and
 * the results are read from the stores and from the agreement's position. Most cases start from
 * sell, which sets up one overdue contract, and compare standing before and after a step. That
 * puts the contract, its late fee, its invoice and its unit side by side, so a step that updates
 * one and forgets another fails. The last cases run the due work to check the text messages.
 */
import { expect, it } from 'vitest';
import { useOfHeld } from '#contract/accounting/held-money.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { reminders } from '../fleet-store.ts';
import { current, units } from './sale-position.ts';

/** 3,000,000 at a markup of 20% with 600,000 down, 40 days ago: the first of 12 × 250,000 is late, with a fee of 5%. */
async function sell(changes: object = {}, settings: object = {}) {
  const company = await testCompany();
  const { api, context } = company;
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  // Uses send rather than post, as the error code is wanted from the body of a failed response.
  const refusal = async (path: string, body: object) =>
    (await (await api.send('POST', `/api/tarvolt360/${path}`, body)).json()).error;
  // The given settings come last, so a test can replace the 5% fee or switch messages on.
  await post('mode-settings', {
    mode: 'vehicle_sales',
    settings: { lateFeePercent: 5, lateFeeGraceDays: 0, ...settings },
  });
  const { salesVehicleId } = await post<RecordOf<'sales_vehicle'>>('sales-vehicles', {
    make: 'Bajaj',
    cashPrice: 3_000_000,
  });
  const terms = {
    pricingMethod: 'markup',
    markupPercent: 20,
    installmentCount: 12,
    depositAmount: 600_000,
    depositPaidNow: 600_000,
  };
  // The changes come last too, and a key given as undefined still replaces the default, which the
  // cash sale below relies on.
  const sale = {
    ...terms,
    saleType: 'contract',
    salesVehicleId,
    customerName: 'Juma Ally',
    customerPhone: '0754902118',
    handoverDate: addDays(today(), -40),
    ...changes,
  };
  const { agreementId, accountingInvoiceId = '' } = await post<RecordOf<'sales_agreement'>>('sales-agreements', sale);
  return {
    ...company,
    post,
    refusal,
    sale,
    agreementId,
    accountingInvoiceId,
    pay: (amount: number) => post<RecordOf<'sales_payment'>>('sales-payments', { agreementId, amount }),
    move: (recordType: string, recordId: string, status: string) =>
      post('records/transition', { recordType, recordId, status }),
    /** The status, the balance, the late fees, what the invoice has open, and the unit's status. */
    standing() {
      // Read anew on each call, so the same sale can be compared before and after a step.
      const { status, position } = current(context, agreementId);
      return [
        status,
        position.balance,
        position.penaltyOutstanding,
        documents.get(context, accountingInvoiceId).outstandingAmount,
        units.get(context, salesVehicleId).status,
      ];
    },
  };
}

it('keeps the contract and its invoice in step through a payment and its reversal', async () => {
  const { api, post, pay, refusal, sale, standing, accountingInvoiceId } = await sell();
  // The late fee is 5% of 250,000, so 12,500. It stands beside the balance and isn't part of the
  // 3,000,000 on the invoice.
  expect(standing()).toEqual(['in_arrears', 3_000_000, 12_500, 3_000_000, 'sold_contract']);
  // Covers the first instalment and its fee exactly: 250,000 + 12,500. The allocation names just
  // the instalment's share, and the balance falls by that share alone.
  const { paymentId, allocations } = await pay(262_500);
  expect(allocations).toEqual([{ installmentNo: 1, amount: 250_000 }]);
  expect(standing()).toEqual(['active', 2_750_000, 0, 2_750_000, 'sold_contract']);
  expect(await refusal('sales-payments/update', { paymentId, amount: 1 })).toBe('already_booked');
  await post('sales-payments/reverse', { paymentId, reason: 'Wrong buyer' });
  // With the payment gone the first instalment is late again, so the fee returns with the balance.
  expect(standing()).toEqual(['in_arrears', 3_000_000, 12_500, 3_000_000, 'sold_contract']);

  // The unit is still sold under the first contract, so the same sale can't be entered twice.
  expect(await refusal('sales-agreements', sale)).toBe('vehicle_not_available');
  expect((await api.send('DELETE', `/api/accounting/invoices/${accountingInvoiceId}`)).ok).toBe(false);
});

it("corrects a buyer's name on the invoice and in Accounting, where they are known from this sale alone", async () => {
  const { api, context, post, agreementId, accountingInvoiceId } = await sell({ customerName: 'Juma Aly' });
  const rename = async (customerName: string) => {
    await post('sales-agreements/update', { agreementId, customerName });
    const { customerId, customerName: billed } = documents.get(context, accountingInvoiceId);
    return [billed, customers.find(context, customerId)?.displayName];
  };
  expect(await rename('Juma Ally')).toEqual(['Juma Ally', 'Juma Ally']);
  const { customerId } = documents.get(context, accountingInvoiceId);
  const lines = [{ description: 'Helmet', quantity: 1, unitPrice: 40_000 }];
  // A second invoice makes the customer known outside this sale. From here on a corrected name
  // changes the sale's invoice but not the customer in Accounting.
  await api.post('/api/accounting/invoices', { customerId, customerName: 'Juma Ally', lines });
  expect(await rename('Juma A. Ally')).toEqual(['Juma A. Ally', 'Juma Ally']);
});

it('a sale that was typed under another customer’s name by a slip is not his once the name is corrected', async () => {
  // Without a phone number there is only the name to tell the buyer by.
  const { api, context, post, agreementId, accountingInvoiceId } = await sell({ customerPhone: '' });
  const helmet = { customerName: 'Juma Ally', lines: [{ description: 'Helmet', quantity: 1, unitPrice: 40_000 }] };
  await api.post('/api/accounting/invoices', helmet);
  const buyer = () => customers.find(context, documents.get(context, accountingInvoiceId).customerId)?.displayName;
  // Goes away from the shared name, back to it and away again, as each step has to move the
  // invoice to the customer of that name.
  for (const customerName of ['Jumanne Ally', 'Juma Ally', 'Jumanne Ally']) {
    await post('sales-agreements/update', { agreementId, customerName });
    expect(buyer()).toBe(customerName);
  }
  // Only the helmet's invoice may remain under the other customer's name.
  expect(documents.list(context, { customerName: 'Juma Ally' })).toHaveLength(1);
});

it('a sale to a regular customer who was misspelt is theirs once the name is corrected', async () => {
  const { api, context, post, agreementId, accountingInvoiceId } = await sell({ customerName: 'Juma Aly' });
  // The same phone number as the sale's, written in its international form, so the match can't
  // depend on how it was typed.
  const regular = { displayName: 'Juma Ally', phone: '+255 754 902 118' };
  const { customerId } = await api.post<{ customerId: string }>('/api/accounting/customers', regular);
  await post('sales-agreements/update', { agreementId, customerName: 'Juma Ally' });
  expect(documents.get(context, accountingInvoiceId).customerId).toBe(customerId);
});

it('reschedules what is unpaid, keeps the late fee, and invoices the extra charge', async () => {
  const { context, post, pay, standing, agreementId } = await sell();
  // Leaves 10,000 of the 12,500 fee. The 110,000 paid next covers that and puts 100,000 towards
  // the first instalment.
  await post('sales-agreements/waive-penalty', { agreementId, amount: 2500, reason: 'First time' });
  await pay(110_000);
  await post('sales-agreements/reschedule', {
    agreementId,
    frequency: 'weekly',
    installmentCount: 3,
    extraCharge: 100_000,
    reason: 'Asked',
  });
  // The 100,000 already paid stays as a line of its own. The unpaid 2,900,000 and the extra
  // 100,000 make 3,000,000, split over three weeks.
  expect(current(context, agreementId).schedule.map(({ amount }) => amount)).toEqual([
    100_000, 1_000_000, 1_000_000, 1_000_000,
  ]);
  expect(standing()).toEqual(['active', 3_000_000, 0, 3_000_000, 'sold_contract']);
});

it('releases ownership only when nothing is owed, late fees included', async () => {
  const { post, pay, refusal, standing, agreementId } = await sell();
  const transfer = { agreementId, plateNumber: 'MC 100 EAA' };
  await pay(3_000_000);
  // 3,000,000 equals the balance but not the fee, so 12,500 is still owed and the transfer is
  // refused.
  expect(await refusal('sales-agreements/transfer-ownership', transfer)).toBe('balance_outstanding');
  // One shilling more than what is owed.
  expect(await refusal('sales-payments', { agreementId, amount: 12_501 })).toBe('amount_exceeds_balance');
  await pay(12_500);
  await post('sales-agreements/transfer-ownership', transfer);
  expect(standing().slice(1)).toEqual([0, 0, 0, 'transferred']);
});

it('credits the balance and frees the unit on repossession, and undoes both when it is redeemed', async () => {
  const { post, move, standing, agreementId } = await sell();
  const { repossessionId } = await post<RecordOf<'repossession'>>('repossessions', { agreementId });
  await move('repossession', repossessionId, 'repossessed');
  expect(standing()).toEqual(['repossessed', 0, 0, 0, 'repossessed']);
  await move('repossession', repossessionId, 'redeemed');
  // Redeeming restores the late fee as well, since the first instalment is still overdue.
  expect(standing()).toEqual(['in_arrears', 3_000_000, 12_500, 3_000_000, 'sold_contract']);
});

it('leaves the receipts of a cancelled sale on their days, and pays another contract of the buyer from them', async () => {
  const { api, context, post, move, pay, refusal, sale, agreementId, accountingInvoiceId } = await sell();
  await pay(262_500);
  const before = documents.get(context, accountingInvoiceId).payments;
  await move('sales_agreement', agreementId, 'cancelled');
  const invoice = documents.get(context, accountingInvoiceId);
  expect(invoice.payments).toEqual(before);
  // The whole total is credited, not just the unpaid part, so the money received is now held for
  // the buyer.
  expect(invoice.creditedAmount).toBe(invoice.totalAmount);

  // Sells the same unit again, which works only because the cancellation freed it. No deposit is
  // paid now, so whatever is paid on this contract comes from the held money.
  const again = await post<RecordOf<'sales_agreement'>>('sales-agreements', {
    ...sale,
    depositPaidNow: 0,
    handoverDate: today(),
  });
  const payment = { agreementId: again.agreementId, fromAgreementId: agreementId };
  const paid = roundMoney(sumBy(before, ({ amount }) => amount));
  expect(await refusal('sales-payments', { ...payment, amount: paid + 1 })).toBe('more_than_held');
  // Uses all but 50,000 from the fleet side. The rest is paid through Accounting below, and both
  // the invoice and the contract must then show the full sum.
  await post('sales-payments', { ...payment, amount: paid - 50_000 });
  const { accountingInvoiceId: invoiceId = '' } = again;
  const [note] = documents.list(context, { documentType: 'credit_note' });
  const rest = note && useOfHeld(note, { amount: 50_000, day: today() });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { ...rest });
  expect(documents.get(context, invoiceId).paidAmount).toBe(paid);
  expect(current(context, again.agreementId).position.totalPaid).toBe(paid);
});

it('voids the invoice of a cancelled sale that took no money, and settles a cash sale at once', async () => {
  const unpaid = await sell({ depositPaidNow: 0 });
  await unpaid.move('sales_agreement', unpaid.agreementId, 'cancelled');
  expect(unpaid.standing()).toEqual(['cancelled', 0, 0, 0, 'in_stock']);
  // TRA keeps the receipt of the next one.
  const filed = await sell({ depositPaidNow: 0 });
  // Set directly in the store, to stand for an invoice that has been filed. It has to be credited
  // instead of voided, hence the counts 0 and 1 below.
  documents.update(filed.context, filed.accountingInvoiceId, { fiscalizationStatus: 'submitted' });
  await filed.move('sales_agreement', filed.agreementId, 'cancelled');
  expect(filed.standing()).toEqual(['cancelled', 0, 0, 0, 'in_stock']);
  expect([unpaid, filed].map(({ context }) => documents.count(context, { documentType: 'credit_note' }))).toEqual([
    0, 1,
  ]);
  expect((await sell({ saleType: 'cash', depositPaidNow: undefined })).standing()).toEqual([
    'completed',
    0,
    0,
    0,
    'sold_cash',
  ]);
});

it('reminds an overdue buyer a week after the last time, whatever was paid meanwhile', async () => {
  // After 70 days two monthly instalments are due, so paying 262,500 for the first leaves the
  // buyer overdue.
  const { context, pay, runDueWork } = await sell({ handoverDate: addDays(today(), -70) }, { smsOverdueEnabled: true });
  // Counts all messages so far, not those of one day, and depends on the calls being made in order
  // of days.
  const sentIn = (days: number) => {
    runDueWork(`${addDays(today(), days)}T09:00+03:00`);
    return reminders.count(context, { channel: 'sms' });
  };
  expect(sentIn(0)).toBe(1);
  await pay(262_500);
  // Nothing new on day 0 or day 6; the second message goes out on day 7, a full week after the
  // first.
  expect([0, 6, 7].map(sentIn)).toEqual([1, 1, 2]);
});

it('sends only the messages that are switched on, once each', async () => {
  const { context, runDueWork } = await sell(
    {},
    { smsOverdueEnabled: true, smsOverdueText: '{name}: {amount} {unknown}' },
  );
  runDueWork();
  // The second run has to find that the message was already sent.
  runDueWork();
  // The amount is instalment plus fee, 250,000 + 12,500. A placeholder that isn't known stays in
  // the text as typed.
  expect(reminders.list(context, { channel: 'sms' }).map(({ body }) => body)).toEqual([
    'Juma Ally: TSh 262,500 {unknown}',
  ]);
});
