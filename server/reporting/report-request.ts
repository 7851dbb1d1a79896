import { isInForce } from '#contract/accounting/document-status.ts';
import type { DocumentType } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { inShillings, roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { LedgerScope } from '#server/ledger/journal-tables.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { branchOf, veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';

export type BoundedScope = LedgerScope & { from: string; to: string };

/** The year to date, unless the request names a period. */
export function boundedScope(context: MemberContext, request: Parameters<typeof reportScope>[1]): BoundedScope {
  const { to = today(), from = `${to.slice(0, 4)}-01-01`, ...scope } = reportScope(context, request);
  return { ...scope, from, to };
}

/** The documents of a type that stand in the books for the scope, with their amounts restated in shillings. */
export function bookedDocuments(
  context: MemberContext,
  { from, to, branchIds }: BoundedScope,
  documentType: DocumentType,
) {
  return veiled(context, documents, documents.list(context, { documentType }))
    .filter((document) => isInForce(document) && document.issueDate >= from && document.issueDate <= to)
    .filter((document) => !branchIds || branchIds.includes(branchOf(document) ?? ''))
    .map((document) => ({
      ...document,
      totalAmount: roundMoney(inShillings(document.totalAmount, document)),
      taxAmount: roundMoney(inShillings(document.taxAmount, document)),
      paidAmount: roundMoney(inShillings(document.paidAmount, document)),
      outstandingAmount: roundMoney(inShillings(document.outstandingAmount, document)),
    }));
}
