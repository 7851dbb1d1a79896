import type { Account } from './account.ts';

const NOT_CASH = /receivable|loan|allowance|deprec|interest|\bfee|client trust/i;
const CASH_WORD = /\b(?:cash|bank|pesa|mobile\s*money|till|wallet)\b/i;

export function isInCashBand(accountCode: string): boolean {
  const code = Number.parseInt(accountCode, 10);
  return code >= 1000 && code <= 1199;
}

/**
 * A cash box, a bank account or a mobile-money wallet, told by its code or by its name. A law firm's clients' trust
 * account is at a bank too, but its money is not the firm's to spend.
 */
export function isCashAccount({
  category,
  status,
  accountCode,
  name,
}: Pick<Account, 'category' | 'status' | 'accountCode' | 'name'>): boolean {
  if (category !== 'asset' || status === 'inactive' || !accountCode || NOT_CASH.test(name)) return false;
  return isInCashBand(accountCode) || CASH_WORD.test(name);
}
