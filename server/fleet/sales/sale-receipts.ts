/*
 * Receives and reverses money on vehicle sales and makes the contract, the unit and the books
 * follow. `checkPayment` completes a new receipt, and `applyPayment` does the work after one is
 * posted or reversed: it splits the receipts along the schedule, posts them, corrects late fees
 * and saves the resulting status. The stored receipts are the common source, and the steps read
 * them anew since each may have changed them. The listener at the end covers the other direction,
 * when a sale's document is changed in Accounting.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { isPaidOff, takesPayments } from '#contract/fleet/sales/sales-rules.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { decline } from '#server/accounting/instalments/instalment-records.ts';
import { changedFees, lateFeeShare, splitReceipt } from '#server/accounting/instalments/position.ts';
import { bookFeesAgain, followsContract, usesOfHeld } from '#server/accounting/instalments/receipt-postings.ts';
import { requireOpenDay } from '#server/ledger/transaction-lock.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { logActivity } from '../fleet-store.ts';
import { isFixed } from '../record-invoices.ts';
import { changeRecord } from '../register.ts';
import { tellBuyer } from './buyer-sms.ts';
import { receiptsOf, SOURCE_MODULE, syncReceipts } from './sale-books.ts';
import {
  type Agreement,
  agreements,
  current,
  type CurrentAgreement,
  isCalledOff,
  payments,
  postedPayments,
  termsOf,
  units,
} from './sale-position.ts';

type Payment = RecordOf<'sales_payment'>;

/**
 * The first match wins: a transferred unit stays so whatever its contract's status, and a cash
 * sale shows as sold for cash whether or not it is paid yet.
 */
function unitStatus(agreement: CurrentAgreement): string {
  if (agreement.ownershipTransferredAt) return 'transferred';
  if (agreement.status === 'draft') return 'reserved';
  if (agreement.saleType === 'cash') return 'sold_cash';
  return isPaidOff(agreement) ? 'settled' : 'sold_contract';
}

/** The contract's stored status, and its unit's, follow from the receipts. */
export function followPosition(context: TenantContext, agreementId: string): CurrentAgreement {
  // Meant for a contract that holds its unit, since the unit is tied to it below in every case.
  // The status is worked out from stored records, so write any change before calling this.
  const agreement = current(context, agreementId);
  agreements.update(context, agreementId, { status: agreement.status });
  units.update(context, agreement.salesVehicleId, { status: unitStatus(agreement), currentAgreementId: agreementId });
  // The text has no name in its key, so later calls for the same paid-off contract do not send it
  // again.
  if (isPaidOff(agreement) && agreement.saleType !== 'cash') tellBuyer(context, 'smsCompleted', agreement);
  return agreement;
}

export function checkPayment(context: TenantContext, payment: Payment): Partial<Payment> {
  const agreement = current(context, payment.agreementId);
  const paidAt = payment.paidAt || today();
  if (!takesPayments(agreement)) decline('contract_closed', 409);
  // The handover day and today are both allowed. Anything earlier or later is declined.
  if (paidAt < (agreement.handoverDate ?? '') || paidAt > today()) decline('payment_date_invalid');
  requireOpenDay(context, paidAt);
  const paidBefore = postedPayments(context, agreement.agreementId);
  // How much of the amount goes to late fees depends on the receipts already posted and on the day
  // of payment, not on the day of entry.
  const penaltyAmount = lateFeeShare(termsOf(agreement), paidBefore, payment.amount, paidAt);
  if (payment.fromAgreementId && penaltyAmount > 0)
    refuse(409, 'late_fee_from_held', [
      'Waive or receive the late fee first: money from a cancelled contract pays only the price.',
      'Samehe au pokea kwanza ada ya kuchelewa: pesa za mkataba ulioghairiwa hulipa bei pekee.',
    ]);
  return {
    paidAt,
    status: 'posted',
    branchId: agreement.branchId,
    locationId: agreement.locationId,
    penaltyAmount,
    receivedByName: members.find(context, context.userId)?.fullName,
  };
}

/** A reversed or back-dated receipt moves the later ones along the schedule. */
function allocate(context: TenantContext, agreement: Agreement, from: string): void {
  const posted = postedPayments(context, agreement.agreementId);
  for (const [index, receipt] of posted.entries()) {
    // A receipt's split depends on those before it, so only receipts from the changed day on are
    // redone. With receipts on the 1st, 10th and 20th, reversing that of the 10th touches only the
    // 20th.
    if (receipt.paidAt >= from)
      payments.update(context, receipt.paymentId, splitReceipt(termsOf(agreement), posted.slice(0, index), receipt));
  }
}

/** The receipt was just posted or reversed, which may change the late fees of those after it. */
function refigureFees(context: TenantContext, agreement: Agreement, payment: Payment): void {
  const after = postedPayments(context, agreement.agreementId);
  const others = after.filter(({ paymentId }) => paymentId !== payment.paymentId);
  // The store already shows the result, so the state before is rebuilt: a reversed receipt is put
  // back in its place by date, and a newly posted one is left out.
  const before =
    payment.status === 'reversed'
      ? [...others, { penaltyAmount: 0, ...payment }].toSorted((one, other) => one.paidAt.localeCompare(other.paidAt))
      : others;
  const fees = changedFees(termsOf(agreement), before, after);
  if (fees.size === 0) return;
  const { accountingInvoiceId = '' } = agreement;
  bookFeesAgain(context, accountingInvoiceId, receiptsOf(context, agreement), fees, (paymentId, change) =>
    payments.update(context, paymentId, change),
  );
  // A changed fee leaves a different share for the price, so the split along the schedule is done
  // once more.
  allocate(context, agreement, payment.paidAt);
}

export function applyPayment(context: TenantContext, payment: Payment): void {
  const { agreementId, paymentId, receiptNumber, amount, paidAt, status } = payment;
  const agreement = agreements.get(context, agreementId);
  // `syncReceipts` posts the receipts as they are stored, so they are split first. Fees are
  // corrected last, as that books changed receipts again.
  allocate(context, agreement, paidAt);
  syncReceipts(context, agreement);
  refigureFees(context, agreement, payment);
  // The outcome of posting was written to the store, not to the `payment` passed in.
  const drawn = payments.get(context, paymentId).accountingSync;
  // Money drawn from a cancelled contract must really be held there, so a refusal by the books
  // refuses the receipt. An ordinary receipt may wait unposted, and `requireBooksInStep` stops a
  // later cancellation until it is in.
  if (payment.fromAgreementId && status === 'posted' && drawn?.status !== 'posted') {
    // What Accounting says names the sum that is held.
    const reason = drawn?.error ?? '';
    refuse(409, 'more_than_held', [
      `The cancelled contract holds less than this for the buyer, or it was somebody else’s. ${reason}`.trim(),
      `Mkataba ulioghairiwa una pesa pungufu ya hizi kwa mnunuzi huyu, au ulikuwa wa mtu mwingine. ${reason}`.trim(),
    ]);
  }
  logActivity(
    context,
    { recordType: 'sales_agreement', recordId: agreementId },
    'payment',
    inBoth([`Receipt ${receiptNumber} ${status}`, `Risiti ${receiptNumber} ${statusInSwahili(status ?? '')}`]),
  );
  const standing = followPosition(context, agreementId);
  // Keyed by the payment, so each receipt has its own text. Sent after `followPosition`, with a
  // balance that already counts this receipt.
  if (status === 'posted') tellBuyer(context, 'smsReceipt', standing, { name: paymentId, amount, date: paidAt });
}

export function reversePayment(context: TenantContext, payment: Payment, reversalReason: string): Payment {
  const agreement = agreements.get(context, payment.agreementId);
  if (payment.status === 'reversed') decline('payment_already_reversed', 409);
  // Once a contract is called off, its receipts are settled by the credit note: kept by the seller
  // or held for the buyer.
  if (isCalledOff(agreement)) decline('contract_closed', 409);
  if (agreement.ownershipTransferredAt)
    refuse(409, 'ownership_released', [
      'The vehicle is already the buyer’s, so its receipts stand.',
      'Gari limeshakuwa la mnunuzi, kwa hiyo risiti zake zinabaki.',
    ]);
  return changeRecord(context, 'sales_payment', payment.paymentId, { status: 'reversed', reversalReason });
}

// Gets a document of a vehicle sale as it was and as it is to be. Held money that was put towards
// the invoice becomes receipts on the contract, and any change that does not agree with the
// contract is refused.
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const agreement = agreements.find(context, before.sourceRecordId);
  if (!agreement) return;
  const isInvoice = after.documentType === 'invoice';
  for (const used of isInvoice ? usesOfHeld(context, before, after) : []) {
    // A receipt the contract already knows is passed over, so the same use of held money is not
    // entered twice.
    if (payments.find(context, used.paymentId)) continue;
    const { agreementId, branchId, locationId } = agreement;
    // The fields after `used` override it: held money is stored with the method cash, and
    // `isFromHeld` keeps the difference.
    payments.insert(context, {
      ...used,
      agreementId,
      branchId,
      locationId,
      isFromHeld: used.method === 'held',
      receiptNumber: nextNumber(context, 'VSR-'),
      method: used.method === 'held' ? 'cash' : used.method,
      status: 'posted',
      receivedByName: members.find(context, context.userId)?.fullName,
    });
    allocate(context, agreement, used.paidAt);
    followPosition(context, agreementId);
  }
  // Read after the loop, so that receipts just added are counted in the check.
  const receipts = receiptsOf(context, agreement);
  const invoice = documents.find(context, agreement.accountingInvoiceId);
  const isKept = invoice !== undefined && isInForce(invoice) && isFixed(context, invoice);
  // Mirrors how `cancelSale` chooses: a cancelled sale is credited if its invoice is fixed and
  // still in force or a receipt stands, and otherwise its invoice is voided. A repossessed one
  // always counts as credited.
  const isCredited =
    agreement.status === 'repossessed' ||
    (agreement.status === 'cancelled' && (isKept || receipts.some(({ status }) => status === 'posted')));
  // The invoice must keep the contract price as its total and may be cancelled only with an
  // uncredited, cancelled contract. Another document, such as the credit note, must keep its own
  // total and is cancelled just when the contract is no longer credited, as after a redemption.
  const follows = followsContract(before, after, {
    totalAmount: isInvoice ? (agreement.contractPrice ?? 0) : before.totalAmount,
    receipts,
    isCredited,
    isCancelled: isInvoice ? agreement.status === 'cancelled' && !isCredited : !isCredited,
  });
  if (!follows)
    refuse(409, 'invoice_follows_contract', [
      'This document belongs to a vehicle sale. Receive, reverse or cancel in Tarvolt 360.',
      'Hati hii ni ya mauzo ya gari. Pokea, futa au ghairi kwenye Tarvolt 360.',
    ]);
});
