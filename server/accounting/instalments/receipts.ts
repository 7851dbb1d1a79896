import { isCalledOff, isOpen } from '#contract/accounting/instalment-rules.ts';
import type { ContractPayment, ReceiptInput } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { requireOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { syncReceipts } from './contract-books.ts';
import { auditContract, contracts, decline, receipts, type StoredContract } from './instalment-records.ts';
import { lateFeeShare, postedReceipts, splitReceipt, withPosition } from './position.ts';

/** A reversed or back-dated receipt moves the later ones along the schedule. Their late fees stay as booked. */
function recalculate(context: MemberContext, contract: StoredContract): void {
  const posted = postedReceipts(context, contract);
  for (const [index, receipt] of posted.entries()) {
    receipts.update(context, receipt.paymentId, splitReceipt(contract, posted.slice(0, index), receipt));
  }
  syncReceipts(context, contract);
}

export function receivePayment(context: MemberContext, contract: StoredContract, input: ReceiptInput): ContractPayment {
  const paidAt = input.paidAt || today();
  if (!isOpen(withPosition(context, contract))) decline('contract_closed', 409);
  if (input.amount <= 0) decline('amount_required');
  if (paidAt < contract.agreementDate || paidAt > today()) decline('payment_date_invalid');
  requireOpenDay(context, paidAt);

  const earlier = postedReceipts(context, contract);
  const penaltyAmount = lateFeeShare(contract, earlier, input.amount, paidAt);
  const paid = { ...input, paidAt, penaltyAmount };
  const { contractId, contractNumber, customerName, title, currency, branchId } = contract;
  const { paymentId } = receipts.insert(context, {
    ...paid,
    ...splitReceipt(contract, earlier, paid),
    receiptNumber: nextNumber(context, 'CSR-', 5),
    contractId,
    contractNumber,
    customerName,
    title,
    currency,
    branchId,
    status: 'posted',
    receivedByName: context.member.fullName,
  });
  recalculate(context, contract);
  auditContract(context, contract, 'paid');
  return receipts.get(context, paymentId);
}

export function reverseReceipt(context: MemberContext, receipt: ContractPayment, reason = ''): ContractPayment {
  const contract = contracts.get(context, receipt.contractId);
  if (receipt.status === 'reversed') decline('payment_already_reversed', 409);
  if (isCalledOff(contract)) decline('contract_closed', 409);
  receipts.update(context, receipt.paymentId, { status: 'reversed', reversalReason: reason });
  recalculate(context, contract);
  auditContract(context, contract, 'receipt reversed');
  return receipts.get(context, receipt.paymentId);
}
