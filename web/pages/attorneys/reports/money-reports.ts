/*
 * Builds the reports on unbilled work, lawyer time, trust money, referral fees, expenses and
 * unpaid invoices. A builder asks firm for its data, unwraps the result with mapResult, and hands
 * rows, headline figures and columns to table. The exported map joins builders to report keys. The
 * reports screen looks them up there and reads how many parameters each one declares, so adding or
 * dropping a period parameter, or giving it a default value, also changes whether the report
 * counts as undated.
 */
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { firmTeam, personLabel } from '../pickers/team.ts';
import { type Column, during, figure, money, table } from './report-parts.ts';

/**
 * Shared opening columns of the work-in-progress and trust tables. The row type asks only for two
 * optional fields, so both reply shapes fit without a cast.
 */
const CASE_COLUMNS: Column<{ matterNo?: string | undefined; title?: string }>[] = [
  ['No.', 'Na.', (row) => row.matterNo],
  ['Title', 'Kichwa', (row) => shownName(row.title)],
];

const wip = async () =>
  mapResult(await firm.call('GET /attorneys/reports/wip'), ({ totals = {}, matters = [] }) =>
    table(
      matters,
      [
        figure('WIP', 'Isiyotozwa', money(totals.totalWipTzs)),
        figure('Unbilled minutes', 'Dakika zisizotozwa', totals.unbilledMinutes),
        figure('Litigation / Cases', 'Mashauri', matters.length),
      ],
      [
        ...CASE_COLUMNS,
        ['Minutes', 'Dakika', (row) => row.unbilledMinutes ?? 0],
        ['Time', 'Muda', (row) => money(row.unbilledTimeValueTzs)],
        ['Expenses', 'Gharama', (row) => money(row.unbilledExpenseTzs)],
        ['Total', 'Jumla', (row) => money(row.totalWipTzs)],
      ],
    ),
  );

/**
 * The period goes to the server in the query, so the rows are not filtered again here. A null
 * period asks for all time through during.
 */
async function utilization(period: Period | null) {
  // The cells call personLabel synchronously, so the team has to be loaded before any row is
  // mapped. Both requests start together, and only the report's own result is kept.
  const [worked] = await Promise.all([
    firm.call('GET /attorneys/reports/lawyer-utilization', during(period)),
    firmTeam.load(),
  ]);
  return mapResult(worked, ({ lawyers = [] }) =>
    table(
      lawyers,
      [figure('Lawyers', 'Mawakili', lawyers.length)],
      [
        ['Lawyer', 'Wakili', (row) => personLabel(row.userId)],
        ['Minutes', 'Dakika', (row) => row.minutes ?? 0],
        ['Billable', 'Zinazotozwa', (row) => row.billableMinutes ?? 0],
        ['Value', 'Thamani', (row) => money(row.billableValueTzs)],
        ['Entries', 'Maingizo', (row) => row.entryCount ?? 0],
      ],
    ),
  );
}

/**
 * Here the totals sit beside matters at the top level of the reply, not in a nested totals object
 * as in wip, so the rest pattern gathers them.
 */
const trust = async () =>
  mapResult(await firm.call('GET /attorneys/reports/trust-summary'), ({ matters = [], ...totals }) =>
    table(
      matters,
      [
        figure('Available', 'Iliyopo', money(totals.totalAvailableTzs)),
        figure('Held in Accounting', 'Iliyo kwenye Uhasibu', money(totals.accountingHeldTzs)),
      ],
      [
        ...CASE_COLUMNS,
        ['Available', 'Iliyopo', (row) => money(row.availableTzs)],
        ['GL held', 'Kwenye leja', (row) => money(row.accountingHeldTzs)],
      ],
    ),
  );

const referralReturns = async () =>
  mapResult(await firm.call('GET /attorneys/reports/referral-roi'), ({ totals = {}, partners = [] }) =>
    table(
      partners,
      [
        figure('Referrals', 'Uelekezaji', totals.referrals),
        figure('Completed', 'Zilizokamilika', totals.completed),
        figure('Accrued', 'Zilizolimbikizwa', money(totals.accruedFeeTzs)),
        figure('Paid', 'Zilizolipwa', money(totals.paidFeeTzs)),
      ],
      [
        ['Firm', 'Kampuni', (row) => shownName(row.firmName)],
        ['Out', 'Iliyotoka', (row) => row.outgoing ?? 0],
        ['In', 'Iliyoingia', (row) => row.incoming ?? 0],
        ['Done', 'Tayari', (row) => row.completed ?? 0],
        ['Accrued', 'Zilizolimbikizwa', (row) => money(row.accruedFeeTzs)],
        ['Paid', 'Zilizolipwa', (row) => money(row.paidFeeTzs)],
      ],
    ),
  );

/**
 * The request carries no period: the full list is fetched and narrowed here, and both figures are
 * taken after that filter.
 */
const expenseRegister = async (period: Period | null) =>
  mapResult(await firm.rows('GET /attorneys/expenses', 'expenses?'), (all) => {
    // Date and amount are settled once, so the filter, the total and the cells agree. Only null or
    // undefined falls through: with amountTzs missing and amount 5000 the row counts 5000, but
    // with amountTzs 0 it stays 0.
    const expenses = all
      .map((row) => ({ ...row, at: row.incurredAt ?? row.createdAt, amount: row.amountTzs ?? row.amount ?? 0 }))
      .filter(({ at }) => inPeriod(at, period));
    return table(
      expenses,
      [
        figure('Items', 'Idadi', expenses.length),
        figure('Total', 'Jumla', money(sumBy(expenses, ({ amount }) => amount))),
      ],
      [
        ['When', 'Lini', (row) => formatDateTime(row.at)],
        ['Case', 'Shauri', (row) => row.matterNo ?? row.matterId],
        ['Amount', 'Kiasi', (row) => money(row.amount)],
        ['Note', 'Maelezo', (row) => shownName(row.description ?? row.note)],
      ],
    );
  });

const unpaidInvoices = async () =>
  mapResult(await firm.call('GET /attorneys/today'), ({ unpaidInvoiceCount = 0, unpaidInvoiceOutstandingTzs }) => {
    // One object serves as both a headline figure and a table row, because a figure carries the
    // label and value that the columns below read.
    const outstanding = figure('Outstanding', 'Deni', money(unpaidInvoiceOutstandingTzs));
    return table(
      [{ label: lang('Unpaid invoices', 'Ankara zisizolipwa'), value: unpaidInvoiceCount }, outstanding],
      [figure('Count', 'Idadi', unpaidInvoiceCount), outstanding],
      [
        ['Metric', 'Kipimo', (row) => row.label],
        ['Value', 'Thamani', (row) => row.value],
      ],
    );
  });

export const MONEY_REPORTS = {
  wip,
  utilization,
  trust,
  'referral-roi': referralReturns,
  'expense-register': expenseRegister,
  'unpaid-invoices': unpaidInvoices,
};
