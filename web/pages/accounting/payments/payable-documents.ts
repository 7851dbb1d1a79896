import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/held-money.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { fetchDocuments } from '../documents/document-requests.ts';

/** What can be paid of these kinds, the latest first. A server may send settled ones too. */
export async function fetchPayable(...types: DocumentType[]): Promise<Result<AccountingDocument[]>> {
  const documents: AccountingDocument[] = [];
  // A refund is known by its line.
  const only = (type: DocumentType) => ({ open: 1, includeLines: type === 'expense' ? undefined : 0 }) as const;
  for (const result of await Promise.all(types.map((type) => fetchDocuments(type, only(type))))) {
    if (!result.ok) return result;
    documents.push(...result.data.filter((document) => !isRefund(document)));
  }
  return succeed(documents.toSorted((first, second) => second.issueDate.localeCompare(first.issueDate)));
}
