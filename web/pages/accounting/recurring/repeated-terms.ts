import type { AccountingDocument } from '#contract/accounting/document.ts';
import { asNewTrade } from '#contract/accounting/old-debts.ts';
import { addDays, daysBetween } from '#contract/calendar-day.ts';

/** What a schedule repeats of a document, for a draft of that day. */
export function repeatedTerms(source: AccountingDocument, issueDate: string): Partial<AccountingDocument> {
  const { documentType, branchId, warehouseId, projectId, accountCode, customerId, customerName } = source;
  const { currencyCode, exchangeRate, paymentTerms, subject, notes, termsAndConditions, salesPersonName } = source;
  const kept = { documentType, branchId, warehouseId, projectId, accountCode, customerId, customerName };
  const terms = { currencyCode, exchangeRate, paymentTerms, subject, notes, termsAndConditions, salesPersonName };
  const daysToPay = source.dueDate ? Math.max(daysBetween(source.issueDate, source.dueDate), 0) : undefined;
  return {
    ...asNewTrade(kept),
    ...terms,
    // On a bill this field points at the receipt of that one purchase.
    paymentDetails: documentType === 'invoice' ? source.paymentDetails : undefined,
    issueDate,
    dueDate: daysToPay === undefined ? undefined : addDays(issueDate, daysToPay),
    // What a line charged once, such as an hour of work, is not charged again.
    lines: source.lines.map((line) => ({ ...asNewTrade(line), sourceRecordId: undefined })),
  };
}
