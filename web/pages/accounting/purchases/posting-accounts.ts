import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { ServedEntry } from '#contract/ledger/ledger-requests.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import { ownAccountCode } from '#features/financial-data/cost-category.ts';

/** Payables and tax, which a bill's entry touches whatever was bought. */
const CONTROL_CODES = new Set(['2000', '2100']);

/** Cost of sales is 5000 to 5999, and operating expenses 6000 to 6999. */
function isCostCode(accountCode: string): boolean {
  const code = Number.parseInt(accountCode, 10);
  return code >= 5000 && code < 7000;
}

/** A cost account, or the one for duty and fees that a client pays back. */
export function isPostingAccount(
  account: Pick<Account, 'accountCode' | 'accountType'> & { category: string; name?: string },
): boolean {
  if (account.name === PAID_FOR_CLIENTS) return true;
  return (account.category || account.accountType) === 'expense' && isCostCode(account.accountCode);
}

export function expenseAccountCode({ accountCode, lines }: AccountingDocument): string {
  return accountCode || ownAccountCode(lines[0]);
}

/** The account that an entry debited: a cost account if there is one, else the first other. */
export function debitedAccountCode(entry: ServedEntry | undefined, documentType: DocumentType): string {
  const debited = (entry?.lines ?? []).flatMap(({ accountCode, debitAmount, debit }) =>
    accountCode && (Number(debitAmount) || Number(debit)) > 0 ? [accountCode] : [],
  );
  return debited.find(isCostCode) ?? debited.find((code) => documentType !== 'bill' || !CONTROL_CODES.has(code)) ?? '';
}
