import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { addDays } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { withKnownItems } from '#features/line-sheet/catalogue-pricing.ts';
import { linesFromRows, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';

const DAYS_TO_PAY = 30;

/** What an order and its invoice always have in common. The catalogue must have been read. */
export function sharedWithInvoice(order: AccountingDocument): DocumentInput {
  const { customerId, customerName, notes, currencyCode, exchangeRate, lines, totalAmount } = order;
  // The total of an order without lines already holds whatever tax there is.
  const wholeOrder = {
    description: `Converted from SO ${order.referenceNumber || order.invoiceId}`,
    quantity: 1,
    unitPrice: totalAmount,
    taxRate: 0,
  };
  return {
    customerId,
    customerName,
    notes,
    currencyCode,
    exchangeRate: currencyCode === BASE_CURRENCY ? 1 : exchangeRate,
    // As its editor would send them, without what the server worked out.
    lines: lines.length > 0 ? linesFromRows(withKnownItems(rowsFromLines(lines))) : [wholeOrder],
  };
}

/** It is issued at once: a draft would post neither the debt nor the revenue. */
export function invoiceOfOrder(order: AccountingDocument, issueDate: string): DocumentInput {
  return {
    ...sharedWithInvoice(order),
    documentType: 'invoice',
    status: 'sent',
    branchId: order.branchId,
    linkedDocumentId: order.invoiceId,
    issueDate,
    dueDate: addDays(issueDate, DAYS_TO_PAY),
  };
}
