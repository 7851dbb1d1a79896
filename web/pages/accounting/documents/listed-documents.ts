import { type DocumentOrder, LISTED_BUT_VOIDED } from '#contract/accounting/document-requests.ts';
import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentStatus, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { follow } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { createGrowingList, type GrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import type { PageRequest, RowPage } from '#ui/table/paged-source.ts';
import { documentsOfType, fetchDocumentPage, newestFirst } from './document-requests.ts';

/** An expense's category is that of its lines. */
const linesOf = (type: DocumentType) => (type === 'expense' ? undefined : 0);

interface ListRules {
  /** For a list of one status alone. */
  status?: DocumentStatus;
  /** A long list shows the voided ones, too, while no status is chosen. */
  withVoided?: boolean;
  /** What never stands in this list. A server that gives pages has left it out by itself. */
  leavesOut?: (document: AccountingDocument) => boolean;
}

/**
 * The source of a `DocumentList`. Its documents come without their lines, but for expenses: `withLines` reads those of
 * one, and `documentsOfType` has all.
 */
export function listOfDocuments(
  types: [DocumentType, ...DocumentType[]],
  { status, withVoided, leavesOut = isRefund }: ListRules = {},
): GrowingList<AccountingDocument> {
  const isListed = (document: AccountingDocument) =>
    types.includes(document.documentType) && (!status || shownStatus(document) === status) && !leavesOut(document);

  async function newest(): Promise<Result<RowPage<AccountingDocument>>> {
    const asked = types.map((type) => fetchDocumentPage(type, { limit: MOST_IN_HAND, includeLines: linesOf(type) }));
    const found = new Map<string, AccountingDocument>();
    let isWhole = true;
    for (const result of await Promise.all(asked)) {
      if (!result.ok) return result;
      const { rows, total } = result.data;
      isWhole &&= total === undefined ? rows.length < MOST_IN_HAND : total <= rows.length;
      for (const document of rows.filter(isListed)) found.set(document.invoiceId, document);
    }
    const rows = newestFirst([...found.values()]);
    return succeed({ rows, total: isWhole ? rows.length : Infinity });
  }

  async function page({ limit, offset, search, filters, period, sort }: PageRequest) {
    const [type] = types;
    const result = await fetchDocumentPage(type, {
      includeLines: linesOf(type),
      limit,
      offset,
      search: search || undefined,
      status: status ?? (filters.status as DocumentStatus | undefined) ?? (withVoided ? undefined : LISTED_BUT_VOIDED),
      periodStart: period?.start,
      periodEnd: period?.end,
      sortBy: sort?.key as DocumentOrder | undefined,
      descending: sort?.direction === 'descending' ? 1 : undefined,
      refunds: type === 'expense' ? 0 : undefined,
    });
    return result.ok ? succeed({ ...result.data, rows: result.data.rows.filter(isListed) }) : result;
  }

  async function all(): Promise<Result<AccountingDocument[]>> {
    const whole = await documentsOfType(...types).reload();
    return whole.ok ? succeed(whole.data.filter(isListed)) : whole;
  }

  return follow(createGrowingList({ newest, page, all }), '/accounting');
}
