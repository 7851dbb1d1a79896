/*
 * Takes a vehicle sale from its quote to its end. `priceSale` checks a new contract and returns
 * the terms to store, and `openSale` then invoices the stored contract and receives the money paid
 * down. Rescheduling, waiving a fee and releasing ownership each write their change first and then
 * call `followPosition`, which works out the contract and its unit again from what is stored.
 * Cancelling frees the unit itself instead. Late fees are never stored as a sum but figured from
 * the terms, so they are changed only through `lateFeeAdjustment`.
 */
import type { Quote } from '#contract/accounting/instalment-sale.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { SaleRequest } from '#contract/fleet/sales/sales-records.ts';
import type { Reschedule } from '#contract/fleet/sales/sales-requests.ts';
import { isForSale, isLive, isPaidOff, salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { customerIdOf } from '#server/accounting/instalments/contract-lifecycle.ts';
import { decline } from '#server/accounting/instalments/instalment-records.ts';
import { lateFeesCharged } from '#server/accounting/instalments/position.ts';
import { quoteSale } from '#server/accounting/instalments/quote.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { logActivity, recordsOf, settingValue } from '../fleet-store.ts';
import { createRecord } from '../register.ts';
import { tellBuyer } from './buyer-sms.ts';
import {
  creditWholeSale,
  invoiceNewSchedule,
  raiseSaleInvoice,
  requireBooksInStep,
  voidSaleInvoice,
} from './sale-books.ts';
import { type Agreement, agreements, type CurrentAgreement, postedPayments, termsOf, units } from './sale-position.ts';
import { followPosition } from './sale-receipts.ts';

export function noteOnAgreement(
  context: TenantContext,
  { agreementId }: Agreement,
  eventName: string,
  summary: string,
): void {
  logActivity(context, { recordType: 'sales_agreement', recordId: agreementId }, eventName, summary);
}

/** All of a cash sale is due at once, as a deposit is. */
function cashQuote(price: number, day: string): Quote {
  const prices = {
    cashPrice: price,
    contractPrice: price,
    depositAmount: price,
    totalPayable: price,
    totalCharge: 0,
    processingFee: 0,
  };
  const noInstalments = {
    installmentCount: 0,
    installmentAmount: 0,
    firstDueDate: day,
    lastDueDate: day,
    schedule: [],
  };
  return { currency: BASE_CURRENCY, frequency: 'monthly', ...prices, ...noInstalments };
}

/** The preview and the save both come here. The least deposit is the unit's own, else the plan's, else the company's. */
export function quoteVehicleSale(context: TenantContext, sale: SaleRequest): Quote {
  const unit = units.get(context, sale.salesVehicleId);
  // A price of 0 counts as not entered and falls back to the unit's own.
  const cashPrice = sale.cashPrice || unit.cashPrice;
  if (!cashPrice) refuse(400, 'cash_price_required', ['Enter the cash price.', 'Weka bei ya taslimu.']);
  const agreementDate = sale.handoverDate || today();
  // The agreed price wins over the cash price here, and the deposit and plan rules below do not
  // apply.
  if (sale.saleType === 'cash') return cashQuote(sale.contractPrice || cashPrice, agreementDate);

  const { frequency = 'monthly', pricingMethod = 'fixed_price', depositAmount = 0 } = sale;
  const plan = recordsOf('installment_plan').find(context, sale.planId);
  // A plan may set 0 percent and be obeyed, whereas a minimum amount of 0 on the unit counts as
  // not set.
  const percent = plan?.minimumDepositPercent ?? settingValue(context, 'sales', 'minimumDepositPercent', 20);
  // At 20 percent a cash price of 10,000,000 asks for 2,000,000, unless the unit names its own
  // sum.
  if (depositAmount < (unit.minimumDepositAmount || Math.round((cashPrice * percent) / 100))) {
    refuse(400, 'deposit_below_minimum', [
      'The deposit is below the minimum for this vehicle.',
      'Malipo ya awali yako chini ya kima cha chini cha gari hili.',
    ]);
  }
  // Without a charge for time, the contract price is fixed at the cash price, so the invoice's
  // price difference comes to 0.
  const pricing =
    pricingMethod === 'none'
      ? ({ pricingMethod: 'fixed_price', contractPrice: cashPrice } as const)
      : { pricingMethod };
  // `pricing` is spread after `sale`, so that it overrides the method and price sent with the
  // request.
  return quoteSale({ ...sale, ...pricing, frequency, agreementDate }, cashPrice, {});
}

/** The late-payment terms are those in force at signing: a later change of the settings leaves them alone. */
export function priceSale(context: TenantContext, sale: Agreement): Partial<Agreement> {
  const { customerName = '', saleType, handoverDate = today() } = sale;
  const unit = units.get(context, sale.salesVehicleId);
  if (!isForSale(unit))
    refuse(409, 'vehicle_not_available', ['This vehicle is not in stock.', 'Gari hili halipo kwenye stoki.']);
  if (handoverDate > today())
    refuse(400, 'handover_date_invalid', [
      'The sale cannot be dated after today.',
      'Mauzo hayawezi kuwa na tarehe baada ya leo.',
    ]);
  if (saleType === 'contract' && !sale.guarantorName && settingValue(context, 'sales', 'requireGuarantor', false))
    decline('guarantor_required');
  // The instalments and the schedule that are stored come from this quote, whatever figures the
  // contract already carried.
  const { cashPrice, contractPrice, depositAmount, installmentCount, installmentAmount, frequency, schedule } =
    quoteVehicleSale(context, sale);
  // Unless stated otherwise, a cash sale is paid in full at once and a contract sale has nothing
  // paid yet.
  const depositPaidNow = sale.depositPaidNow ?? (saleType === 'cash' ? contractPrice : 0);
  // Checked against the quoted deposit. Of 2,000,000 due, 1,500,000 may be paid now and the rest
  // stays outstanding, but 2,500,000 is declined.
  if (depositPaidNow > depositAmount) decline('paid_now_exceeds_deposit');
  return {
    cashPrice,
    contractPrice,
    depositAmount,
    depositPaidNow,
    installmentCount,
    installmentAmount,
    frequency,
    schedule,
    handoverDate,
    customerId: customerIdOf(context, sale, customerName),
    vehicleLabel: salesVehicleTitle(unit),
    lateFeePercent: settingValue(context, 'sales', 'lateFeePercent', 0),
    lateFeeGraceDays: settingValue(context, 'sales', 'lateFeeGraceDays', 3),
    defaultAfterDays: settingValue(context, 'sales', 'defaultAfterDays', 90),
  };
}

export function openSale(context: TenantContext, sale: Agreement): void {
  const {
    agreementId,
    depositPaidNow: amount = 0,
    depositMethod: method,
    depositReference: reference,
    handoverDate: paidAt,
  } = sale;
  // The invoice comes first because the deposit's receipt is posted against it.
  raiseSaleInvoice(context, sale);
  // Ties the unit to this contract, which also happens when no money is paid down.
  const opened = followPosition(context, agreementId);
  const [first] = opened.schedule;
  // With no instalment to announce, as in a cash sale, there is no welcome text.
  if (first) tellBuyer(context, 'smsWelcome', opened, { amount: first.amount, date: first.dueDate });
  // The deposit becomes an ordinary payment record, dated on the handover day. With nothing paid,
  // there is no receipt.
  if (amount > 0)
    createRecord(context, 'sales_payment', { agreementId, amount, method: method ?? 'cash', reference, paidAt });
}

/** What was paid came in on its day, so it stays there: the invoice is credited, and the money is held for the buyer. */
export function cancelSale(context: TenantContext, agreement: Agreement): void {
  if (agreement.ownershipTransferredAt)
    refuse(409, 'ownership_released', [
      'The vehicle belongs to the buyer now. Buy it back as a new one in stock.',
      'Gari sasa ni mali ya mnunuzi. Linunue tena kama gari jipya kwenye stoki.',
    ]);
  // The credit turns the money received into a sum held for the buyer, so each receipt must be in
  // the books before it.
  requireBooksInStep(context, agreement);
  // Reversed receipts do not count: a sale whose only receipt was reversed took no money, and its
  // invoice is voided where that is still possible.
  if (postedPayments(context, agreement.agreementId).length > 0) creditWholeSale(context, agreement);
  else voidSaleInvoice(context, agreement);
  // Written directly, since `followPosition` would tie the unit to this contract again.
  units.update(context, agreement.salesVehicleId, { status: 'in_stock', currentAgreementId: undefined });
}

/** What was paid stays where it is: of a line of 250,000 with 100,000 paid, a paid line of 100,000 remains. */
export function reschedule(
  context: TenantContext,
  agreement: CurrentAgreement,
  { extraCharge = 0, reason, ...request }: Reschedule,
): void {
  const { agreementId, position, contractPrice = 0, depositAmount = 0, skipSundays } = agreement;
  if (!isLive(agreement) || position.balance === 0) decline('contract_closed', 409);
  // The whole price still owed is spread anew with the charge on top: a balance of 150,000 and a
  // charge of 10,000 make 160,000. Late fees are not part of it.
  const spread = quoteSale(
    { ...request, skipSundays, pricingMethod: 'fixed_price' },
    roundMoney(position.balance + extraCharge),
    {},
  );
  const kept = agreement.schedule
    .filter((line) => line.paidAmount > 0)
    .map(({ dueDate, paidAmount }) => ({ dueDate, amount: paidAmount }));
  // The unpaid part of the deposit is already in the balance that was spread, so it leaves the
  // deposit, or it would be owed twice. Of a deposit of 500,000 with 400,000 paid, 400,000 remains
  // and 100,000 moves into the new lines. Kept lines come first, and all are numbered again from
  // 1.
  const changes = {
    frequency: request.frequency,
    intervalDays: request.intervalDays,
    installmentCount: kept.length + spread.installmentCount,
    installmentAmount: spread.installmentAmount,
    contractPrice: roundMoney(contractPrice + extraCharge),
    depositAmount: roundMoney(depositAmount - (position.depositOutstanding ?? 0)),
    schedule: [...kept, ...spread.schedule].map(({ dueDate, amount }, index) => ({
      installmentNo: index + 1,
      dueDate,
      amount,
    })),
  };
  const paid = postedPayments(context, agreementId);
  const feesUnder = (terms: Agreement) => lateFeesCharged(termsOf(terms), paid, today());
  // New due dates would otherwise rewrite the late fees already charged. If the old schedule gives
  // 30,000 to date and the new one 5,000, the adjustment grows by 25,000 and the buyer owes the
  // same fees as before.
  const lateFeeAdjustment =
    (agreement.lateFeeAdjustment ?? 0) + feesUnder(agreement) - feesUnder({ ...agreement, ...changes });
  // The contract is stored before its invoice is changed, because the document listener in
  // sale-receipts.ts compares the invoice's total with the stored contract price.
  invoiceNewSchedule(context, agreements.update(context, agreementId, { ...changes, lateFeeAdjustment }), extraCharge);
  followPosition(context, agreementId);
  noteOnAgreement(context, agreement, 'rescheduled', `Rescheduled: ${reason}`);
}

export function waiveLateFee(
  context: TenantContext,
  agreement: CurrentAgreement,
  amount: number,
  reason: string,
): void {
  if (amount > agreement.position.penaltyOutstanding)
    refuse(400, 'waiver_exceeds_fees', [
      'That is more than the late fees outstanding.',
      'Ni zaidi ya ada za kuchelewa zinazodaiwa.',
    ]);
  // The waiver lowers the adjustment, which may go below zero: from 0, waiving 10,000 leaves
  // -10,000. Earlier waivers and reschedulings stay counted in it.
  agreements.update(context, agreement.agreementId, { lateFeeAdjustment: (agreement.lateFeeAdjustment ?? 0) - amount });
  followPosition(context, agreement.agreementId);
  noteOnAgreement(
    context,
    agreement,
    'waived',
    inBoth([
      `Late fee of ${amount.toLocaleString('en-US')} waived: ${reason}`,
      `Ada ya kuchelewa ya ${amount.toLocaleString('en-US')} imesamehewa: ${reason}`,
    ]),
  );
}

export function releaseOwnership(context: TenantContext, agreement: CurrentAgreement, plateNumber: string): void {
  if (!isPaidOff(agreement))
    refuse(409, 'balance_outstanding', [
      'Ownership is released only when nothing is owed.',
      'Umiliki huhamishwa pale tu ambapo hakuna deni.',
    ]);
  // Asking again changes nothing, so the first date of transfer stands and no second note is
  // logged.
  if (agreement.ownershipTransferredAt) return;
  // Stored before `followPosition` runs below, which reads the contract again and marks the unit
  // as transferred because of this date.
  agreements.update(context, agreement.agreementId, { ownershipTransferredAt: now().toISOString() });
  // An empty plate number leaves the unit's own in place.
  units.update(context, agreement.salesVehicleId, {
    logbookStatus: 'released_to_buyer',
    ...(plateNumber && { plateNumber }),
  });
  followPosition(context, agreement.agreementId);
  noteOnAgreement(
    context,
    agreement,
    'transferred',
    inBoth(['Ownership released to the buyer', 'Umiliki umehamishwa kwa mnunuzi']),
  );
}
