import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { documentFinder } from '../documents/document-finder.ts';
import { newestFirst } from '../documents/document-requests.ts';
import { isPattern } from '../recurring/running-schedules.ts';

const awaitsPayment = (document: AccountingDocument) =>
  document.status !== 'voided' && document.outstandingAmount > 0 && !isPattern(document);

/** Finds what can be paid of these kinds, the latest first. A server may send settled ones too. */
export function payableFinder(...types: DocumentType[]): (text: string) => Promise<Result<AccountingDocument[]>> {
  const finders = types.map((type) => documentFinder(type, { open: 1 }));
  return async (text) => {
    const documents: AccountingDocument[] = [];
    for (const found of await Promise.all(finders.map((find) => find(text)))) {
      if (!found.ok) return found;
      documents.push(...found.data.filter(awaitsPayment));
    }
    return succeed(newestFirst(documents));
  };
}
