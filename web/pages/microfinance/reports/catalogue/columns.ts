/*
 * Holds the columns, groupings and ready-made tables that the reports share, so that the same
 * value looks the same in each of them. A column is a tuple of an English heading, a Swahili
 * heading and a function that gets the row, and the report data if it needs to look up a name.
 * Reports pick single columns by key or take a whole set through `loanTable` and `paymentTable`.
 * For grouped tables, a `Grouping` pairs the function that makes the key with the column that
 * turns the key back into a name.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { riskGrades } from '#features/microfinance/client-terms.ts';
import { frequencies, paymentMethods, statusLook } from '#features/microfinance/terms.ts';
import {
  officerOf,
  type ReportClient,
  type ReportData,
  type ReportLoan,
  type ReportPayment,
} from '../report-records.ts';
import {
  bandedGroupsOf,
  type Bands,
  type Column,
  type Group,
  groupKey,
  groupSize,
  groupsOf,
  owedCell,
  principalCell,
  running,
  type Scope,
  table,
  type Words,
} from './builders.ts';

/** The list of clients holds only the active branch's, so a loan's own name for its borrower stands in. */
export function borrowerOf(loan: ReportLoan | undefined, data: ReportData): string | undefined {
  // The loan may be undefined, because a payment's loan is not certain to be found. The result is
  // then whatever name the data gives for no client, or undefined.
  return data.clientName(loan?.clientId) || loan?.clientName;
}

/** A stored status as the lists show it: `written_off` is "Written off". */
export const statusWord = (status: string | null | undefined) => status && statusLook(status).label;

/**
 * An empty rating is passed on as it is, so the vocabulary is asked only about ratings that exist.
 */
export const riskWord = (rating: string | null | undefined) => rating && riskGrades.label(rating);

/**
 * The order of the keys is the order of the columns in `loanTable`, and a key added here adds a
 * column to each report that uses it. Missing amounts and day counts become 0. The term joins the
 * number of instalments and the frequency, and trimming removes the space left when either is
 * missing. `satisfies` checks the tuples but keeps the exact keys, so a misspelt one is a type
 * error.
 */
export const LOAN = {
  number: ['Loan #', 'Mkopo', (loan) => loan.loanNumber],
  client: ['Client', 'Mteja', borrowerOf],
  phone: [
    'Phone',
    'Simu',
    (loan, data) => formatPhone(data.client(loan.clientId)?.phoneNumber || loan.clientPhoneNumber),
  ],
  product: ['Product', 'Bidhaa', (loan) => loan.productName],
  principal: ['Principal', 'Mtaji', (loan) => loan.principalAmount ?? 0],
  rate: ['Interest %', 'Riba %', (loan) => loan.interestRatePerAnnum ?? 0],
  term: [
    'Term',
    'Muda',
    ({ totalInstallments, installmentFrequency: often }) =>
      [totalInstallments, often && frequencies.label(often).toLowerCase()].join(' ').trim(),
  ],
  disbursed: ['Disbursed', 'Iliyotolewa', (loan) => calendarDay(loan.disbursedAt)],
  maturity: ['Maturity', 'Mwisho', (loan) => calendarDay(loan.maturityDate)],
  repaid: ['Repaid', 'Iliyolipwa', (loan) => loan.totalRepaid ?? 0],
  outstanding: ['Outstanding', 'Deni', (loan) => loan.outstandingPrincipal ?? 0],
  overdue: ['Days overdue', 'Siku', (loan) => loan.daysInArrears ?? 0],
  officer: ['Officer', 'Afisa', (loan, data) => data.userName(officerOf(loan))],
  branch: ['Branch', 'Tawi', (loan, data) => data.branchName(loan.branchId)],
  status: ['Status', 'Hali', (loan) => statusWord(loan.status)],
} satisfies Record<string, Column<ReportLoan>>;

/**
 * Here too the order of the keys is the order of the columns. A payment stores only the id of its
 * loan, so the loan number and the borrower are looked up through the data. Without a payment
 * number, the first 8 characters of the id stand in.
 */
export const PAYMENT = {
  number: ['Payment #', 'Malipo', (payment) => payment.paymentNumber || payment.paymentId.slice(0, 8)],
  loan: ['Loan #', 'Mkopo', (payment, data) => data.loan(payment.loanId)?.loanNumber],
  client: ['Client', 'Mteja', (payment, data) => borrowerOf(data.loan(payment.loanId), data)],
  date: ['Date', 'Tarehe', (payment) => calendarDay(payment.paymentDate)],
  amount: ['Amount', 'Kiasi', (payment) => payment.totalAmount ?? 0],
  principal: ['Principal', 'Mtaji', (payment) => payment.principalApplied ?? 0],
  interest: ['Interest', 'Riba', (payment) => payment.interestApplied ?? 0],
  fees: ['Fees', 'Ada', (payment) => payment.feesApplied ?? 0],
  penalty: ['Penalty', 'Faini', (payment) => payment.penaltyApplied ?? 0],
  method: ['Method', 'Njia', (payment) => payment.method && paymentMethods.label(payment.method)],
  status: ['Status', 'Hali', (payment) => statusWord(payment.status)],
} satisfies Record<string, Column<ReportPayment>>;

/**
 * A branch whose name cannot be found is shown by its id, so the cell still tells branches apart.
 */
export const CLIENT = {
  number: ['Client #', 'Namba', (client) => client.clientNumber],
  name: ['Name', 'Jina', (client) => clientDisplayName(client)],
  phone: ['Phone', 'Simu', (client) => formatPhone(client.phoneNumber)],
  district: ['District', 'Wilaya', (client) => client.district],
  branch: ['Branch', 'Tawi', ({ branchId }, data) => data.branchName(branchId) || branchId],
  risk: ['Risk', 'Hatari', (client) => riskWord(client.riskRating)],
  created: ['Created', 'Tarehe', (client) => calendarDay(client.createdAt)],
} satisfies Record<string, Column<ReportClient>>;

/**
 * Columns for rows that are groups of loans. `principal` and `disbursed` work out the same sum
 * under different headings, so a report can pick the word that suits it.
 */
export const LOANS = {
  count: ['Loans', 'Mikopo', groupSize],
  principal: ['Principal', 'Mtaji', ({ rows }) => principalCell(rows)],
  disbursed: ['Disbursed', 'Iliyotolewa', ({ rows }) => principalCell(rows)],
  outstanding: ['Outstanding', 'Deni', ({ rows }) => owedCell(rows)],
} satisfies Record<string, Column<Group<ReportLoan>>>;

/**
 * Typed for groups of unknown rows because it reads only the size, so it fits groups of loans and
 * of payments alike.
 */
export const COUNT: Column<Group<unknown>> = ['Count', 'Idadi', groupSize];
export const MONTH: Column<Group<unknown>> = ['Month', 'Mwezi', groupKey];

export const loanTable = (data: ReportData, loans: readonly ReportLoan[]) => table(data, loans, Object.values(LOAN));

export const paymentTable = (data: ReportData, payments: readonly ReportPayment[]) =>
  table(data, payments, Object.values(PAYMENT));

/** A way to group loans, or payments by their loans, with the column that names each group. */
export interface Grouping {
  /**
   * Has to cope with undefined, which it gets when a payment's loan is not in the data, and must
   * still return a key.
   */
  keyOf: (loan: ReportLoan | undefined) => string;
  column: Column<Group<unknown>>;
}

/**
 * Each key function falls back to a fixed word when the id is missing, so those rows form a group
 * of their own instead of dropping out. The word is no real id, so the product and branch columns
 * find no name for it and show the key itself.
 */
export const BY = {
  product: {
    keyOf: (loan) => loan?.productId || 'unknown',
    column: ['Product', 'Bidhaa', (group, data) => data.productName(group.key) || groupKey(group)],
  },
  branch: {
    keyOf: (loan) => loan?.branchId || 'unassigned',
    column: ['Branch', 'Tawi', (group, data) => data.branchName(group.key) || groupKey(group)],
  },
  officer: {
    // The column must not look up `unassigned` as if it were a user: a loan without an officer is
    // to read "Unassigned", which differs from an officer who can no longer be found.
    keyOf: (loan) => officerOf(loan) || 'unassigned',
    column: [
      'Officer',
      'Afisa',
      (group, data) => (group.key !== 'unassigned' && data.userName(group.key)) || groupKey(group),
    ],
  },
} satisfies Record<string, Grouping>;

export function paymentGroups(
  { data, payments }: Pick<Scope, 'data' | 'payments'>,
  { keyOf }: Pick<Grouping, 'keyOf'>,
) {
  // Payments have no product, branch or officer of their own here, so each is grouped by its loan.
  // One whose loan is missing goes to the fallback group, and the groups still add up to all
  // payments.
  return groupsOf(payments, ({ loanId }) => keyOf(data.loan(loanId)));
}

export function statusTable(data: ReportData, loans: readonly ReportLoan[]) {
  // Loans without a status are gathered under `unknown`, so the counts add up to the number of
  // loans given.
  const groups = groupsOf(loans, ({ status }) => status || 'unknown');
  return table(data, groups, [
    ['Status', 'Hali', ({ key }) => statusWord(key)],
    COUNT,
    LOANS.principal,
    LOANS.outstanding,
  ]);
}

/**
 * Each number is the last day that belongs to the band: 30 days late is in 1-30, and 31 is in
 * 31-60. The infinite limit takes everything beyond 180.
 */
const AGEING: Bands = [
  ['current', 0],
  ['1-30', 30],
  ['31-60', 60],
  ['61-90', 90],
  ['91-180', 180],
  ['180+', Infinity],
];

export function ageingTable({ data, loans }: Scope, countHeader: Words) {
  // Only running loans are aged, which leaves out written-off ones but keeps rescheduled ones. A
  // loan without a day count is treated as current.
  const groups = bandedGroupsOf(running(loans), AGEING, (loan) => loan.daysInArrears ?? 0);
  // `countHeader` is the pair of English and Swahili words. Spreading it in front of `groupSize`
  // makes a full column, so each report can name its count differently.
  return table(data, groups, [['Bucket', 'Kundi', groupKey], [...countHeader, groupSize], LOANS.outstanding]);
}
