/*
 * Turns a period book into the narrative, charts and tables of each kind of report. `ANALYSES`
 * picks the function by report type; that function groups the book's loans, payments or borrowers
 * and hands the groups to the builders in presenting.ts. The measures are shared between charts
 * and tables, so a figure shown in both comes from one calculation. The borrower helpers are
 * exported because the bot return counts borrowers by the same rules.
 */
import { addMonths, calendarDay, daysBetween, endOfMonth, startOfMonth } from '#contract/calendar-day.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { type Loan, PAR_BUCKETS, type ParBucket, type Payment } from '#contract/microfinance/loans/loan.ts';
import { HEALTHY_PAR_30 } from '#contract/microfinance/reports/bot-return.ts';
import type { Presentation, ReportType } from '#contract/microfinance/reports/generated-report.ts';
import { sumBy } from '#contract/money.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { shillings } from '../client-messages.ts';
import { portfolioOf } from '../portfolio/figures.ts';
import type { PeriodBook } from './period-book.ts';
import {
  COLLECTED,
  counted,
  DISBURSED,
  donutOf,
  type Group,
  grouped,
  type Measure,
  named,
  OUTSTANDING,
  percent,
  seriesOf,
  summed,
  tableOf,
} from './presenting.ts';

/**
 * Beyond this many days a chart would have too many bars to read, so `stepOf` changes to months.
 */
const MOST_DAYS_ONE_BY_ONE = 45;
/**
 * Both are counts of months, including the one in which the period ends.
 */
const TREND_MONTHS = { fewest: 6, most: 12 };

const BUCKET_NAMES: Record<ParBucket, string> = {
  current: 'Current',
  par1_30: '1-30 days',
  par31_90: '31-90 days',
  par91_180: '91-180 days',
  par181_360: '181-360 days',
  parOver360: '360+ days',
};

/**
 * Keyed by the payment's own method names, which differ from the keys of `PAID_BY`. Reports take
 * the first of each pair, the English one.
 */
const METHODS: Record<Payment['method'], readonly [english: string, swahili: string]> = {
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
  cheque: PAID_BY.cheque,
  standing_order: PAID_BY.standingOrder,
  direct_debit: PAID_BY.directDebit,
};
/**
 * Partial on purpose: a value outside this map gives undefined, which `demographics` shows as 'Not
 * recorded'.
 */
const GENDER_NAMES: Partial<Record<string, string>> = { female: 'Women', male: 'Men' };

/** A short period is told by the day, a longer one by the month. */
function stepOf({ period }: PeriodBook): (date: string) => string {
  // The length cuts a day such as 2024-03-15: ten characters keep the day, seven leave the month
  // 2024-03. A quarter spans about 90 days, so it is told by the month.
  const length = daysBetween(period.start, period.end) > MOST_DAYS_ONE_BY_ONE ? 7 : 10;
  return (date) => calendarDay(date).slice(0, length);
}

/**
 * Works from the live loans as they stood at the period's end, so the start of the period has no
 * effect on these figures.
 */
function ageing({ live, period }: PeriodBook): Presentation {
  const { grossLoanPortfolio, par30Ratio, buckets } = portfolioOf(live);
  // Built from the fixed list of buckets and not with `grouped`, so a band without loans keeps its
  // row and the bands stay in order of lateness instead of being sorted by name.
  const bands = PAR_BUCKETS.map((bucket) => ({
    name: BUCKET_NAMES[bucket],
    rows: live.filter(({ parBucket }) => parBucket === bucket),
  }));
  // Shortens the chart labels, for example '31-90 days' to '31-90'; 'Current' has nothing to
  // remove and stays as it is.
  const briefBands = bands.map((band) => ({ ...band, name: band.name.replace(' days', '') }));
  // `filter` makes a new array, so sorting it in place further down leaves the order of
  // `book.live` alone.
  const late = live.filter(({ daysInArrears }) => daysInArrears > 0);
  return {
    narrative: [
      `Portfolio quality remains ${par30Ratio > HEALTHY_PAR_30 ? 'outside' : 'within'} the healthy PAR30 target.`,
      `${percent(buckets.current, grossLoanPortfolio)}% of the portfolio is current as of ${period.end}.`,
    ],
    charts: [
      donutOf('Portfolio by age', bands, OUTSTANDING),
      seriesOf('bar', 'Loans by days late', briefBands, [counted('Loans')]),
    ],
    tables: [
      tableOf('Ageing', bands, [
        named('Bucket'),
        counted('Loans'),
        OUTSTANDING,
        ['Share', 'percent', (band) => percent(OUTSTANDING[2](band), grossLoanPortfolio)],
        summed<Loan>('Provision', (loan) => loan.outstandingPrincipal * loan.provisionRate),
      ]),
      tableOf(
        'Loans in arrears',
        late.sort((first, second) => second.daysInArrears - first.daysInArrears),
        [
          ['Loan', 'text', (loan) => loan.loanNumber],
          ['Client', 'text', (loan) => loan.clientName],
          ['Days late', 'count', (loan) => loan.daysInArrears],
          ['Arrears', 'currency', (loan) => loan.arrearsPrincipal + loan.arrearsInterest],
          ['Outstanding', 'currency', (loan) => loan.outstandingPrincipal],
        ],
      ),
    ],
  };
}

/**
 * Groups the same confirmed payments twice, by time and by method, so both tables add up to the
 * same total. A day or month without payments gets no bar, since groups arise only from rows that
 * exist.
 */
function collections(book: PeriodBook): Presentation {
  const { payments } = book;
  const step = stepOf(book);
  const steps = grouped(payments, ({ paymentDate }) => step(paymentDate));
  // Groups by the English name itself, which then serves as the label of the slice and the row.
  const methods = grouped(payments, ({ method }) => METHODS[method][0]);
  const total = shillings(sumBy(payments, ({ totalAmount }) => totalAmount));
  return {
    narrative: [
      `Collections in the selected period totaled ${total} across ${payments.length} confirmed transactions.`,
    ],
    charts: [seriesOf('bar', 'Collections over time', steps, [COLLECTED]), donutOf('By method', methods, COLLECTED)],
    tables: [
      tableOf('Collections over time', steps, [
        named('Period'),
        counted('Payments'),
        summed<Payment>('Principal', (payment) => payment.principalApplied),
        summed<Payment>('Interest', (payment) => payment.interestApplied),
        summed<Payment>('Fees and penalties', (payment) => payment.penaltyApplied + (payment.feesApplied ?? 0)),
        COLLECTED,
      ]),
      tableOf('By method', methods, [named('Method'), counted('Payments'), COLLECTED]),
    ],
  };
}

/**
 * Principal is counted in full here, before anything withheld at payout. Loans are placed by the
 * day they were paid out.
 */
function disbursements(book: PeriodBook): Presentation {
  const { paidOut } = book;
  const step = stepOf(book);
  const steps = grouped(paidOut, ({ disbursedAt }) => step(disbursedAt));
  const products = grouped(paidOut, ({ productName }) => productName);
  // The divisor falls back to 1 when nothing was paid out, so the average is 0 and not NaN. Two
  // loans of 300,000 and 500,000 give 400,000.
  const average = sumBy(paidOut, ({ principalAmount }) => principalAmount) / (paidOut.length || 1);
  return {
    narrative: [`Average ticket size over the selected period was ${shillings(average)}.`],
    charts: [
      seriesOf('bar', 'Disbursements over time', steps, [DISBURSED]),
      donutOf('By product', products, DISBURSED),
    ],
    tables: [
      tableOf('Loans disbursed', paidOut, [
        ['Loan', 'text', (loan) => loan.loanNumber],
        ['Client', 'text', (loan) => loan.clientName],
        ['Product', 'text', (loan) => loan.productName],
        ['Date', 'date', (loan) => calendarDay(loan.disbursedAt)],
        ['Principal', 'currency', (loan) => loan.principalAmount],
      ]),
    ],
  };
}

/** The live portfolio of each officer or product, and what it paid out and collected in the period. */
function performance(book: PeriodBook, heading: string, nameOf: (loan: Loan) => string) {
  // Payments carry a loan id but no officer or product, so this map leads from the loan to the
  // name of its row. A payment whose loan is not in the book matches no name and is counted in no
  // row.
  const names = new Map(book.loans.map((loan) => [loan.loanId, nameOf(loan)]));
  // Rows come from all loans of the book and not only the live ones, so a name whose loans are all
  // repaid still shows what it collected. Index 2 of a measure is its `valueOf`, called here on a
  // group made up for the purpose.
  const rows = grouped(book.loans, nameOf).map(({ name, rows: loans }) => ({
    name,
    ...portfolioOf(loans),
    disbursed: DISBURSED[2]({ name, rows: book.paidOut.filter(({ loanId }) => names.get(loanId) === name) }),
    collected: COLLECTED[2]({ name, rows: book.payments.filter(({ loanId }) => names.get(loanId) === name) }),
  }));
  // Taken from the rows themselves, so the measures below can read the spread portfolio figures as
  // well as `disbursed` and `collected`.
  type Figure = Measure<(typeof rows)[number], number>;
  const outstanding: Figure = ['Outstanding', 'currency', (row) => row.grossLoanPortfolio];
  const flows: Figure[] = [
    ['Disbursed', 'currency', (row) => row.disbursed],
    ['Collected', 'currency', (row) => row.collected],
  ];
  const charts = [donutOf('Portfolio', rows, outstanding), seriesOf('bar', 'Disbursed and collected', rows, flows)];
  const table = tableOf('Performance', rows, [
    named(heading),
    ['Active loans', 'count', (row) => row.activeLoans],
    outstanding,
    ['PAR30', 'percent', (row) => row.par30Ratio],
    ...flows,
  ]);
  return { rows, charts, tables: [table] };
}

function officers(book: PeriodBook, context: TenantContext): Presentation {
  // A loan without an officer, or whose officer is not among the listed members, falls under
  // 'Unassigned', so its money still appears in the table.
  const names = new Map(members.list(context).map(({ userId, fullName }) => [userId, fullName]));
  // `rows` is split off because it only feeds the narrative; the rest is already the charts and
  // tables of a presentation.
  const { rows, ...shown } = performance(
    book,
    'Officer',
    (loan) => names.get(loan.loanOfficerUserId ?? '') ?? 'Unassigned',
  );
  const { start, end } = book.period;
  return {
    ...shown,
    narrative: [`${rows.length} officers are included in this performance cut for ${start} to ${end}.`],
  };
}

function products(book: PeriodBook): Presentation {
  const { rows, ...shown } = performance(book, 'Product', ({ productName }) => productName);
  // Rows may include products whose loans are all closed, so only those with active loans are
  // counted as in use.
  const inUse = rows.filter(({ activeLoans }) => activeLoans > 0).length;
  return { ...shown, narrative: [`The portfolio is diversified across ${inUse} active product lines.`] };
}

/**
 * One person with live loans. `client` is undefined when no client record matches the loan, so
 * readers must allow for that.
 */
export interface Borrower {
  client: Client | undefined;
  owed: number;
}

/**
 * Grouping by client id counts a person once however many loans they hold: live loans of 200,000
 * and 50,000 become one borrower owing 250,000. The loans of a group share one client, so the
 * first is enough to find the record.
 */
export function activeBorrowers({ live, borrowerOf }: PeriodBook): Borrower[] {
  return grouped(live, ({ clientId }) => clientId).map((loans) => ({
    client: loans.rows[0] && borrowerOf(loans.rows[0]),
    owed: OUTSTANDING[2](loans),
  }));
}

/**
 * Sums over borrowers, whereas `OUTSTANDING` sums over loans; the two share a label but take
 * different rows.
 */
export const OWED = summed<Borrower>('Outstanding', ({ owed }) => owed);

/**
 * A borrower without a client record or with another gender value is left out, so the columns for
 * women and men can add up to less than the count of borrowers.
 */
export function ofGender(label: string, gender: string): Measure<Group<Borrower>, number> {
  return [label, 'count', ({ rows }) => rows.filter(({ client }) => client?.gender === gender).length];
}

function ageGroup(dateOfBirth: string | null | undefined, day: string): string {
  if (!dateOfBirth) return 'Not recorded';
  // Someone is under an age while that birthday still lies after `day`; days written year first
  // compare correctly as text. Born on 1990-06-15 and seen on 2024-12-31, a person has passed 25
  // but reaches 35 in 2025, so the group is '25-34'.
  const isUnder = (years: number) => addMonths(dateOfBirth, years * 12) > day;
  // Each group maps to the age that ends it. They must stay in rising order, because `find` takes
  // the first limit not yet reached.
  const groups = { '18-24': 25, '25-34': 35, '35-44': 45, '45-54': 55 };
  return Object.entries(groups).find(([, years]) => isUnder(years))?.[0] ?? '55+';
}

/**
 * Describes those who owe at the period's end, with ages taken on that day. Missing details go
 * under 'Not recorded' instead of being dropped, so each grouping still covers all borrowers.
 */
function demographics(book: PeriodBook): Presentation {
  const borrowers = activeBorrowers(book);
  const genders = grouped(borrowers, ({ client }) => GENDER_NAMES[client?.gender ?? ''] ?? 'Not recorded');
  const ages = grouped(borrowers, ({ client }) => ageGroup(client?.dateOfBirth, book.period.end));
  const regions = grouped(borrowers, ({ client }) => client?.region || 'Not recorded');
  const women = borrowers.filter(({ client }) => client?.gender === 'female').length;
  const measures = [counted('Borrowers'), ofGender('Women', 'female'), ofGender('Men', 'male'), OWED];
  return {
    narrative: [`${percent(women, borrowers.length)}% of active borrowers are women in the selected period.`],
    charts: [
      donutOf('By gender', genders, counted('Borrowers')),
      seriesOf('bar', 'By age', ages, [counted('Borrowers')]),
    ],
    tables: [
      tableOf('By age', ages, [named('Age'), ...measures]),
      tableOf('By region', regions, [named('Region'), ...measures]),
    ],
  };
}

/** Six month ends at least, since one or two make no trend. */
function trend({ period, loansOn }: PeriodBook): Presentation {
  // Counts back from the closing month. The first six are kept whatever the period, and older ones
  // only if the period reaches them: January to March gives October to March, a full calendar year
  // gives twelve. The list is then reversed so that charts run from old to new.
  const months = Array.from({ length: TREND_MONTHS.most }, (_, back) => addMonths(startOfMonth(period.end), -back))
    .filter((month, back) => back < TREND_MONTHS.fewest || month >= startOfMonth(period.start))
    .reverse()
    .map((month) => {
      // The closing month may be unfinished, so it is taken on the period's last day. A period
      // ending on 2024-03-20 shows March as of the 20th, while earlier months use their month end.
      const day = endOfMonth(month) < period.end ? endOfMonth(month) : period.end;
      // Each month rewinds the whole loan book to that day, so this costs up to twelve passes over
      // the loans.
      return { name: month.slice(0, 7), ...portfolioOf(loansOn(day)) };
    });
  type Figure = Measure<(typeof months)[number], number>;
  const outstanding: Figure = ['Outstanding', 'currency', (month) => month.grossLoanPortfolio];
  const atRisk: Figure[] = [
    ['PAR30', 'percent', (month) => month.par30Ratio],
    ['PAR90', 'percent', (month) => month.par90Ratio],
  ];
  // The months run from old to new by now, so the last one is the closing month.
  return {
    narrative: [`Latest month-end PAR30 is ${months.at(-1)?.par30Ratio ?? 0}%.`],
    charts: [
      seriesOf('line', 'Portfolio', months, [outstanding]),
      seriesOf('line', 'Portfolio at risk', months, atRisk),
    ],
    tables: [
      tableOf('Month ends', months, [
        named('Period'),
        ['Active loans', 'count', (month) => month.activeLoans],
        outstanding,
        ...atRisk,
      ]),
    ],
  };
}

/**
 * The record type demands an entry for each report type, so adding a type without an analysis
 * fails to compile. Analyses that do not need the context leave it out of their parameters.
 */
export const ANALYSES: Record<ReportType, (book: PeriodBook, context: TenantContext) => Presentation> = {
  aging_analysis: ageing,
  collection_report: collections,
  disbursement_report: disbursements,
  officer_performance: officers,
  product_performance: products,
  demographic_analysis: demographics,
  portfolio_trend: trend,
};
