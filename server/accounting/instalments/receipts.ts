/*
 * Takes in and reverses payments on a contract, and keeps the remaining receipts, their late fees
 * and the books in step. Both paths note the posted receipts as they stood, change one, and then
 * have the rest recalculated against that earlier list. Changes also arrive from the other side: a
 * listener on the contract's documents records held money used on its invoice as a receipt, and
 * declines a change that the contract does not account for.
 */
import { isCalledOff, isOpen } from '#contract/accounting/instalment-rules.ts';
import type { ContractPayment, ReceiptInput } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { requireOpenDay } from '#server/ledger/transaction-lock.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { followDocumentsOf } from '../documents/keep-books.ts';
import { SOURCE_MODULE, syncReceipts } from './contract-books.ts';
import { auditContract, contracts, decline, receipts, type StoredContract } from './instalment-records.ts';
import { changedFees, lateFeeShare, postedReceipts, splitReceipt, withPosition } from './position.ts';
import { bookFeesAgain, followsContract, usesOfHeld } from './receipt-postings.ts';

/** A reversed or back-dated receipt moves the later ones along the schedule. */
function allocate(context: TenantContext, contract: StoredContract): void {
  // Each receipt is split as if only those before it in this list had been paid, so the order of
  // the list decides who covers which instalment.
  const posted = postedReceipts(context, contract);
  for (const [index, receipt] of posted.entries()) {
    receipts.update(context, receipt.paymentId, splitReceipt(contract, posted.slice(0, index), receipt));
  }
}

/**
 * `before` must be read ahead of the change to the receipts, or there would be no old fees to
 * compare with.
 */
function recalculate(context: MemberContext, contract: StoredContract, before: readonly ContractPayment[]): void {
  allocate(context, contract);
  syncReceipts(context, contract);
  // Read again after the sync, because `bookFeesAgain` looks at `accountingSync` to tell whether a
  // receipt must be taken out of the books and posted anew.
  const posted = postedReceipts(context, contract);
  const fees = changedFees(contract, before, posted);
  if (fees.size === 0) return;
  bookFeesAgain(context, contract.accountingInvoiceId, posted, fees, (paymentId, change) =>
    receipts.update(context, paymentId, change),
  );
  // A changed fee leaves a different share of the payment for the price, so the first splits no
  // longer hold.
  allocate(context, contract);
}

type NewReceipt = Pick<ContractPayment, 'amount' | 'method' | 'paidAt' | 'penaltyAmount'> & Partial<ContractPayment>;

/**
 * Held money arrives with its own `paymentId` and is marked as posted already, so a later sync
 * does not book it twice. The split is worked out before the insert, while the new receipt is not
 * yet among the earlier ones, and it overrides the same fields in `received`.
 */
function insertReceipt(context: TenantContext, contract: StoredContract, received: NewReceipt): string {
  const { contractId, contractNumber, customerName, title, currency, branchId } = contract;
  const { paymentId } = receipts.insert(context, {
    ...received,
    ...splitReceipt(contract, postedReceipts(context, contract), received),
    receiptNumber: nextNumber(context, 'CSR-', 5),
    contractId,
    contractNumber,
    customerName,
    title,
    currency,
    branchId,
    status: 'posted',
    receivedByName: members.find(context, context.userId)?.fullName ?? '',
  });
  return paymentId;
}

export function receivePayment(context: MemberContext, contract: StoredContract, input: ReceiptInput): ContractPayment {
  const paidAt = input.paidAt || today();
  if (!isOpen(withPosition(context, contract))) decline('contract_closed', 409);
  if (input.amount <= 0) decline('amount_required');
  if (paidAt < contract.agreementDate || paidAt > today()) decline('payment_date_invalid');
  requireOpenDay(context, paidAt);

  const earlier = postedReceipts(context, contract);
  // The fee is taken from the receipts that stood before this one, so it must be worked out before
  // the insert.
  const penaltyAmount = lateFeeShare(contract, earlier, input.amount, paidAt);
  const paymentId = insertReceipt(context, contract, { ...input, paidAt, penaltyAmount });
  recalculate(context, contract, earlier);
  auditContract(context, contract, 'paid');
  // Recalculating may have changed the split, the fee or the booking since the insert, so the
  // stored receipt is read afresh.
  return receipts.get(context, paymentId);
}

export function reverseReceipt(context: MemberContext, receipt: ContractPayment, reason = ''): ContractPayment {
  const contract = contracts.get(context, receipt.contractId);
  if (receipt.status === 'reversed') decline('payment_already_reversed', 409);
  if (isCalledOff(contract)) decline('contract_closed', 409);
  const before = postedReceipts(context, contract);
  // The new status puts the receipt out of step with the books if it was posted there, which is
  // what makes the sync take it out.
  receipts.update(context, receipt.paymentId, { status: 'reversed', reversalReason: reason });
  recalculate(context, contract, before);
  auditContract(context, contract, 'receipt reversed');
  return receipts.get(context, receipt.paymentId);
}

// The contract leads: its documents cannot be paid, credited, repriced, voided or deleted behind its back.
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const contract = contracts.find(context, before.sourceRecordId);
  if (!contract) return;
  for (const used of after.documentType === 'invoice' ? usesOfHeld(context, before, after) : []) {
    // A receipt of the contract that was paid from held money reaches the invoice under its own
    // id, and must not be recorded a second time.
    if (receipts.find(context, used.paymentId)) continue;
    insertReceipt(context, contract, used);
    allocate(context, contract);
  }
  // Listed after the inserts, so that held money just recorded matches the payments on the invoice
  // in `followsContract`.
  const received = receipts.list(context, { contractId: contract.contractId });
  const wasPaid = received.some(({ status }) => status === 'posted');
  // Passing the old total means that no change of total is accepted. A cancelled contract with a
  // posted receipt may have its invoice credited, but the invoice must stay in force; without one,
  // the invoice must no longer be in force.
  const follows = followsContract(before, after, {
    totalAmount: before.totalAmount,
    receipts: received,
    isCredited: contract.status === 'returned' || (contract.status === 'cancelled' && wasPaid),
    isCancelled: contract.status === 'cancelled' && !wasPaid,
  });
  if (!follows) decline('invoice_follows_contract', 409);
});
