/*
 * Holds the report filters and applies them to the loaded records. `filterState` carries the
 * current choice; `applyFilters` turns a `ReportData` and a set of filters into the loans,
 * clients, payments and earnings that a report counts. `rangeText` and `summarizeFilters` put the
 * same choice into words, and `rangeProblem` checks its dates. An empty string means "not set"
 * throughout, and the helpers rely on it to let records pass.
 */
import { signal } from '@preact/signals';
import { calendarDay, formatDayFirst } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { genders } from '#features/microfinance/client-terms.ts';
import type { Figure } from '#features/microfinance/papers/report-paper.tsx';
import { asWords, paymentMethods, statusLook } from '#features/microfinance/terms.ts';
import {
  officerOf,
  type ReportClient,
  type ReportData,
  type ReportLoan,
  type ReportPayment,
} from './report-records.ts';

/** Every value is text, and an empty one is not set. */
export const NO_FILTERS = {
  dateFrom: '',
  dateTo: '',
  branchId: '',
  loanOfficerId: '',
  productId: '',
  loanStatus: '',
  clientId: '',
  minAmount: '',
  maxAmount: '',
  daysInArrears: '',
  region: '',
  district: '',
  ward: '',
  gender: '',
  businessSector: '',
  kycStatus: '',
  paymentMethod: '',
};

/**
 * Derived from the blank set, so a filter added there is part of the type at once.
 */
export type Filters = typeof NO_FILTERS;

/**
 * Replace the whole object to change a filter; writing into it would alter the shared `NO_FILTERS`
 * and notify nobody.
 */
export const filterState = signal<Filters>(NO_FILTERS);

/**
 * An unset filter passes everything, while a set one rejects a record that lacks the value.
 */
const matches = (wanted: string, value: string | null | undefined) => !wanted || wanted === value;

/** A bound that is no number narrows nothing. */
const isBelow = (value: number | undefined, bound: string) => bound !== '' && (value ?? 0) < Number(bound);
/**
 * The bound itself passes: with a maximum of 500, an amount of 500 stays and 501 goes. A missing
 * amount counts as 0.
 */
const isAbove = (value: number | undefined, bound: string) => bound !== '' && (value ?? 0) > Number(bound);

/** A record without the date passes. */
function inRange(date: string | undefined, { dateFrom, dateTo }: Filters): boolean {
  // The day is worked out only when a bound is set; otherwise '' lets the record through.
  const day = dateFrom || dateTo ? calendarDay(date) : '';
  // Days are compared as text, which needs a year-first form on both sides. Both ends are
  // included, and an empty `dateFrom` sorts before any day, so it needs no test of its own.
  return !day || (day >= dateFrom && (!dateTo || day <= dateTo));
}

/**
 * Leaves out the dates, because `applyFilters` tests the payout day separately. The officer
 * matches in either of two roles: a loan with `loanOfficerId` A and `assignedOfficerId` B is found
 * under both A and B.
 */
function loanPasses(loan: ReportLoan, filters: Filters): boolean {
  return (
    matches(filters.branchId, loan.branchId) &&
    (matches(filters.loanOfficerId, officerOf(loan)) || filters.loanOfficerId === loan.assignedOfficerId) &&
    matches(filters.productId, loan.productId) &&
    matches(filters.loanStatus, loan.status) &&
    matches(filters.clientId, loan.clientId) &&
    !isBelow(loan.principalAmount, filters.minAmount) &&
    !isAbove(loan.principalAmount, filters.maxAmount) &&
    !isBelow(loan.daysInArrears, filters.daysInArrears)
  );
}

/**
 * These names must exist both as filters and as client fields, since one key reads both sides.
 */
const CLIENT_KEYS = ['branchId', 'region', 'district', 'ward', 'gender', 'kycStatus'] as const;

function clientPasses(client: ReportClient, filters: Filters): boolean {
  // The sector filter accepts a match in either business field, and the date range applies to the
  // day the client was created.
  return (
    CLIENT_KEYS.every((key) => matches(filters[key], client[key])) &&
    [client.businessType, client.businessSector].some((sector) => matches(filters.businessSector, sector)) &&
    inRange(client.createdAt, filters)
  );
}

/** A fee that was withheld from a payout was paid with it. */
function withheldFee(loan: ReportLoan): ReportPayment[] {
  const { loanId, disbursedAt, disbursementMethod: method = 'cash', principalAmount } = loan;
  // With a principal of 1000 and 950 paid out, the fee is 50. Without `netDisbursed` the
  // difference is 0 and no row is made.
  const feesApplied = principalAmount - (loan.netDisbursed ?? principalAmount);
  if (feesApplied <= 0) return [];
  // The other amounts are zero so that the row adds to fee income alone, not to repayments.
  const nothingElse = { totalAmount: 0, principalApplied: 0, interestApplied: 0, penaltyApplied: 0 };
  const paper = {
    paymentId: `fee-${loanId}`,
    paymentNumber: '',
    paymentDate: disbursedAt,
    status: 'confirmed',
  } as const;
  // The row has the shape of a payment, dated on the payout day, so reports can sum it along with
  // real ones.
  return [{ ...paper, ...nothingElse, loanId, method, feesApplied }];
}

/**
 * For a payment the range tests its own date, never the day on which its loan was paid out. `earnings` are the payments
 * with the fees that were withheld, newest first.
 */
export function applyFilters({ loans, clients, payments }: ReportData, filters: Filters) {
  const passing = loans.filter((loan) => loanPasses(loan, filters));
  // Without one of these filters no set of loans is built, and payments are not tested against
  // loans at all.
  const goesByLoan = filters.branchId || filters.loanOfficerId || filters.productId || filters.loanStatus;
  // Built from `passing`, before the payout day is tested. A March repayment on a January loan
  // therefore still counts in a March report.
  const loanIds = goesByLoan ? new Set(passing.map(({ loanId }) => loanId)) : undefined;
  const paidOut = passing.filter(({ disbursedAt }) => inRange(disbursedAt, filters));
  const received = payments.filter(
    ({ loanId, method, paymentDate }) =>
      (loanIds?.has(loanId) ?? true) && matches(filters.paymentMethod, method) && inRange(paymentDate, filters),
  );
  // Comes from `paidOut`, because a withheld fee falls on the payout day and must lie in the range
  // with it.
  const withheld = paidOut.flatMap(withheldFee).filter(({ method }) => matches(filters.paymentMethod, method));
  return {
    loans: paidOut,
    clients: clients.filter((client) => clientPasses(client, filters)),
    payments: received,
    earnings: [...received, ...withheld].sort((one, other) => inOrder(other.paymentDate, one.paymentDate)),
  };
}

export function rangeText({ dateFrom, dateTo }: Filters): string {
  // An open end shows as an ellipsis; with neither date set the text is empty, and
  // `summarizeFilters` drops the row.
  return dateFrom || dateTo ? `${formatDayFirst(dateFrom) || '…'} → ${formatDayFirst(dateTo) || '…'}` : '';
}

/** What is wrong with the dates, if anything. */
export const rangeProblem = ({ dateFrom, dateTo }: Filters) =>
  Boolean(dateTo) &&
  dateFrom > dateTo &&
  lang('The period ends before it begins.', 'Kipindi kinaisha kabla hakijaanza.');

/**
 * Where a name lookup comes back empty, the raw id is shown, so an active filter does not vanish
 * from the summary.
 */
export function summarizeFilters(filters: Filters, data: ReportData): Figure[] {
  const { branchId, loanOfficerId, productId } = filters;
  const figures: Figure[] = [
    [lang('Date range', 'Tarehe'), rangeText(filters)],
    [lang('Branch', 'Tawi'), data.branchName(branchId) || branchId],
    [lang('Loan Officer', 'Afisa Mikopo'), data.userName(loanOfficerId) || loanOfficerId],
    [lang('Product', 'Bidhaa'), data.productName(productId) || productId],
    [lang('Loan Status', 'Hali ya Mkopo'), filters.loanStatus && statusLook(filters.loanStatus).label],
    [lang('Gender', 'Jinsia'), filters.gender && genders.label(filters.gender)],
    [lang('Region', 'Mkoa'), filters.region],
    [lang('Business Sector', 'Sekta'), asWords(filters.businessSector)],
    [lang('Payment Method', 'Njia'), filters.paymentMethod && paymentMethods.label(filters.paymentMethod)],
    [lang('Min amount', 'Kiasi cha chini'), filters.minAmount],
    [lang('Max amount', 'Kiasi cha juu'), filters.maxAmount],
    [lang('Days in Arrears ≥', 'Siku za Madeni ≥'), filters.daysInArrears],
  ];
  // Unset filters have an empty value and are removed here, leaving only those that narrow the
  // report.
  return figures.filter(([, value]) => value);
}
