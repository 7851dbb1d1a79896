import { isOpen } from '#contract/accounting/instalment-rules.ts';
import type { ContractInput, ContractItem, Quote, ReasonInput } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { roundMoney } from '#contract/money.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { customers, customerWhomStaffNamed, customerWhoTyped } from '../parties/party-books.ts';
import { adoptTypedCustomers } from '../parties/typed-customers.ts';
import { creditBalance, creditWholeContract, raiseInvoice, voidInvoice } from './contract-books.ts';
import {
  auditContract,
  contracts,
  decline,
  instalmentSettings,
  plans,
  receipts,
  type StoredContract,
} from './instalment-records.ts';
import { postedReceipts, withPosition } from './position.ts';
import { quoteContract } from './quote.ts';
import { isOutOfStep } from './receipt-postings.ts';
import { receivePayment } from './receipts.ts';

const VEHICLE = /\b(cars?|vehicles?|motor ?(cycle|bike)s?|trucks?|lorry|gari|pikipiki|boda ?boda|bajaji?|guta)\b/i;

const looksLikeVehicle = (item: ContractItem) => !item.notAVehicle && VEHICLE.test(item.description);

/** The plan's own rules hold where it has them, and the company's otherwise. */
export function quoteFor(context: MemberContext, input: ContractInput): Quote {
  const { minimumDepositPercent } = instalmentSettings.read(context);
  return quoteContract(input, { minimumDepositPercent, ...(input.planId && plans.get(context, input.planId)) });
}

/**
 * A buyer who is not yet a customer becomes one, so that the invoice shows on a customer's statement. Staff who know no
 * phone number or e-mail address mean the customer of that name.
 */
export function customerIdOf(
  context: TenantContext,
  input: Pick<ContractInput, 'customerId' | 'customerPhone' | 'customerEmail' | 'customerAddress'>,
  displayName: string,
): string {
  const { customerPhone: phone, customerEmail: email, customerAddress: address } = input;
  const find = phone || email ? customerWhoTyped : customerWhomStaffNamed;
  const known = customers.find(context, input.customerId);
  if (known) return known.customerId;
  const buyer = find(context, { name: displayName, phone, email, address });
  adoptTypedCustomers(context, [buyer]);
  return buyer.customerId;
}

export function createContract(context: MemberContext, input: ContractInput): StoredContract {
  const { requireGuarantor, lateFeePercent, lateFeeGraceDays, defaultAfterDays } = instalmentSettings.read(context);
  const { customerName, items, depositPaidNow = 0 } = input;
  if (!customerName) decline('customer_name_required');
  if (requireGuarantor && !input.guarantorName) decline('guarantor_required');
  if (items.some(looksLikeVehicle)) decline('vehicles_are_sold_in_tarvolt');
  if (input.deliveryTerms === 'scheduled' && !input.deliveryDate) decline('delivery_date_required');
  const quote = quoteFor(context, input);
  if (depositPaidNow > roundMoney(quote.depositAmount + quote.processingFee)) decline('paid_now_exceeds_deposit');

  const signed = contracts.insert(context, {
    ...input,
    ...quote,
    contractNumber: nextNumber(context, 'CS-'),
    agreementDate: input.agreementDate || today(),
    customerId: customerIdOf(context, input, customerName),
    customerName,
    title: input.title || items.map((item) => item.description).join(', '),
    status: 'active',
    lateFeePercent,
    lateFeeGraceDays,
    defaultAfterDays,
    accountingInvoiceId: '',
    accountingInvoiceNumber: '',
  });
  const invoice = raiseInvoice(context, signed);
  const contract = contracts.update(context, signed.contractId, {
    accountingInvoiceId: invoice.invoiceId,
    accountingInvoiceNumber: invoice.referenceNumber,
  });
  auditContract(context, contract, 'created');
  if (depositPaidNow > 0) {
    const { depositMethod: method, depositReference: reference, agreementDate: paidAt } = contract;
    receivePayment(context, contract, { amount: depositPaidNow, method, reference, paidAt });
  }
  return contract;
}

/**
 * The seller keeps what was paid on a returned sale. On a cancelled one it is the buyer's, and since it came in on its
 * day, it stays there: the invoice is then credited rather than voided.
 */
export function callOffContract(
  context: MemberContext,
  contract: StoredContract,
  status: 'cancelled' | 'returned',
  { reason, restock = true }: ReasonInput,
): StoredContract {
  const { contractId } = contract;
  if (!isOpen(withPosition(context, contract))) decline('contract_closed', 409);
  if (receipts.list(context, { contractId }).some(isOutOfStep)) decline('books_out_of_step', 409);
  const closed = contracts.update(context, contractId, { status, closingReason: reason });
  if (status === 'cancelled' && postedReceipts(context, closed).length > 0) creditWholeContract(context, closed);
  else if (status === 'cancelled') voidInvoice(context, closed);
  else creditBalance(context, closed, restock);
  auditContract(context, closed, status);
  return closed;
}
