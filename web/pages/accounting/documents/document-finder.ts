import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import { shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { searchableText } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { searchedList } from '#shell/search/searched-list.ts';
import { searchRows } from '#ui/table/list-rules.ts';
import { statusBadge } from './document-labels.ts';
import { fetchDocumentPage, listedDocuments } from './document-requests.ts';

export function documentOption(document: AccountingDocument) {
  const { invoiceId, referenceNumber, customerName, subject, totalAmount, currencyCode } = document;
  return {
    value: invoiceId,
    label: `${referenceNumber || invoiceId} — ${customerName || lang('Unknown', 'Hajulikani')}`,
    sub: dotted(statusBadge(shownStatus(document)).label, subject),
    aside: formatMoney(totalAmount, currencyCode),
    keywords: `${totalAmount} ${formatNumber(totalAmount)}`,
    document,
  };
}

function textOf(document: AccountingDocument): string {
  const { label, sub, keywords } = documentOption(document);
  return searchableText([label, sub, keywords].join(' '));
}

/** What a server may narrow them to. One that doesn't sends others too, so whoever asks sifts them again. */
export type FinderKeys = Pick<DocumentQuery, 'customerId' | 'status' | 'open'>;

/**
 * Finds documents of one type, without their lines, for a picker: the latest while nothing is typed. What it has read
 * stays as it was.
 */
export function documentFinder(
  documentType: DocumentType,
  only: FinderKeys = {},
): (text: string) => Promise<Result<AccountingDocument[]>> {
  const find = searchedList<AccountingDocument>(
    (page) =>
      page.limit ? fetchDocumentPage(documentType, { ...only, ...page }) : listedDocuments(documentType).load(),
    undefined,
    (documents, text) => [...searchRows(documents, text, textOf)],
  );
  return async (text) => {
    const found = await find(text);
    // A server may answer with other types as well.
    return found.ok ? { ...found, data: found.data.filter((one) => one.documentType === documentType) } : found;
  };
}
