/*
 * Finds filings and documents that match a typed query and returns them in one shape for the
 * shell's search. Each hit carries its own open function, so the caller needn't know which kind it
 * is.
 */
import { holdsTyped } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { displayTitle, documents, showDocument } from './documents/document-data.ts';
import { filingName, filings, showFiling } from './filings/filing-data.ts';
import { FILING_WORDS } from './words.ts';

const HITS_OF_A_KIND = 8;

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  // Both lists must be loaded before their data is read below; a list that still has no data
  // counts as empty.
  await Promise.all([filings.load(), documents.load()]);
  const filingRecords = (filings.data ?? []).map((filing) => ({
    title: filingName(filing),
    sub: dotted(filing.period, formatCalendarDate(filing.dueDate), filing.reference),
    badge: FILING_WORDS.filing(),
    open: () => showFiling(filing),
  }));
  const documentRecords = (documents.data ?? []).map((document) => ({
    title: displayTitle(document),
    sub: document.referenceNumber ?? '',
    badge: lang('Document', 'Hati'),
    open: () => showDocument(document),
  }));
  // Each kind is filtered first and capped afterwards, so at most 8 filings followed by 8
  // documents come back, and many filing hits can't crowd out the documents.
  return [filingRecords, documentRecords].flatMap((records: SearchRecord[]) =>
    records.filter(({ title, sub }) => holdsTyped(`${title} ${sub}`, query)).slice(0, HITS_OF_A_KIND),
  );
}
