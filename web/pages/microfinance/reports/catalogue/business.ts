/*
 * Defines the business reports as descriptors, whose `build` functions turn a scope into summary
 * figures, a table or both. `loans`, `clients` and `payments` in the scope have passed the
 * filters, while `data` holds every record, so the source that a report reads decides whether the
 * filters affect it. The period and client segment reports are generated from small lists and
 * joined with the handwritten ones in `businessReports`. Sums go through the shared builders,
 * which count reversed payments as 0 and keep written-off loans out of portfolio and arrears.
 */
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { moneyCell } from '#documents/reports/report.ts';
import { type ReportClient, type ReportLoan, type ReportPayment, standing } from '../report-records.ts';
import {
  collectedCell,
  type Column,
  figure,
  type Group,
  groupsOf,
  lateOver,
  monthOf,
  owedCell,
  owedOn,
  paidIn,
  type PaymentPart,
  portfolioCell,
  portfolioOf,
  principalCell,
  principalOf,
  type ReportDescriptor,
  revenueCell,
  running,
  say,
  type Scope,
  share,
  sortedGroupsOf,
  table,
  totalFigure,
  type Words,
} from './builders.ts';
import { BY, CLIENT, LOAN, LOANS, MONTH, paymentGroups, statusTable } from './columns.ts';

/**
 * In days, counted back from today.
 */
const NEW_FOR_DAYS = 30;

/**
 * Counts what `running` lets through, which can include loans whose status is not literally
 * 'active', such as rescheduled ones.
 */
const activeLoans = (loans: ReportLoan[]) => figure('Active loans', 'Mikopo hai', running(loans).length);
/**
 * Everything received less the principal of the given loans, so it is negative when more was lent
 * than collected: 300,000 in and 500,000 out give -200,000.
 */
const netCash = (loans: ReportLoan[], payments: ReportPayment[]) =>
  moneyCell(paidIn(payments, 'totalAmount') - principalOf(loans));
/**
 * Loans without a payout date are removed first; otherwise they would form a group with an empty
 * month. The keys are the first seven characters of the date, such as 2024-03, so sorting them as
 * text puts the months in order.
 */
const paidOutByMonth = (loans: ReportLoan[]) =>
  sortedGroupsOf(
    loans.filter(({ disbursedAt }) => disbursedAt),
    ({ disbursedAt }) => monthOf(disbursedAt),
  );

/**
 * Leaves out written-off loans, so a group's portfolio can be smaller than the sum of its loans'
 * outstanding principal.
 */
const GLP: Column<Group<ReportLoan>> = ['GLP', 'GLP', ({ rows }) => portfolioCell(rows)];
/**
 * The full outstanding principal of the late loans, not just the overdue instalments. The limit is
 * exclusive: a loan exactly 30 days late is not counted.
 */
const PAR_30: Column<Group<ReportLoan>> = ['PAR>30', 'PAR>30', ({ rows }) => owedCell(lateOver(rows, 30))];

/**
 * The key becomes part of the report's id, so changing it changes the id under which the report is
 * found.
 */
const PERIODS: [key: string, period: Words, title: Words][] = [
  ['daily', ['Daily', 'Siku'], ['Daily Summary', 'Muhtasari wa Siku']],
  ['weekly', ['Weekly', 'Wiki'], ['Weekly Summary', 'Muhtasari wa Wiki']],
  ['monthly', ['Monthly', 'Mwezi'], ['Monthly Summary', 'Muhtasari wa Mwezi']],
  ['quarterly', ['Quarterly', 'Robo mwaka'], ['Quarterly Summary', 'Muhtasari wa Robo Mwaka']],
  ['annual', ['Annual', 'Mwaka'], ['Annual Summary', 'Muhtasari wa Mwaka']],
];

/**
 * The period is only a label: no dates are derived from it. What these reports contain depends on
 * the dates in the filters, and they differ from one another in id, title and the 'Period' figure.
 */
const periodSummaries = PERIODS.map(([key, period, title]): ReportDescriptor => ({
  id: `biz.${key}_summary`,
  title,
  description: ['Payouts and collections of the chosen dates.', 'Utoaji na makusanyo ya tarehe ulizochagua.'],
  // Says 'All-time' beside the period when no dates were chosen, so that a daily summary of
  // everything is not mistaken for one day.
  build: ({ data, loans, payments, isAllTime }) => ({
    summary: [
      figure('Period', 'Kipindi', dotted(say(period), isAllTime && lang('All-time', 'Vipindi vyote'))),
      figure('Loans disbursed', 'Iliyotolewa', loans.length),
      figure('Total principal', 'Jumla ya mtaji', principalCell(loans)),
      figure('Total collected', 'Iliyokusanywa', collectedCell(payments)),
      figure('Payments received', 'Malipo', standing(payments).length),
    ],
    ...table(data, loans, [
      LOAN.number,
      LOAN.client,
      ['Disbursed', 'Tarehe', (loan) => calendarDay(loan.disbursedAt)],
      LOAN.principal,
      LOAN.status,
    ]),
  }),
}));

/**
 * A client without a status counts as active. The stored status is put in lower case before
 * comparing, so `wanted` must be in lower case as well.
 */
const hasStatus = (wanted: string) => (client: ReportClient) => (client.status || 'active').toLowerCase() === wanted;
/**
 * The limit is inclusive: a client registered exactly 30 days ago is still new. Today is read at
 * each test, so the window moves along with the calendar.
 */
const isNew = ({ createdAt }: ReportClient) => calendarDay(createdAt) >= addDays(today(), -NEW_FOR_DAYS);

/**
 * The segments may overlap. A client registered last week without a status is in both the new and
 * the active report, so their totals cannot be added up.
 */
const SEGMENTS: [key: string, title: Words, test: (client: ReportClient) => boolean][] = [
  ['new', ['New Clients Report', 'Wateja Wapya'], isNew],
  ['active', ['Active Clients Report', 'Wateja Hai'], hasStatus('active')],
  ['dormant', ['Dormant Clients Report', 'Wateja Wasioshughulika'], hasStatus('dormant')],
  ['closed', ['Closed Clients Report', 'Wateja Waliofungwa'], hasStatus('closed')],
];

const clientSegments = SEGMENTS.map(([key, title, test]): ReportDescriptor => ({
  id: `biz.customers_${key}`,
  title,
  description: [`Clients segmented as ${key}.`, 'Wateja kwa hali.'],
  build({ data, clients }) {
    // The segment's test narrows the clients that already passed the filters. The total and the
    // table both use this list and so agree.
    const listed = clients.filter(test);
    const columns = [CLIENT.number, CLIENT.name, CLIENT.phone, CLIENT.branch, CLIENT.created];
    return { summary: [totalFigure(listed)], ...table(data, listed, columns) };
  },
}));

/** A branch that lent nothing in the chosen days may still have collected. */
function branchPerformance(scope: Scope) {
  // Loans and payments are grouped apart by the same branch definition, so that their keys can be
  // matched below.
  const lent = new Map(groupsOf(scope.loans, BY.branch.keyOf).map(({ key, rows }) => [key, rows]));
  const paid = new Map(paymentGroups(scope, BY.branch).map(({ key, rows }) => [key, rows]));
  // Joins the keys of both sides without duplicates. Branches with loans come first, then those
  // with payments only, which get an empty list of loans and so show zero lending beside what they
  // collected.
  const branches = [...new Set([...lent.keys(), ...paid.keys()])].map((key) => ({ key, rows: lent.get(key) ?? [] }));
  // The last column divides the late principal by the branch's portfolio: 200,000 out of 1,000,000
  // is 20%. A branch with no portfolio shows 0% and is not divided by zero.
  return table(scope.data, branches, [
    BY.branch.column,
    LOANS.count,
    LOANS.disbursed,
    ['Collected', 'Iliyokusanywa', ({ key }) => collectedCell(paid.get(key) ?? [])],
    GLP,
    PAR_30,
    ['PAR>30 %', 'PAR>30 %', ({ rows }) => share(owedOn(lateOver(rows, 30)), portfolioOf(rows))],
  ]);
}

function revenueByMonth({ data, earnings }: Scope) {
  // Makes a column that sums one part of the payments in a month.
  const part = (english: string, swahili: string, field: PaymentPart): Column<Group<ReportPayment>> => [
    english,
    swahili,
    ({ rows }) => moneyCell(paidIn(rows, field)),
  ];
  // Groups `earnings`, not the `payments` that the cash reports use. One without a date falls
  // under an empty key, which sorts first.
  const months = sortedGroupsOf(earnings, ({ paymentDate }) => monthOf(paymentDate));
  // The total leaves principal out, since money paid back is not income: 500 of principal, 50 of
  // interest, 10 of fees and 5 of penalty give 65.
  return table(data, months, [
    MONTH,
    part('Principal', 'Mtaji', 'principalApplied'),
    part('Interest', 'Riba', 'interestApplied'),
    part('Fees', 'Ada', 'feesApplied'),
    part('Penalty', 'Faini', 'penaltyApplied'),
    ['Revenue total', 'Jumla', ({ rows }) => revenueCell(rows)],
  ]);
}

/**
 * Sets the principal paid out in each month against what was collected in it. The two sides are
 * grouped by different dates, the loan's payout and the payment's own, so a month's collections
 * mostly belong to loans of other months or may have no loan beside them.
 */
function paidOutAgainstCollected({ data, loans, payments }: Scope) {
  const lent = new Map(paidOutByMonth(loans).map(({ key, rows }) => [key, rows]));
  const paid = Map.groupBy(payments, ({ paymentDate }) => monthOf(paymentDate));
  // A month found on just one side still gets a row, with an empty list for the other. The keys
  // are year and month, so the plain text sort is by time.
  const months = [...new Set([...lent.keys(), ...paid.keys()])]
    .sort()
    .map((month) => ({ month, paidOut: lent.get(month) ?? [], received: paid.get(month) ?? [] }));
  return table(data, months, [
    ['Month', 'Mwezi', ({ month }) => month],
    ['Disbursed', 'Iliyotolewa', ({ paidOut }) => principalCell(paidOut)],
    ['Collected', 'Iliyokusanywa', ({ received }) => collectedCell(received)],
    ['Net', 'Net', ({ paidOut, received }) => netCash(paidOut, received)],
  ]);
}

/**
 * The order here is the order of the exported list. Ids must stay unique, including those that the
 * two spread lists generate.
 */
export const businessReports: ReportDescriptor[] = [
  {
    id: 'biz.portfolio_overview',
    title: ['Portfolio Overview', 'Muhtasari wa Portfolio'],
    description: [
      'What was lent and collected, and how much is at risk.',
      'Kilichokopeshwa, kilichokusanywa na kilicho hatarini.',
    ],
    // PAR is a share of the portfolio, while NPL is an amount of money: the outstanding principal
    // of loans more than 90 days late. Those loans are also part of the PAR figure, as 90 days is
    // beyond its limit of 30.
    build: ({ data, clients, loans, payments }) => ({
      summary: [
        figure('Total clients', 'Wateja', clients.length),
        activeLoans(loans),
        figure('Total disbursed', 'Iliyotolewa', principalCell(loans)),
        figure('Total collected', 'Iliyokusanywa', collectedCell(payments)),
        figure('GLP (outstanding)', 'GLP', portfolioCell(loans)),
        figure('PAR > 30', 'PAR > 30', share(owedOn(lateOver(loans, 30)), portfolioOf(loans))),
        figure('NPL (> 90 days)', 'NPL', owedCell(lateOver(loans, 90))),
      ],
      ...statusTable(data, loans),
      signatures: ['Loan Manager', 'Branch Manager'],
    }),
  },
  {
    id: 'biz.executive_summary',
    title: ['Executive Summary', 'Muhtasari wa Uongozi'],
    description: ['The key figures on one page.', 'Takwimu kuu katika ukurasa mmoja.'],
    // The client count comes from `data` and so ignores the filters, while the loan and payment
    // figures follow them. Interest is summed from `payments`, but fees and penalties from
    // `earnings`.
    build: ({ data, loans, payments, earnings }) => ({
      summary: [
        figure('Total clients', 'Wateja', data.clients.length),
        activeLoans(loans),
        figure('Disbursed', 'Iliyotolewa', principalCell(loans)),
        figure('Collected', 'Iliyokusanywa', collectedCell(payments)),
        figure('Interest revenue', 'Mapato ya riba', moneyCell(paidIn(payments, 'interestApplied'))),
        figure('Fees + penalties', 'Ada na faini', moneyCell(paidIn(earnings, 'feesApplied', 'penaltyApplied'))),
        figure('Gross loan portfolio', 'GLP', portfolioCell(loans)),
      ],
      signatures: ['Chief Executive', 'Compliance Officer'],
    }),
  },
  ...periodSummaries,
  {
    id: 'biz.branch_performance',
    title: ['Branch Performance', 'Utendaji wa Matawi'],
    description: ['Lending, collections and risk of each branch.', 'Mikopo, makusanyo na hatari za kila tawi.'],
    build: branchPerformance,
  },
  {
    id: 'biz.product_performance',
    title: ['Performance by Product', 'Utendaji kwa Bidhaa'],
    description: ['All loans of each product, whatever the filters.', 'Mikopo yote ya kila bidhaa, bila vichujio.'],
    // Reads `data.loans` so that the filters do not apply, as the description promises. The last
    // column counts loans and not money: one day late is enough, and written-off loans are left
    // out.
    build: ({ data }) =>
      table(data, groupsOf(data.loans, BY.product.keyOf), [
        BY.product.column,
        LOANS.count,
        LOANS.disbursed,
        ['Outstanding', 'Deni', ({ rows }) => portfolioCell(rows)],
        ['In arrears', 'Madeni', ({ rows }) => lateOver(rows, 0).length],
      ]),
  },
  {
    id: 'biz.officer_performance',
    title: ['Officer Performance', 'Utendaji wa Maafisa'],
    description: ['The portfolio that each officer manages.', 'Mikopo anayosimamia kila afisa.'],
    // Uses the filtered loans, unlike the report by product. Officers appear in the order in which
    // their loans are first met, not by name.
    build: ({ data, loans }) =>
      table(data, groupsOf(loans, BY.officer.keyOf), [BY.officer.column, LOANS.count, LOANS.disbursed, GLP, PAR_30]),
  },
  {
    id: 'biz.disbursement_trend',
    title: ['Disbursements by Month', 'Utoaji kwa Mwezi'],
    description: ['All payouts, whatever the filters.', 'Mikopo yote iliyotolewa, bila vichujio.'],
    // Covers all payouts regardless of the chosen dates. A month without any payout has no row, so
    // the months listed may have gaps.
    build: ({ data }) => table(data, paidOutByMonth(data.loans), [MONTH, LOANS.count, LOANS.disbursed]),
  },
  {
    id: 'biz.revenue_monthly',
    title: ['Revenue by Month', 'Mapato kwa Mwezi'],
    description: ['Interest, fees and penalties received each month.', 'Riba, ada na faini zilizopokelewa kila mwezi.'],
    // The table is built from the whole scope, and the signature lines are added to it afterwards.
    build: (scope) => ({ ...revenueByMonth(scope), signatures: ['Accountant', 'CFO'] }),
  },
  {
    id: 'biz.revenue',
    title: ['Revenue Summary', 'Muhtasari wa Mapato'],
    description: ['What repayments and payouts have earned.', 'Mapato yaliyotokana na marejesho na utoaji.'],
    // A single figure with the same parts as the monthly report's total, taken from the same
    // `earnings`.
    build: ({ earnings }) => ({
      summary: [figure('Revenue (interest+fees+penalty)', 'Mapato', revenueCell(earnings))],
    }),
  },
  {
    id: 'biz.cash_position',
    title: ['Cash Position', 'Hali ya Pesa'],
    description: ['Money collected, less money lent.', 'Pesa iliyokusanywa, ukitoa iliyokopeshwa.'],
    // The net figure is worked out from the same loans and payments as the two above it, so it
    // equals the first less the second.
    build: ({ loans, payments }) => ({
      summary: [
        figure('Collected', 'Iliyokusanywa', collectedCell(payments)),
        figure('Disbursed', 'Iliyotolewa', principalCell(loans)),
        figure('Net cash position', 'Hali ya pesa', netCash(loans, payments)),
      ],
    }),
  },
  {
    id: 'biz.disb_vs_coll',
    title: ['Disbursement vs Collection', 'Utoaji dhidi ya Makusanyo'],
    description: ['Money out and money in, month by month.', 'Pesa iliyotoka na iliyoingia, mwezi kwa mwezi.'],
    build: paidOutAgainstCollected,
  },
  ...clientSegments,
];
