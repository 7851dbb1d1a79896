import { roundMoney, sumBy } from '../money.ts';
import { isCashAccount, isTaxAccount } from './account-bands.ts';
import type { JournalEntry, JournalLine } from './journal-entry.ts';

type Line = Pick<JournalLine, 'accountCode' | 'accountName' | 'debitAmount' | 'creditAmount'>;

const VAT_CODES = new Set(['1410', '2100']);

export function isVatAccount({
  accountCode,
  accountName = '',
}: {
  accountCode: string;
  accountName?: string;
}): boolean {
  return VAT_CODES.has(accountCode) || (/\bvat\b/i.test(accountName) && !/withh[eo]ld/i.test(accountName));
}

export const isInputVat = (account: { accountCode: string; accountName?: string }) =>
  account.accountCode.startsWith('1') && isVatAccount(account);

interface TaxBalance {
  accountCode: string;
  accountName?: string;
  /** Credit positive. */
  owed: number;
}

/**
 * What a company owes on its tax accounts. VAT that was paid to suppliers lowers the VAT owed, down to 0, and no other
 * tax: PAYE stays due, however large a bill with VAT is.
 */
export function taxesOwed(balances: readonly TaxBalance[]) {
  const sumOf = (counts: (balance: TaxBalance) => boolean) => sumBy(balances.filter(counts), ({ owed }) => owed);
  const vat = sumOf((balance) => isTaxAccount(balance) && isVatAccount(balance));
  /** What of the VAT that was paid comes off. */
  const deducted = Math.min(Math.max(0, vat), -sumOf(isInputVat));
  const others = sumOf((balance) => isTaxAccount(balance) && !isVatAccount(balance));
  return { total: roundMoney(Math.max(0, vat) - deducted + others), deducted: roundMoney(deducted) };
}

const isPaidToSupplier = ({ accountCode, debitAmount }: Line) => accountCode.startsWith('1') && debitAmount > 0;

/**
 * Money that went to the tax authority settles the accounts, and is no VAT of the period. What only debits Input VAT is
 * VAT that was paid on a purchase, as to customs.
 */
function isSettlement({ lines }: { lines: readonly Line[] }): boolean {
  const vat = lines.filter(isVatAccount);
  return lines.every((line) => isVatAccount(line) || isCashAccount(line)) && !vat.every(isPaidToSupplier);
}

/** Charged to customers, and paid to suppliers. */
export interface PostedVat {
  output: number;
  input: number;
}

/** What a period's posted entries put on the VAT accounts. */
export function postedVat(entries: readonly Pick<JournalEntry, 'lines'>[]): PostedVat {
  const lines = entries.filter((entry) => !isSettlement(entry)).flatMap((entry) => entry.lines.filter(isVatAccount));
  const credited = (side: string) =>
    sumBy(lines, (line) => (line.accountCode.startsWith(side) ? line.creditAmount - line.debitAmount : 0));
  return { output: roundMoney(credited('2')), input: roundMoney(-credited('1')) };
}
