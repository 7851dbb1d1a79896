/*
 * Runs the catalogue's reports on small hand-made records and checks the figures and rows that
 * come out. The helper `build` finds a report by id, gives it a scope made of the records and the
 * filters, and turns each cell into a plain value, so a test can read a figure by its English
 * label. Most tests start from one default loan and change only the fields that matter to them.
 * The two payments are shared by all tests, so expected sums can be worked out from the same few
 * amounts.
 */
import { describe, expect, it } from 'vitest';
import { cellValue } from '#documents/reports/report.ts';
import { applyFilters, type Filters, NO_FILTERS } from '../report-filters.ts';
import { reportData, type ReportLoan, type ReportPayment } from '../report-records.ts';
import { REPORT_REGISTRY } from './registry.ts';

/**
 * The defaults agree with one another: 600,000 lent in three instalments, one of them paid, of
 * which 200,000 was principal, so 400,000 is outstanding. `changes` is spread last and therefore
 * wins, but nothing is recalculated from it.
 */
function loan(changes: Partial<ReportLoan>): ReportLoan {
  return {
    loanId: 'loan',
    loanNumber: 'LN-1',
    applicationId: 'application',
    clientId: 'client',
    branchId: 'north',
    productId: 'product',
    productName: 'Biashara',
    principalAmount: 600_000,
    interestRatePerAnnum: 24,
    installmentFrequency: 'monthly',
    disbursedAt: '2026-01-10',
    maturityDate: '2026-04-10',
    status: 'active',
    totalInstallments: 3,
    paidInstallments: 1,
    installmentAmount: 212_000,
    totalRepaid: 212_000,
    outstandingPrincipal: 400_000,
    accruedPenalty: 0,
    daysInArrears: 0,
    arrearsPrincipal: 0,
    arrearsInterest: 0,
    parBucket: 'current',
    provisionRate: 0,
    dueNowCount: 0,
    dueNowAmount: 0,
    ...changes,
  };
}

const repayment: ReportPayment = {
  paymentId: 'payment',
  paymentNumber: 'RP-1',
  loanId: 'loan',
  paymentDate: '2026-02-10',
  method: 'cash',
  status: 'confirmed',
  totalAmount: 212_000,
  principalApplied: 200_000,
  interestApplied: 12_000,
  penaltyApplied: 0,
};

/**
 * The second payment differs only in its status, so a report that counted it would show exactly
 * double, such as 424,000 for 212,000.
 */
const payments: ReportPayment[] = [repayment, { ...repayment, status: 'reversed' }];

/**
 * Passing undefined for `loans` picks the default loan, while an empty list really means no loans.
 * Both payments stay in the data in either case, so with an empty list they point to a loan that
 * cannot be found. The filtered lists are spread into the scope, and `data` stays whole.
 */
function build(id: string, loans = [loan({})], filters: Partial<Filters> = {}) {
  const data = reportData({ loans, payments, clients: [], products: [], applications: [], branches: [], users: [] });
  const scope = {
    data,
    complaints: [],
    clientId: 'client',
    loanId: 'loan',
    ...applyFilters(data, { ...NO_FILTERS, ...filters }),
  };
  // An id that is not in the registry gives empty figures and rows instead of an error, so a
  // misspelt id shows up as an undefined figure or a missing row.
  const { summary = [], rows = [] } = REPORT_REGISTRY.find((report) => report.id === id)?.build(scope) ?? {};
  return {
    figures: Object.fromEntries(summary.map(([label, value]) => [label, cellValue(value)])),
    rows: rows.slice().map((row) => row.map(cellValue)),
  };
}

it('builds every report without a gap in its figures, also from no loans', () => {
  for (const { id } of REPORT_REGISTRY) {
    // JSON writes a NaN number, or an undefined cell in a row, as null, so `null` catches those.
    // The other two words catch gaps that were already joined into a text, such as "NaN%". The id
    // is passed as the message that names the failing report.
    expect(JSON.stringify([build(id), build(id, [])]), id).not.toMatch(/NaN|null|undefined/);
  }
});

describe('a reversed repayment', () => {
  it.each([
    ['biz.portfolio_overview', 'Total collected', 212_000],
    ['biz.revenue', 'Revenue (interest+fees+penalty)', 12_000],
    ['pay.collection_rate', 'Collection rate', '100%'],
    ['pay.loan_history', 'Total paid', 212_000],
    ['fin.income_interest', 'Total', 12_000],
    ['fin.reconciliation', 'Unreconciled', 212_000],
  ])('is not counted in %s', (id, label, value) => expect(build(id).figures[label]).toBe(value));

  // Reversed payments are left out of the sums but not out of the lists, so both payments must
  // have a row here.
  it.each(['pay.loan_history', 'cust.payment_history', 'fin.income_interest'])('keeps its row in %s', (id) =>
    expect(build(id).rows).toHaveLength(2),
  );
});

it.each([
  ['fin.income_fees', 'Total', 12_000],
  ['fin.income_processing', 'Total', 12_000],
  ['biz.executive_summary', 'Fees + penalties', 12_000],
  ['biz.revenue', 'Revenue (interest+fees+penalty)', 24_000],
])('counts a fee that was withheld at the payout in %s', (id, label, value) => {
  // The fee is what the client did not receive: 600,000 less 588,000 is 12,000. Revenue adds the
  // 12,000 interest of the confirmed payment, which makes 24,000.
  const loans = [loan({ netDisbursed: 588_000 })];
  expect(build(id, loans).figures[label]).toBe(value);
  // The loan was paid out on 10 January, so a range from 11 January loses the fee but keeps the
  // February repayment: revenue falls from 24,000 to 12,000, the others to 0.
  expect(build(id, loans, { dateFrom: '2026-01-11' }).figures[label]).toBe(value - 12_000);
});

// Payouts and repayments are dated separately, and the last day of a range is included: the
// payment of 10 February counts up to that day, but not up to the 9th. The minimum amount applies
// to the loan's principal and leaves repayments alone, and one that is not a number is ignored.
it.each<[Partial<Filters>, number, number]>([
  [{ branchId: 'north', dateFrom: '2026-02-01', dateTo: '2026-02-10' }, 0, 212_000],
  [{ branchId: 'north', dateTo: '2026-02-09' }, 600_000, 0],
  [{ branchId: 'south' }, 0, 0],
  [{ minAmount: '600001' }, 0, 212_000],
  [{ minAmount: 'many' }, 600_000, 212_000],
])('under %o, %i was disbursed and %i collected', (filters, Disbursed, Collected) => {
  expect(build('biz.cash_position', undefined, filters).figures).toMatchObject({ Disbursed, Collected });
});

it.each(['loan.aging', 'risk.par_aging'])('%s counts a late rescheduled loan, and no written-off one', (id) => {
  const loans = [
    loan({ status: 'rescheduled', daysInArrears: 31 }),
    loan({ status: 'written_off', daysInArrears: 181 }),
  ];
  // Empty bands are filtered away first. Had the written-off loan been counted, a second row would
  // remain, for the band over 180 days.
  expect(build(id, loans).rows.filter(([, count]) => count)).toEqual([['31-60', 1, 400_000]]);
});

it.each([
  ['fin.balance_sheet', 'Active loans (assets)', 400_000],
  ['fin.portfolio_balance', 'Outstanding', 400_000],
  ['biz.portfolio_overview', 'Active loans', 1],
])('%s holds a rescheduled loan, as the ledger does', (id, label, value) =>
  expect(build(id, [loan({ status: 'rescheduled' })]).figures[label]).toBe(value),
);

it.each([
  ['biz.portfolio_overview', 'GLP (outstanding)', 400_000],
  ['biz.portfolio_overview', 'NPL (> 90 days)', 0],
  ['risk.par_90', 'PAR > 90', '0%'],
  ['risk.arrears', 'Loans', 0],
  ['fin.receivables', 'Outstanding principal', 400_000],
])('%s leaves a written-off loan out of %s, as the ledger does', (id, label, value) => {
  // If the written-off loan were counted, the outstanding sums would be 800,000, and its 150 days
  // would put it among the loans over 90 days late.
  const loans = [loan({}), loan({ status: 'written_off', daysInArrears: 150 })];
  expect(build(id, loans).figures[label]).toBe(value);
});

it('takes the principal repaid off a written-off loan’s loss', () => {
  expect(build('fin.balance_sheet', [loan({ status: 'written_off' })]).figures['Written-off (loss)']).toBe(400_000);
});

it('calls an officer who has left a former staff member, never by an id', () => {
  // The three loans cover an officer missing from `users`, one who is found there, and no officer
  // at all. The scope is built by hand because `build` passes an empty list of users.
  const loans = [loan({ loanOfficerUserId: 'user-68b5' }), loan({ loanOfficerUserId: 'user-1' }), loan({})];
  const users = [{ userId: 'user-1', fullName: 'Asha Mrisho', email: '', role: 'admin', roles: [] }];
  const data = reportData({ loans, payments, clients: [], products: [], applications: [], branches: [], users });
  const report = REPORT_REGISTRY.find(({ id }) => id === 'biz.officer_performance');
  const { rows = [] } = report?.build({ data, complaints: [], ...applyFilters(data, NO_FILTERS) }) ?? {};
  expect(rows.slice().map(([officer]) => officer)).toEqual(['Former staff member', 'Asha Mrisho', 'Unassigned']);
});

it('puts values at the edge of a band in the right one', () => {
  // Each pair sits on both sides of a limit: 7, 30 and 90 days still belong to the milder step,
  // and one day more moves the loan to the next.
  const late = [7, 8, 30, 31, 90, 91].map((daysInArrears) => loan({ daysInArrears }));
  expect(build('risk.follow_up', late).rows.map((row) => row.at(-1))).toEqual([
    'Phone call',
    'SMS + visit',
    'SMS + visit',
    'Demand letter',
    'Final notice',
    'Legal/recovery',
  ]);
  // Sizes work the other way round from days: 500,000 already counts in the second band, and
  // 10,000,000 in the fifth.
  const sized = [500_000, 10_000_000].map((principalAmount) => loan({ principalAmount }));
  expect(build('loan.by_size', sized).rows.map(([, count]) => count)).toEqual([0, 1, 0, 0, 1]);
});
