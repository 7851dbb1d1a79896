import { getAccountCode } from '#contract/ledger/account-bands.ts';
import type { AccountCategory } from '#contract/ledger/account.ts';
import { lang } from '#core/language.ts';
import { getAccountSubType } from '#features/financial-data/account-sub-types.ts';

export const CATEGORIES: readonly AccountCategory[] = ['asset', 'liability', 'equity', 'revenue', 'expense'];

/** The first code of each sub-type's hundred. */
const SUB_TYPE_BASES: Record<AccountCategory, number[]> = {
  asset: [1200, 1300, 1400, 1500, 1600],
  liability: [2000, 2100, 2200, 2300, 2500],
  equity: [3000, 3100],
  revenue: [4100, 4020],
  expense: [5000, 6000, 6100, 6200, 6300, 6400, 6500, 6600, 6700],
};

export function categoryLabel(category: AccountCategory): string {
  return {
    asset: lang('Asset', 'Mali'),
    liability: lang('Liability', 'Deni'),
    equity: lang('Equity', 'Mtaji'),
    revenue: lang('Revenue', 'Mapato'),
    expense: lang('Expense', 'Matumizi'),
  }[category];
}

export const categoryOptions = () => CATEGORIES.map((value) => ({ value, label: categoryLabel(value) }));

/** `cash` is the assets that money is kept in. */
export function subTypeOptions(scope: AccountCategory | 'cash') {
  const cash = [
    { value: 'asset:1000', base: 1000, label: lang('Cash on hand', 'Fedha taslimu') },
    { value: 'asset:1100:bank', base: 1100, label: lang('Bank account', 'Akaunti ya benki') },
    { value: 'asset:1100:momo', base: 1100, label: lang('Mobile money', 'Pesa kwa simu') },
  ];
  if (scope === 'cash') return cash;
  const own = SUB_TYPE_BASES[scope].map((base) => ({
    value: `${scope}:${base}`,
    base,
    label: getAccountSubType(base),
  }));
  return scope === 'asset' ? [...cash, ...own] : own;
}

/** Steps of ten leave room between accounts; near the end of the hundred the steps are of one. */
export function getNextCodeInRange(base: number, chart: readonly { accountCode: string }[]): string {
  const last = base + 99;
  const taken = chart.map(getAccountCode).filter((code) => code >= base && code <= last);
  if (taken.length === 0) return String(base);
  const highest = Math.max(...taken);
  const nextTen = Math.ceil((highest + 10) / 10) * 10;
  return String(nextTen > last ? highest + 1 : nextTen);
}

/** Positive on the account's normal side: a debit for what is owned or spent, a credit for the rest. */
export function naturalBalance({ category, balance }: { category: AccountCategory; balance: number }): number {
  if (Math.abs(balance) < 0.005) return 0;
  return category === 'asset' || category === 'expense' ? balance : -balance;
}
