/*
 * Builds the monthly and daily series behind the dashboard's charts from ledger movements. One
 * query brings the net movement per account and day; the accounts are then sorted into sets, and
 * each series sums the movements whose account is in its set. Balances start from what was posted
 * earlier and are carried forward, so the loops must run in date order. Money paid out is queried
 * separately, because it depends on whole entries.
 */
import { addDays, addMonths, daysBetween, startOfMonth } from '#contract/calendar-day.ts';
import {
  isCashAccount,
  isFixedAssetAccount,
  isInventoryAccount,
  isLoanAccount,
  isSupplierDebt,
} from '#contract/ledger/account-bands.ts';
import type { Account } from '#contract/ledger/account.ts';
import { fromMinorUnits, sumBy } from '#contract/money.ts';
import type { DayFigures, MonthFigures } from '#contract/reporting/executive-dashboard.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { entryConditions, type LedgerScope } from '#server/ledger/journal-tables.ts';
import { LEDGER_SUMS } from '#server/ledger/ledger-sums.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** Days shown before the first posting, so that a young company's chart has a start. */
const LEAD_IN_DAYS = 7;
/**
 * Assets and debts can be added together because movements are signed: a debt's credit balance is
 * negative and lowers the sum.
 */
const WEALTH_TESTS = [isCashAccount, isInventoryAccount, isFixedAssetAccount, isSupplierDebt, isLoanAccount];

/** What one day did to one account, in minor units, debit positive. */
interface Movement {
  day: string;
  accountId: string;
  net: number;
}

/** Counted entry by entry, so that moving money between own accounts is not paying it out. */
function moneyOutByDay(context: TenantContext, scope: LedgerScope, cashIds: string[]): Map<string, number> {
  const { sql, values } = entryConditions(context, { ...scope, status: 'posted' });
  // Moving 500 between two cash accounts nets to 0 within its entry and adds nothing; paying 300
  // nets to -300 and counts as 300; receipts are cut to 0. The account ids are bound first because
  // their placeholder precedes the conditions. The unary plus keeps SQLite from using an index on
  // `account_id` for that test.
  const rows = context.db.all<{ day: string; paid: number }>(
    `SELECT day, total(max(-net, 0)) AS paid FROM (
       SELECT day, (
         SELECT total(amount) FROM journal_lines
         WHERE entry_id = entry.id AND +account_id IN (SELECT value FROM json_each(?))
       ) AS net FROM journal_entries AS entry WHERE ${sql}
     ) GROUP BY day`,
    JSON.stringify(cashIds),
    ...values,
  );
  return new Map(rows.map(({ day, paid }) => [day, paid]));
}

/** The twelve months up to `lastDay`, by day and by month. */
export function ledgerTrend(context: TenantContext, branchIds: LedgerScope['branchIds'], lastDay: string) {
  // A last day of 15 May 2024 gives 1 June 2023, so the month under way is the twelfth.
  const firstDay = addMonths(startOfMonth(lastDay), -11);
  // There is no start day, because opening balances need the postings from before the window.
  const { sql, values } = entryConditions(context, { branchIds, to: lastDay });
  const movements = context.db.all<Movement>(
    `SELECT day, account_id AS accountId, total(debit) - total(credit) AS net FROM ${LEDGER_SUMS}
     WHERE ${sql} GROUP BY day, account_id ORDER BY day`,
    ...values,
  );

  const chart = accounts.list(context);
  const idsOf = (test: (account: Account) => boolean) =>
    new Set(chart.filter(test).map((account) => account.accountId));
  const [revenueIds, expenseIds, assetIds] = [
    idsOf(({ category }) => category === 'revenue'),
    idsOf(({ category }) => category === 'expense'),
    idsOf(({ category }) => category === 'asset'),
  ];
  const cashIds = idsOf(isCashAccount);
  const wealthIds = idsOf((account) => WEALTH_TESTS.some((test) => test(account)));
  const netOf = (some: Movement[], ids: Set<string>) =>
    sumBy(some, ({ accountId, net }) => (ids.has(accountId) ? net : 0));

  const before = movements.filter(({ day }) => day < firstDay);
  const byMonth = Map.groupBy(movements, ({ day }) => day.slice(0, 7));
  // `cash` and `assets` begin at the balance before the window and grow inside the loop, so a
  // month without postings repeats the previous balance.
  let [cash, assets] = [netOf(before, cashIds), netOf(before, assetIds)];
  const months = Array.from({ length: 12 }, (_, index): MonthFigures => {
    const month = addMonths(firstDay, index).slice(0, 7);
    const own = byMonth.get(month) ?? [];
    cash += netOf(own, cashIds);
    assets += netOf(own, assetIds);
    // Revenue is posted as credit and so nets negative; the sign is turned for display.
    return {
      month,
      revenue: fromMinorUnits(-netOf(own, revenueIds)),
      expenses: fromMinorUnits(netOf(own, expenseIds)),
      cash: fromMinorUnits(cash),
      assets: fromMinorUnits(assets),
    };
  });
  // With no postings the months are all zero, and there is no first day to start the daily series
  // from.
  if (!movements[0]) return { months, days: [] };

  const leadIn = addDays(movements[0].day, -LEAD_IN_DAYS);
  // Days are ISO text, so comparing them as strings follows the calendar. A first posting on 10
  // May starts the chart on 3 May, but never before the twelve months.
  const start = leadIn > firstDay ? leadIn : firstDay;
  const byDay = Map.groupBy(movements, ({ day }) => day);
  // The set is spread into an array because a Set turns into an empty object in JSON.
  const moneyOut = moneyOutByDay(context, { branchIds, from: start, to: lastDay }, [...cashIds]);
  let netWorth = netOf(
    movements.filter(({ day }) => day < start),
    wealthIds,
  );

  // The 1 includes the last day itself. Here `expense` is cash paid out, whereas the monthly
  // `expenses` come from expense accounts.
  const days = Array.from({ length: daysBetween(start, lastDay) + 1 }, (_, index): DayFigures => {
    const date = addDays(start, index);
    const own = byDay.get(date) ?? [];
    netWorth += netOf(own, wealthIds);
    return {
      date,
      revenue: fromMinorUnits(-netOf(own, revenueIds)),
      expense: fromMinorUnits(moneyOut.get(date) ?? 0),
      netWorth: fromMinorUnits(netWorth),
    };
  });
  return { months, days };
}
