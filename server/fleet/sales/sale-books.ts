/*
 * Keeps a vehicle sale's accounting documents in line with its contract: an invoice when the sale
 * opens, receipts posted against it, and a credit note when the sale is called off. The contract
 * holds the ids of its invoice and credit note, and later steps find the documents through them,
 * so `raiseSaleInvoice` has to come first. Credits are worked out from the invoice's own figures,
 * which are right only when the receipts are posted, and `requireBooksInStep` guards that.
 * Corrections of the buyer's name or phone are carried to the documents and, where it fits, to the
 * customer.
 */
import type { Customer } from '#contract/accounting/party.ts';
import { inBoth } from '#contract/both-languages.ts';
import { salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, shareOfDocument, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { chargeLines } from '#server/accounting/instalments/contract-books.ts';
import { customerIdOf } from '#server/accounting/instalments/contract-lifecycle.ts';
import { isOutOfStep, postReceipts } from '#server/accounting/instalments/receipt-postings.ts';
import { correctedName } from '#server/accounting/parties/corrected-client.ts';
import { contactKey, customers, customersNamed } from '#server/accounting/parties/party-books.ts';
import { isCompleted } from '#server/accounting/parties/typed-customers.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { linkRecord } from '../fleet-store.ts';
import { isFixed } from '../record-invoices.ts';
import { type Agreement, agreements, payments, units } from './sale-position.ts';

/**
 * Stamped on the documents raised here. The listener in sale-receipts.ts is registered under the
 * same value, so the two must stay equal.
 */
export const SOURCE_MODULE = 'vehicle_sales';

const invoiceOf = (context: TenantContext, agreement: Agreement) =>
  documents.get(context, agreement.accountingInvoiceId ?? '');

/**
 * Puts the payments in the form that the shared instalment postings take. Whatever is not posted
 * counts as reversed. For money moved from a cancelled contract, `advanceId` is that contract's
 * credit note, where the sum is held.
 */
export function receiptsOf(context: TenantContext, { agreementId, customerName = '' }: Agreement) {
  return payments.list(context, { agreementId }).map((payment) => ({
    ...payment,
    customerName,
    method: payment.method ?? 'cash',
    penaltyAmount: payment.penaltyAmount ?? 0,
    advanceId: agreements.find(context, payment.fromAgreementId)?.creditNoteId,
    status: payment.status === 'posted' ? ('posted' as const) : ('reversed' as const),
  }));
}

/**
 * The total equals the contract price, split in two: a cash price of 10,000,000 under a contract
 * price of 12,000,000 gives a vehicle line with VAT inside it and a separate charge of 2,000,000.
 * The invoice falls due with the last instalment, or on the handover day when there is no
 * schedule.
 */
export function raiseSaleInvoice(context: TenantContext, agreement: Agreement): void {
  const {
    agreementId,
    customerId,
    customerName,
    customerPhone,
    branchId,
    cashPrice = 0,
    contractPrice = 0,
  } = agreement;
  const unit = units.get(context, agreement.salesVehicleId);
  const description = [salesVehicleTitle(unit), unit.chassisNumber].filter(Boolean).join('\n');
  const invoice = createDocument(context, {
    customerId,
    customerName,
    customerPhone,
    branchId,
    status: 'sent',
    issueDate: agreement.handoverDate,
    dueDate: agreement.schedule?.at(-1)?.dueDate ?? agreement.handoverDate,
    orderNumber: agreement.agreementNumber,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: agreementId,
    lines: [
      ...chargeLines(description, cashPrice, ACCOUNT.sales).map((line) =>
        lineWithVatIncluded(line, vatRateOf(context)),
      ),
      ...chargeLines(
        inBoth(['Price difference for paying over time', 'Tofauti ya bei ya kulipa kidogo kidogo']),
        roundMoney(contractPrice - cashPrice),
        ACCOUNT.sales,
      ),
    ],
  });
  // Must be stored before any receipt is taken, since `syncReceipts` finds the invoice only
  // through this id.
  agreements.update(context, agreementId, {
    accountingInvoiceId: invoice.invoiceId,
    accountingInvoiceNumber: invoice.referenceNumber,
  });
  linkRecord(context, {
    recordType: 'sales_agreement',
    recordId: agreementId,
    targetModule: 'accounting',
    targetType: 'invoice',
    targetId: invoice.referenceNumber,
    status: 'linked',
  });
}

const detailsOf = ({ customerName: displayName, customerPhone: phone }: Agreement) => ({ displayName, phone });

/** Whether a sale was typed under the name of somebody else, whom Accounting knows, too. */
function wasSomebodyElse(context: TenantContext, sale: Agreement, former: string, isKnown: boolean): boolean {
  const { customerId, customerName = '', customerPhone } = sale;
  const customer = customers.find(context, customerId);
  // If the customer no longer bears the contract's former name, that name tells nothing about who
  // they are.
  if (!customer || !isSameName(customer.displayName, former)) return false;
  // Without the check for a phone, two customers who both lack one would look like the same
  // person.
  const isNamesake = ({ customerId: known, phone }: Customer) =>
    known !== customerId && Boolean(customerPhone) && contactKey(customerPhone) === contactKey(phone);
  // A regular customer who was misspelt, so that the sale had made another one with their phone number.
  if (customersNamed(context, customerName).some(isNamesake)) return true;
  // The same name, or one that only completes the former, is still the same person.
  if (isSameName(former, customerName) || isCompleted(former, customerName)) return false;
  // An unchanged phone number means a misspelt name, not another buyer. Otherwise the sale moves
  // when the old customer has other documents, or when the new name already belongs to a customer.
  const isReached = Boolean(customerPhone) && contactKey(customerPhone) === contactKey(customer.phone);
  return !isReached && (isKnown || customersNamed(context, customerName).length > 0);
}

/**
 * A buyer's name or phone that is corrected on the contract is corrected on its documents. It reaches the customer too,
 * unless Accounting knows them from elsewhere: then the documents go on to whom the new name means.
 */
export function followBuyer(context: TenantContext, sale: Agreement, before: Agreement): void {
  const { agreementId, customerId, customerName = '', customerPhone } = sale;
  if (customerName === before.customerName && customerPhone === before.customerPhone) return;
  const theirs = documents.list(context, { customerId });
  const own = theirs.filter(({ sourceRecordId }) => sourceRecordId === agreementId);
  // Any document that did not come from this contract makes the customer known: 5 documents, of
  // which 2 are the contract's, leave 3 from elsewhere.
  const isKnown = own.length < theirs.length;
  const isAnother = wasSomebodyElse(context, sale, before.customerName ?? '', isKnown);
  // The old customer's id is not passed on, so the right one is looked for by the new name and
  // phone alone.
  const rightId = isAnother ? customerIdOf(context, { customerPhone }, customerName) : customerId;
  // Every document moves to the right customer, but the name and phone written on it change only
  // where it is not fixed.
  for (const document of own)
    documents.update(context, document.invoiceId, {
      customerId: rightId,
      ...(!isFixed(context, document) && { customerName, customerPhone }),
    });
  if (isAnother) agreements.update(context, agreementId, { customerId: rightId });
  const customer = customers.find(context, customerId);
  // The customer is corrected only if their name still begins with the contract's former one, they
  // have no other documents, and the sale did not move away from them.
  if (!customer?.displayName.startsWith(before.customerName ?? '') || isKnown || isAnother) return;
  const displayName = correctedName(customer, detailsOf(before), detailsOf(sale));
  // A name that another customer bears is not given a second time. The phone is replaced only if
  // it was the one the contract had before, so a number entered elsewhere survives.
  const isTaken = customersNamed(context, displayName).some((known) => known.customerId !== customerId);
  customers.update(context, customer.customerId, {
    ...(!isTaken && { displayName }),
    ...(customer.phone === before.customerPhone && { phone: customerPhone }),
  });
}

/** Answers how many receipts the books still refuse. */
export function syncReceipts(context: TenantContext, agreement: Agreement): number {
  postReceipts(
    context,
    agreement.accountingInvoiceId ?? '',
    receiptsOf(context, agreement),
    (paymentId, accountingSync) => payments.update(context, paymentId, { accountingSync }),
  );
  // `postReceipts` writes its results to the stored payments, so they are read again. A list from
  // before the call would still show the old state.
  return receiptsOf(context, agreement).filter(isOutOfStep).length;
}

/**
 * Required before a sale is credited or cancelled, because an unposted receipt would be missing
 * from the invoice's figures.
 */
export function requireBooksInStep(context: TenantContext, agreement: Agreement): void {
  if (receiptsOf(context, agreement).some(isOutOfStep))
    refuse(409, 'books_out_of_step', [
      'Post this contract’s receipts to the books first.',
      'Ingiza kwanza risiti za mkataba huu kwenye vitabu.',
    ]);
}

/**
 * Expects the contract as already rescheduled, as the new due date is that of its last line. The
 * charge added here matches the one `reschedule` adds to the contract price, so the two totals
 * stay equal.
 */
export function invoiceNewSchedule(context: TenantContext, agreement: Agreement, extraCharge: number): void {
  const invoice = invoiceOf(context, agreement);
  const extra = chargeLines(inBoth(['Charge for rescheduling', 'Tozo ya kupanga upya']), extraCharge, ACCOUNT.sales);
  updateDocument(context, invoice, {
    dueDate: agreement.schedule?.at(-1)?.dueDate,
    ...(extra.length > 0 && { lines: [...invoice.lines, ...extra] }),
  });
}

/** Of a sale that took no money. One that TRA has, or whose month is locked, is credited instead. */
export function voidSaleInvoice(context: TenantContext, agreement: Agreement): void {
  const invoice = invoiceOf(context, agreement);
  if (isFixed(context, invoice)) creditWholeSale(context, agreement);
  else updateDocument(context, invoice, { status: 'voided' });
}

function creditSale(context: TenantContext, agreement: Agreement, amount: number, description: string): void {
  const invoice = invoiceOf(context, agreement);
  const { invoiceId, customerId, customerName, branchId } = invoice;
  // A sale that is paid in full leaves nothing to credit, so no note is made and the contract's
  // `creditNoteId` stays as it was.
  if (amount <= 0) return;
  const note = createDocument(context, {
    documentType: 'credit_note',
    linkedDocumentId: invoiceId,
    customerId,
    customerName,
    branchId,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: agreement.agreementId,
    lines: [shareOfDocument({ description, accountCode: ACCOUNT.sales }, amount, invoice)],
  });
  // Kept for two later uses: `withdrawCredit` voids this note, and a receipt on another contract
  // draws the held money from it.
  agreements.update(context, agreement.agreementId, { creditNoteId: note.invoiceId });
}

/** The seller keeps what was paid, and a credit note takes off the rest. */
export function creditSaleBalance(context: TenantContext, agreement: Agreement): void {
  const words = inBoth([
    `Vehicle repossessed on ${agreement.agreementNumber}`,
    `Gari limerejeshwa kwa muuzaji, mkataba ${agreement.agreementNumber}`,
  ]);
  // Of 12,000,000 with 5,000,000 received, 7,000,000 is credited.
  creditSale(context, agreement, invoiceOf(context, agreement).outstandingAmount, words);
}

/** The buyer owes nothing any more, and what was paid is theirs. */
export function creditWholeSale(context: TenantContext, agreement: Agreement): void {
  const { totalAmount, creditedAmount } = invoiceOf(context, agreement);
  const words = inBoth([`${agreement.agreementNumber} cancelled`, `${agreement.agreementNumber} umeghairiwa`]);
  // Payments are left out of the sum on purpose: of 12,000,000 with 5,000,000 received and no
  // earlier credit, the full 12,000,000 is credited, which leaves the 5,000,000 held for the
  // buyer.
  creditSale(context, agreement, roundMoney(totalAmount - creditedAmount), words);
}

export function withdrawCredit(context: TenantContext, agreement: Agreement): void {
  const note = documents.find(context, agreement.creditNoteId);
  // There is no note if nothing was outstanding when the vehicle was taken back.
  if (note) updateDocument(context, note, { status: 'voided' });
  agreements.update(context, agreement.agreementId, { creditNoteId: undefined });
}
