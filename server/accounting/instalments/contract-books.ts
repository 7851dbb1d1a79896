import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import type { ContractItem } from '#contract/accounting/instalment-sale.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument, updateDocument } from '../documents/save-document.ts';
import { lineWithVatIncluded, shareOfDocument, vatRateOf } from '../documents/vat-included.ts';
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

/** The seller keeps what was paid; a credit note takes off the rest, and may put the goods back on the shelf. */
export function creditBalance(context: TenantContext, contract: StoredContract, restock: boolean): void {
  const invoice = documents.get(context, contract.accountingInvoiceId);
  const goods = restock ? contract.items.map((item) => ({ ...itemLine(context, item), unitPrice: 0 })) : [];
  const line = {
    description: inBoth([
      `Goods returned on ${contract.contractNumber}`,
      `Bidhaa zimerudishwa kwa ${contract.contractNumber}`,
    ]),
    accountCode: ACCOUNT.sales,
  };
  const balance = invoice.outstandingAmount > 0 ? [shareOfDocument(line, invoice.outstandingAmount, invoice)] : [];
  if (goods.length + balance.length > 0) creditInvoice(context, contract, invoice, [...balance, ...goods]);
}

export function syncReceipts(context: TenantContext, { contractId, accountingInvoiceId }: StoredContract): void {
  postReceipts(context, accountingInvoiceId, receipts.list(context, { contractId }), (paymentId, accountingSync) =>
    receipts.update(context, paymentId, { accountingSync }),
  );
}
