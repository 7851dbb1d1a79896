import { isInForce } from '#contract/accounting/document-status.ts';
import type { DocumentInput } from '#contract/accounting/document.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';

const SOURCE_MODULE = 'hr';

/** Books what a payroll run or a claim paid out. */
export function bookStaffExpense(context: TenantContext, expense: DocumentInput): void {
  createDocument(context, { ...expense, documentType: 'expense', status: 'paid', sourceModule: SOURCE_MODULE });
}

// The run or the claim says "paid", so its expense cannot be repriced, redated, unpaid, voided or deleted.
followDocumentsOf(SOURCE_MODULE, (_context, before, after) => {
  const follows =
    isInForce(after) &&
    after.sourceModule === before.sourceModule &&
    after.issueDate === before.issueDate &&
    after.currencyCode === before.currencyCode &&
    after.totalAmount === before.totalAmount &&
    after.paidAmount === before.paidAmount;
  if (!follows) {
    refuse(409, 'expense_follows_payroll', [
      'This expense belongs to a payroll run or a staff claim paid in HR.',
      'Matumizi haya ni ya mishahara au dai la mfanyakazi lililolipwa kwenye HR.',
    ]);
  }
});
