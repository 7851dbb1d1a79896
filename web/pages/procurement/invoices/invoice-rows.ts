/*
 * Turns accounting documents into the rows of the purchase invoice list. Voided documents and
 * staff pay are dropped first; each remaining bill is then matched to its purchase invoice and its
 * order, and the best source at hand settles it. The small predicates and the proof id are
 * exported so that the dialogs and the list judge a document in the same way.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { namesPay } from '#contract/accounting/staff-costs.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { documentSettlement, invoiceSettlement, poSettlement, type Settlement } from './settlement.ts';

interface Categorised {
  category?: string | undefined;
  accountName?: string;
}

/**
 * Nearly everything is optional, so a document read without its lines can be judged as well.
 */
type Origin = Categorised &
  Partial<Pick<AccountingDocument, 'sourceModule' | 'customerName' | 'notes'>> & {
    sourceRecordType?: string;
    sourceMode?: string;
    lines?: Categorised[];
  };

export interface InvoiceRow extends Settlement {
  bill: AccountingDocument;
  purchaseOrderId: string | undefined;
  poNumber: string | undefined;
  supplierName: string | undefined;
}

/** Pay and staff claims are no purchases, and buyers have no business seeing them. */
export function isEmployeeExpenseDoc(document: Origin): boolean {
  // The document's own headings and those of its lines are tested as one text. Missing ones join
  // as empty strings, not as the word "undefined".
  const headings = [document, ...(document.lines ?? [])].flatMap(({ category, accountName }) => [
    category,
    accountName,
  ]);
  // One sign is enough. The name must begin with the words: "Staff payroll May" is pay, while
  // "Payroll services Ltd" is a supplier.
  return (
    document.sourceModule === 'hr' ||
    ['payroll_run', 'expense_claim'].includes(document.sourceRecordType ?? '') ||
    /^staff payroll\b/i.test(document.customerName ?? '') ||
    namesPay(headings.join(' '))
  );
}

/**
 * Either sign will do, so an expense without a source mode is still known by its notes.
 */
export function isRecurringExpense({ notes = '', sourceMode }: Origin): boolean {
  return sourceMode === 'recurring' || /recurring expense/i.test(notes);
}

/** An expense keeps its proof under its own record, so that the same files show wherever it is opened. */
export function purchaseInvoiceProofId({ sourceModule, sourceRecordId, invoiceId }: AccountingDocument): string {
  // An expense without a source record falls back to the invoice id, as a bill does.
  return (sourceModule === 'expense' && sourceRecordId) || invoiceId;
}

function settlementOf(
  bill: AccountingDocument,
  invoice: PurchaseInvoice | undefined,
  order: PurchaseOrder | undefined,
) {
  // A purchase invoice knows its own payments but not the supplier's credit, which is taken from
  // the bill.
  if (invoice) return invoiceSettlement(invoice, bill.creditedAmount);
  const [own, ordered] = [documentSettlement(bill), order && poSettlement(order)];
  // The order's figures win only when it shows more paid. With 0 paid on the bill and 300 on the
  // order, the row says 300; on a tie the bill's own figures stay. An order total of 0 gives way
  // to the bill's.
  return ordered && ordered.paid > own.paid ? { ...ordered, total: ordered.total || own.total } : own;
}

/** In the order of their documents. An older bill has no purchase invoice, and names its order as its source. */
export function invoiceRows(
  { documents, invoices }: { documents: AccountingDocument[]; invoices: PurchaseInvoice[] },
  orders: readonly PurchaseOrder[],
): InvoiceRow[] {
  const invoiceOfBill = new Map(invoices.map((invoice) => [invoice.accountingBillId, invoice]));
  const ordersById = new Map(orders.map((order) => [order.purchaseOrderId, order]));
  return documents
    .filter((bill) => bill.status !== 'voided' && !isEmployeeExpenseDoc(bill))
    .map((bill) => {
      const invoice = invoiceOfBill.get(bill.invoiceId);
      // The purchase invoice's order id goes first, and the bill's source is tried only without
      // one.
      const order = ordersById.get(invoice?.purchaseOrderId ?? bill.sourceRecordId ?? '');
      // Id and number come from the purchase invoice even if its order was not loaded. With
      // neither found, the id stays undefined and the number is the one written on the bill.
      const { purchaseOrderId, purchaseOrderNumber: poNumber = bill.orderNumber } = invoice ?? order ?? {};
      const supplierName = bill.customerName || order?.supplierName;
      return { ...settlementOf(bill, invoice, order), bill, purchaseOrderId, poNumber, supplierName };
    });
}
