import { isInForce } from '#contract/accounting/document-status.ts';
import type { DocumentInput } from '#contract/accounting/document.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';

const SOURCE_MODULE = 'hr';

/** The expenses that their own run or claim is taking back just now. */
const takingBack = new Set<string>();

/** Books what a payroll run or a claim paid out. */
export function bookStaffExpense(context: TenantContext, expense: DocumentInput): void {
  createDocument(context, { ...expense, documentType: 'expense', status: 'paid', sourceModule: SOURCE_MODULE });
}

/** Takes what a run or a claim has booked out of the books again. */
export function unbookStaffExpense(context: TenantContext, sourceRecordId: string): void {
  const booked = documents.list(context, { documentType: 'expense', sourceModule: SOURCE_MODULE, sourceRecordId });
  for (const expense of booked.filter(isInForce)) {
    takingBack.add(expense.invoiceId);
    try {
      updateDocument(context, expense, { status: 'voided' });
    } finally {
      takingBack.delete(expense.invoiceId);
    }
  }
}

// The run or the claim says "paid", so its expense cannot be repriced, redated, unpaid, voided or deleted. Once it is
// taken back in HR, it may go to the Trash and return from it, but not into the books.
followDocumentsOf(SOURCE_MODULE, (_context, before, after) => {
  if (takingBack.has(before.invoiceId)) return;
  const isSameSource = after.sourceModule === before.sourceModule;
  if (!isInForce(before)) {
    if (isSameSource && !isInForce(after)) return;
    refuse(409, 'expense_taken_back', [
      'This expense was taken back in HR, so it cannot return to the books.',
      'Matumizi haya yameondolewa kwenye Wafanyakazi na Mishahara, kwa hiyo hayawezi kurudi kwenye vitabu.',
    ]);
  }
  const follows =
    isSameSource &&
    isInForce(after) &&
    after.issueDate === before.issueDate &&
    after.currencyCode === before.currencyCode &&
    after.totalAmount === before.totalAmount &&
    after.paidAmount === before.paidAmount;
  if (!follows) {
    refuse(409, 'expense_follows_payroll', [
      'This expense belongs to a payroll run or a staff claim paid in HR. To take it back, open HR and use Cancel Run under Payroll, or Reject under Expenses.',
      'Matumizi haya ni ya mishahara au dai la mfanyakazi lililolipwa kwenye Wafanyakazi na Mishahara. Kuyaondoa, fungua programu hiyo kisha tumia Ghairi Mzunguko kwenye Mishahara, au Kataa kwenye Matumizi.',
    ]);
  }
});
