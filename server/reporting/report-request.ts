import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { inShillings, roundMoney } from '#contract/money.ts';
import { IS_TRADE, NOT_TRADED } from '#server/accounting/documents/document-figures.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { closedRecords, CONFIDENTIAL } from '#server/attorneys/money/books-behind-walls.ts';
import type { LedgerScope } from '#server/ledger/journal-tables.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { branchOf, veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { portionsOf } from '#server/platform/long-list.ts';
import type { Stored } from '#server/platform/store/collection.ts';

export type BoundedScope = LedgerScope & { from: string; to: string };

/** The year to date, unless the request names a period. */
export function boundedScope(context: MemberContext, request: Parameters<typeof reportScope>[1]): BoundedScope {
  const { to = today(), from = `${to.slice(0, 4)}-01-01`, ...scope } = reportScope(context, request);
  return { ...scope, from, to };
}

type Amounts = 'totalAmount' | 'taxAmount' | 'paidAmount' | 'outstandingAmount';
type Booked = Pick<
  Stored<AccountingDocument>,
  Amounts | 'status' | 'deletedAt' | 'branchId' | 'currencyCode' | 'exchangeRate'
>;

/** Those that stand in the books, with their amounts restated in shillings. */
function inBooks<Row extends Booked>(found: Row[], { branchIds }: BoundedScope): Row[] {
  return found
    .filter((document) => isInForce(document) && (!branchIds || branchIds.includes(branchOf(document) ?? '')))
    .map((document) => ({
      ...document,
      totalAmount: roundMoney(inShillings(document.totalAmount, document)),
      taxAmount: roundMoney(inShillings(document.taxAmount, document)),
      paidAmount: roundMoney(inShillings(document.paidAmount, document)),
      outstandingAmount: roundMoney(inShillings(document.outstandingAmount, document)),
    }));
}

const issuedIn = ({ from, to }: BoundedScope, documentType: DocumentType) => ({
  documentType,
  issueDate: { from, to },
});

export type BookedDocument = Stored<AccountingDocument>;

/**
 * The documents of a type that stand in the books for the scope, with their amounts restated in shillings: some hundred
 * at a time, since a year may hold tens of thousands.
 */
export function bookedDocuments(context: MemberContext, scope: BoundedScope, documentType: DocumentType) {
  const places = documents.places(context, issuedIn(scope, documentType), {});
  return portionsOf(places, (some) => inBooks(veiled(context, documents, documents.at(context, some)), scope));
}

/** The documents of one customer that are alike in status and currency, added up. */
type SalesRow = Booked & { documentType: string; customerId: string; customerName: string; count: number };

/** The same by customer, for sums over years of trade. */
export function bookedSales(context: MemberContext, scope: BoundedScope, documentType: DocumentType) {
  const closed = [...closedRecords(context)];
  const open = 'id NOT IN (SELECT value FROM json_each(?1))';
  const rows = context.db.all<SalesRow>(
    `SELECT type AS documentType, status, branch_id AS branchId, currency AS currencyCode, rate AS exchangeRate,
       iif(${open}, customer_id, '') AS customerId, iif(${open}, customer_name, ?2) AS customerName, count(*) AS count,
       total(total - ${NOT_TRADED}) AS totalAmount, total(tax) AS taxAmount, total(paid) AS paidAmount, total(outstanding) AS outstandingAmount
     FROM document_figures WHERE tenant_id = ?3 AND type = ?4 AND day BETWEEN ?5 AND ?6
       AND ${IS_TRADE}
     GROUP BY 6, 7, status, branch_id, currency, rate`,
    JSON.stringify(closed),
    CONFIDENTIAL,
    context.tenantId,
    documentType,
    scope.from,
    scope.to,
  );
  return inBooks(rows, scope);
}
