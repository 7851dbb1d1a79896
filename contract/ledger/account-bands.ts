export type AccountGroup = 'assets' | 'liabilities' | 'equity' | 'revenue' | 'cogs' | 'expenses';

interface Coded {
  accountCode: string;
}

/** By thousands, from 1000. */
const ACCOUNT_RANGES: AccountGroup[] = ['assets', 'liabilities', 'equity', 'revenue', 'cogs', 'expenses'];

const GROUP_OF_CATEGORY: Partial<Record<string, AccountGroup>> = {
  asset: 'assets',
  liability: 'liabilities',
  equity: 'equity',
  revenue: 'revenue',
  income: 'revenue',
  cost_of_goods_sold: 'cogs',
  cogs: 'cogs',
  expense: 'expenses',
};

/** 0 for an account without a code. */
export function getAccountCode({ accountCode }: Coded): number {
  return Number.parseInt(accountCode, 10) || 0;
}

export function getAccountGroup(account: Coded & { category?: string }): AccountGroup | null {
  const byCode = ACCOUNT_RANGES[Math.floor(getAccountCode(account) / 1000) - 1];
  return byCode ?? GROUP_OF_CATEGORY[account.category?.toLowerCase() ?? ''] ?? null;
}

/** Both bounds are inclusive. */
function inRange(lowest: number, highest: number) {
  return (account: Coded) => getAccountCode(account) >= lowest && getAccountCode(account) <= highest;
}

export function filterByRange<Account extends Coded>(accounts: readonly Account[], lowest: number, highest: number) {
  return accounts.filter(inRange(lowest, highest));
}

export const isCashAccount = inRange(1000, 1199);
export const isInventoryAccount = inRange(1300, 1399);
/** Accumulated depreciation is among them, so that they add up to the book value. */
export const isFixedAssetAccount = inRange(1500, 1999);
/** Where clearing agents and law firms keep the duty and fees that a client pays back. */
export const isPaidForClients = inRange(1460, 1499);
/** Bills, and goods received that are still to be billed. */
export const isSupplierDebt = inRange(2000, 2019);
export const isTaxAccount = inRange(2100, 2199);
const isOwedPay = inRange(2030, 2039);
/** Owed already: paying it buys nothing. */
export const isPayOrTaxDebt = (account: Coded) => isOwedPay(account) || isTaxAccount(account);
export const isLoanAccount = (account: Coded) => inRange(2200, 2299)(account) || inRange(2500, 2999)(account);

const NOT_TRADE_RECEIVABLE = /\bvat\b|withh[eo]ld|\bwht\b|advance|prepa/i;

/** Whether the balance is what customers owe. */
export function isTradeReceivableLine(line: Coded & { accountName?: string; name?: string }): boolean {
  const name = line.accountName ?? line.name ?? '';
  return !NOT_TRADE_RECEIVABLE.test(name) && (inRange(1200, 1299)(line) || /receivable/i.test(name));
}
