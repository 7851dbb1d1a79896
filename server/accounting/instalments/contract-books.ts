import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import type { ContractItem } from '#contract/accounting/instalment-sale.ts';
import { withoutGoods } from '#contract/accounting/sold-lines.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument, updateDocument } from '../documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '../documents/vat-included.ts';
import { receipts, type StoredContract } from './instalment-records.ts';
import { postReceipts } from './receipt-postings.ts';

export const SOURCE_MODULE = 'contract_sales';

/** The buyer agreed to one price, so that price holds the VAT. */
function itemLine(context: TenantContext, item: ContractItem): LineInput {
  const { description, identifier, details, quantity, unitCashPrice: unitPrice, productId } = item;
  const text = [description, identifier, details].filter(Boolean).join('\n');
  return lineWithVatIncluded({ description: text, quantity, unitPrice, productId }, vatRateOf(context, productId));
}

export function chargeLines(description: string, amount: number, accountCode: string): LineInput[] {
  return amount > 0 ? [{ description, quantity: 1, unitPrice: amount, taxRate: 0, accountCode }] : [];
}

export function raiseInvoice(context: TenantContext, contract: StoredContract): AccountingDocument {
  const { customerId, customerName, customerPhone, customerEmail, customerAddress, branchId } = contract;
  return createDocument(context, {
    customerId,
    customerName,
    customerPhone,
    customerEmail,
    customerAddress,
    branchId,
    status: 'sent',
    issueDate: contract.agreementDate,
    dueDate: contract.lastDueDate,
    subject: contract.title,
    orderNumber: contract.contractNumber,
    salesPersonName: contract.salesPersonName,
    termsAndConditions: contract.specialTerms,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: contract.contractId,
    lines: [
      ...contract.items.map((item) => itemLine(context, item)),
      ...chargeLines(
        inBoth(['Price difference for paying over time', 'Tofauti ya bei ya kulipa kidogo kidogo']),
        contract.totalCharge,
        ACCOUNT.sales,
      ),
      ...chargeLines(inBoth(['Contract fee', 'Ada ya mkataba']), contract.processingFee, ACCOUNT.otherIncome),
    ],
  });
}

export function voidInvoice(context: TenantContext, contract: StoredContract): void {
  updateDocument(context, documents.get(context, contract.accountingInvoiceId), { status: 'voided' });
}

function creditInvoice(
  context: TenantContext,
  contract: StoredContract,
  invoice: AccountingDocument,
  lines: LineInput[],
): void {
  createDocument(context, {
    documentType: 'credit_note',
    linkedDocumentId: invoice.invoiceId,
    customerId: invoice.customerId,
    customerName: invoice.customerName,
    branchId: invoice.branchId,
    notes: contract.closingReason,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: contract.contractId,
    lines,
  });
}

/** The buyer owes nothing any more, the goods go back on the shelf, and what was paid is held for the buyer. */
export function creditWholeContract(context: TenantContext, contract: StoredContract): void {
  const invoice = documents.get(context, contract.accountingInvoiceId);
  creditInvoice(context, contract, invoice, invoice.lines);
}

/**
 * The seller keeps what was paid; a credit note takes the rest off the same items, and may put the goods back on the shelf.
 */
export function creditBalance(context: TenantContext, contract: StoredContract, restock: boolean): void {
  const invoice = documents.get(context, contract.accountingInvoiceId);
  const { outstandingAmount, totalAmount } = invoice;
  const hasGoods = restock && contract.items.some(({ productId }) => productId);
  if (outstandingAmount <= 0 && !hasGoods) return;
  const left = outstandingAmount / (totalAmount || 1);
  const lines: LineInput[] = invoice.lines.map((line) => ({
    ...(restock ? line : withoutGoods(line)),
    unitPrice: line.unitPrice * left,
  }));
  // Each line was rounded, and the whole of the balance must go.
  const rest = roundMoney(outstandingAmount - documentTotals(lines).totalAmount);
  const [first] = lines;
  if (first && rest !== 0) first.unitPrice += rest / first.quantity / (1 + first.taxRate);
  creditInvoice(context, contract, invoice, lines);
}

export function syncReceipts(context: TenantContext, { contractId, accountingInvoiceId }: StoredContract): void {
  postReceipts(context, accountingInvoiceId, receipts.list(context, { contractId }), (paymentId, accountingSync) =>
    receipts.update(context, paymentId, { accountingSync }),
  );
}
