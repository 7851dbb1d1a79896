import { getAccountGroup, type AccountGroup } from '#contract/ledger/account-bands.ts';
import type { StatementLine } from '#contract/ledger/statements.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { shownAccountName } from './account-name.ts';
import { getAccountSubType } from './account-sub-types.ts';
import type { AccountingSnapshot } from './snapshot.ts';

export interface BreakdownSlice {
  label: string;
  value: number;
  color: string;
}

type Books = Partial<Pick<AccountingSnapshot, 'profitLoss' | 'accounts'>>;

const EXPENSE_TONES = ['danger', 'info', 'warning', 'success'];
const REVENUE_TONES = ['success', 'info', 'warning', 'danger'];

const colourAt = (tones: string[], place: number) => `var(--${tones[place % tones.length]})`;
const largestFirst = (first: { value: number }, second: { value: number }) => second.value - first.value;
const accountsOf = ({ accounts = [] }: Books, group: AccountGroup) =>
  accounts.filter((account) => getAccountGroup(account) === group);

/** Older replies call the amount `total` and the account `name`. */
interface ServedLine extends Partial<StatementLine> {
  total?: number;
  name?: string;
}

const amountIn = ({ amount, total }: ServedLine) => toAmount(amount ?? total);
const nameIn = ({ accountName, name }: ServedLine) => shownAccountName(accountName || name || '');

function expensesByLabel(books: Books): { label: string; value: number }[] {
  const { profitLoss } = books;
  const reported = profitLoss ? [...profitLoss.operatingExpenses.lines, ...profitLoss.costOfSales.lines] : [];
  const lines: ServedLine[] =
    reported.length > 0
      ? reported
      : [...accountsOf(books, 'expenses'), ...accountsOf(books, 'cogs')].map((account) => ({
          accountName: getAccountSubType(account.accountCode),
          amount: account.balance,
        }));
  return [...Map.groupBy(lines, (line) => nameIn(line) || lang('Expense', 'Matumizi'))]
    .map(([label, own]) => ({ label, value: sumBy(own, amountIn) }))
    .toSorted(largestFirst);
}

/** One slice for each label, coloured by rank. What lowers expenses, as goods found at a count do, has none. */
export function getExpenseBreakdown(books: Books): BreakdownSlice[] {
  return expensesByLabel(books)
    .filter((slice) => slice.value > 0)
    .map((slice, rank) => ({ ...slice, color: colourAt(EXPENSE_TONES, rank) }));
}

/** What lowers expenses, below zero: the slices and these add up to the total. */
export const loweredExpenses = (books: Books) => expensesByLabel(books).filter(({ value }) => value < 0);

/**
 * One slice for each line, coloured by its place in the report. What lowers revenue, as returns and discounts do, has
 * none. Accounts hold revenue with the sign of a credit.
 */
export function getRevenueBreakdown(books: Books): BreakdownSlice[] {
  const reported = books.profitLoss?.revenue.lines ?? [];
  const lines =
    reported.length > 0
      ? reported
      : accountsOf(books, 'revenue').map((account) => ({ accountName: account.name, amount: account.balance }));
  const sign = sumBy(lines, (line) => line.amount) < 0 ? -1 : 1;
  return lines
    .map((line, place) => ({
      label: shownAccountName(line.accountName) || lang('Revenue', 'Mapato'),
      value: sign * toAmount(line.amount),
      color: colourAt(REVENUE_TONES, place),
    }))
    .filter((slice) => slice.value > 0)
    .toSorted(largestFirst);
}
