/*
 * Makes sure that the lines of a purchase document name an account, and asks the journal only when
 * the document cannot tell. `fetchWithLineAccounts` reads the document and hands it to
 * `withLineAccounts`, whose last resort is the account that the journal entry debited. An empty
 * string means "not found" at each step, which is what lets the fallbacks chain with `||`.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { ownAccountCode } from '#features/financial-data/cost-category.ts';
import { accountingData } from '../accounting-api.ts';
import { fetchDocument } from '../documents/document-requests.ts';
import { debitedAccountCode } from './posting-accounts.ts';

async function accountOfEntry({ invoiceId, documentType }: AccountingDocument, referenceType: string): Promise<string> {
  const query = { referenceType, referenceId: invoiceId };
  const entries = await accountingData.rows('GET /accounting/journal-entries', 'entries?', { query });
  return entries.ok ? debitedAccountCode(entries.data[0], documentType) : '';
}

/**
 * A bill without a usable 'bill' entry is looked up once more as an 'expense_payment'. Other
 * documents go straight to that second lookup.
 */
async function postedAccountCode(document: AccountingDocument): Promise<string> {
  const asBill = document.documentType === 'bill' ? await accountOfEntry(document, 'bill') : '';
  return asBill || accountOfEntry(document, 'expense_payment');
}

/** The document with an account on every line. An imported one may name its account only in the journal. */
export async function withLineAccounts(document: AccountingDocument): Promise<AccountingDocument> {
  // `every` is true of an empty list, so without the length check a document with no lines would
  // be returned without its header account.
  if (document.lines.length > 0 && document.lines.every((line) => line.accountCode)) return document;
  const needsHeader = document.lines.length === 0 || !document.lines.every(ownAccountCode);
  const accountCode = ownAccountCode(document) || (needsHeader ? await postedAccountCode(document) : '');
  const lines = document.lines.map((line) => ({ ...line, accountCode: ownAccountCode(line) || accountCode }));
  return { ...document, accountCode, lines };
}

export async function fetchWithLineAccounts(invoiceId: string): Promise<Result<AccountingDocument>> {
  const found = await fetchDocument(invoiceId);
  return found.ok ? succeed(await withLineAccounts(found.data)) : found;
}
