/*
 * Turns the loaded lending records into the content of ready-made Excel workbooks. Each build
 * function picks or groups its rows, then passes them with a list of columns through one helper
 * that makes a named sheet; some add summary figures. A column is a tuple of English heading,
 * Swahili heading and cell function, and many are borrowed from the shared catalogue so that a
 * value is worked out in one place. The list at the end ties the build functions to their titles,
 * and the download tiles are drawn from it.
 */
import type { StaffProfile } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { employmentStatuses } from '#features/microfinance/client-terms.ts';
import type { ReportContent } from '#features/microfinance/papers/report-paper.tsx';
import { parBuckets } from '../../loans/loan-words.ts';
import { formerStaff } from '../../names.ts';
import {
  bandedGroupsOf,
  type Bands,
  collectedCell,
  type Column,
  figure,
  groupSize,
  groupsOf,
  lateOver,
  owedCell,
  owedOn,
  portfolioCell,
  portfolioOf,
  principalCell,
  running,
  share,
  table,
  withStatus,
  type Words,
} from '../catalogue/builders.ts';
import { CLIENT, COUNT, LOAN, LOANS, PAYMENT, paymentGroups, statusTable, statusWord } from '../catalogue/columns.ts';
import { type ReportData, type ReportLoan, standing } from '../report-records.ts';

export interface Workbook {
  /**
   * Serves as the file name, as the tile's key and as part of the access log entry, so it must
   * differ between workbooks.
   */
  baseName: string;
  title: Words;
  description: Words;
  /** From every record, whatever the workspace's filters. */
  build: (data: ReportData, staffProfiles: StaffProfile[]) => ReportContent;
}

/**
 * The name is put into words when the sheet is built, not when the module loads, so it follows the
 * language in use at that moment.
 */
function sheet<Row>(name: Words, data: ReportData, rows: readonly Row[], columns: readonly Column<Row>[]) {
  return { name: lang(...name), ...table(data, rows, columns) };
}

/**
 * Carries over the cell function and replaces both headings. The loan book, for example, shows the
 * value of LOAN.overdue under 'Days overdue'.
 */
function headed<Row>(english: string, swahili: string, [, , cell]: Column<Row>): Column<Row> {
  return [english, swahili, cell];
}

/**
 * A loan without a bucket keeps its empty value, and no label is looked up for it.
 */
const PAR_BUCKET: Column<ReportLoan> = [
  'PAR bucket',
  'PAR',
  ({ parBucket }) => parBucket && parBuckets.label(parBucket),
];

/**
 * Pairs of a label and the band's upper limit in days, in rising order. Label and limit must be
 * changed together: 30 days belongs under 1-30 and 31 under 31-60. Infinity leaves the last band
 * open, so that a very late loan still has a place.
 */
const LATENESS: Bands = [
  ['1-30', 30],
  ['31-60', 60],
  ['61-90', 90],
  ['90+', Infinity],
];

function portfolioOverview(data: ReportData): ReportContent {
  const { clients, loans, payments } = data;
  // Picked once and used for the count, the amount and the ratio, so the three figures speak of
  // the same loans. If these loans owe 50 and the portfolio is 1,000, the ratio is the share of 50
  // in 1,000.
  const nonPerforming = lateOver(loans, 90);
  return {
    summary: [
      figure('Total clients', 'Wateja wote', clients.length),
      figure('Loans disbursed (count)', 'Mikopo iliyotolewa (idadi)', loans.length),
      figure('Active loans', 'Mikopo hai', running(loans).length),
      figure('Completed loans', 'Mikopo iliyokamilika', withStatus(loans, 'completed').length),
      figure('Total disbursed', 'Iliyotolewa (jumla)', principalCell(loans)),
      figure('Total collected', 'Iliyokusanywa (jumla)', collectedCell(payments)),
      figure('GLP (outstanding)', 'GLP (deni linaloendelea)', portfolioCell(loans)),
      figure('Loans in arrears', 'Mikopo iliyo na madeni', lateOver(loans, 0).length),
      figure('NPL (>90 days) count', 'NPL (>90 siku) idadi', nonPerforming.length),
      figure('NPL amount', 'NPL kiasi', owedCell(nonPerforming)),
      figure('PAR > 90', 'PAR > 90', share(owedOn(nonPerforming), portfolioOf(loans))),
    ],
    sheets: [{ name: lang('Loans by Status', 'Mikopo kwa Hali'), ...statusTable(data, loans) }],
  };
}

function clientsRegister(data: ReportData): ReportContent {
  // The two loan counts are read from the client's own record, not counted again from the loans,
  // and a missing count is written as 0. A missing employment status is passed on as it is,
  // without a label.
  const register = sheet(['Clients', 'Wateja'], data, data.clients, [
    CLIENT.number,
    ['First name', 'Jina la Kwanza', (client) => client.firstName],
    ['Last name', 'Jina la Mwisho', (client) => client.lastName],
    CLIENT.phone,
    ['Email', 'Email', (client) => client.email],
    ['National ID', 'NIDA / Kitambulisho', (client) => client.nationalId],
    CLIENT.district,
    ['Region', 'Mkoa', (client) => client.region],
    ['Employment', 'Ajira', ({ employmentStatus }) => employmentStatus && employmentStatuses.label(employmentStatus)],
    ['Loans (total)', 'Mikopo Yote', (client) => client.totalLoansCount ?? 0],
    ['Loans (active)', 'Mikopo Hai', (client) => client.activeLoansCount ?? 0],
    ['CRB status', 'Hali ya CRB', (client) => statusWord(client.crbStatus)],
    ['Status', 'Hali', (client) => statusWord(client.status)],
    headed('Created', 'Aliongezwa', CLIENT.created),
  ]);
  return { summary: [figure('Total clients', 'Wateja wote', data.clients.length)], sheets: [register] };
}

function loanBook(data: ReportData): ReportContent {
  const { loans } = data;
  // Installments are written as text, paid before total: 3 of 12 gives 3/12, and a loan with
  // neither number gives 0/0.
  const book = sheet(['All Loans', 'Mikopo Yote'], data, loans, [
    headed('Loan #', 'Namba ya Mkopo', LOAN.number),
    LOAN.client,
    LOAN.phone,
    LOAN.product,
    LOAN.principal,
    LOAN.rate,
    LOAN.term,
    LOAN.disbursed,
    LOAN.maturity,
    LOAN.repaid,
    LOAN.outstanding,
    ['Installments', 'Awamu', (loan) => `${loan.paidInstallments ?? 0}/${loan.totalInstallments ?? 0}`],
    headed('Days overdue', 'Siku za Uchelewaji', LOAN.overdue),
    PAR_BUCKET,
    LOAN.status,
  ]);
  // The figures are handed the same list of loans as the sheet, so finished loans are not taken
  // out here first.
  return {
    summary: [
      figure('Total loans', 'Mikopo yote', loans.length),
      figure('Total principal', 'Jumla iliyotolewa', principalCell(loans)),
      figure('Total outstanding', 'Jumla ya deni', owedCell(loans)),
    ],
    sheets: [book],
  };
}

function collections(data: ReportData): ReportContent {
  const { payments } = data;
  // The loan number is looked up through the payment's loan id. When the loan is not found or has
  // no number, the first eight characters of the id stand in, so the row can still be traced.
  const received = sheet(['Payments', 'Malipo'], data, payments, [
    headed('Payment #', 'Namba ya Malipo', PAYMENT.number),
    ['Loan #', 'Mkopo', ({ loanId }) => data.loan(loanId)?.loanNumber || loanId.slice(0, 8)],
    PAYMENT.client,
    PAYMENT.date,
    headed('Total', 'Jumla', PAYMENT.amount),
    PAYMENT.principal,
    PAYMENT.interest,
    PAYMENT.penalty,
    PAYMENT.method,
    PAYMENT.status,
  ]);
  // The count is taken from what standing returns, while the sheet lists the payments as they
  // come, so the two numbers can differ.
  return {
    summary: [
      figure('Total payments', 'Malipo yote', standing(payments).length),
      figure('Total collected', 'Jumla iliyokusanywa', collectedCell(payments)),
    ],
    sheets: [received],
  };
}

function arrearsAgeing(data: ReportData): ReportContent {
  // Both sheets and the summary start from this one list. A loan 45 days late is therefore counted
  // once in the 31-60 bucket and has its own row in the detail sheet.
  const late = lateOver(data.loans, 0);
  const buckets = bandedGroupsOf(late, LATENESS, (loan) => loan.daysInArrears);
  // The bucket's label becomes part of a phrase: 31-60 is shown as '31-60 days' or 'siku 31-60'.
  // Missing arrears amounts in the detail sheet are written as 0.
  return {
    summary: [figure('Loans in arrears', 'Mikopo yenye madeni', late.length)],
    sheets: [
      sheet(['Aging Buckets', 'Vipindi vya Umri (Aging Buckets)'], data, buckets, [
        ['Bucket', 'Kipindi', ({ key }) => lang(`${key} days`, `siku ${key}`)],
        COUNT,
        headed('Amount', 'Kiasi', LOANS.outstanding),
      ]),
      sheet(['Detail', 'Maelezo'], data, late, [
        LOAN.number,
        LOAN.client,
        LOAN.phone,
        LOAN.principal,
        LOAN.outstanding,
        ['Arrears (principal)', 'Madeni ya Mtaji', (loan) => loan.arrearsPrincipal ?? 0],
        ['Arrears (interest)', 'Madeni ya Riba', (loan) => loan.arrearsInterest ?? 0],
        LOAN.overdue,
        PAR_BUCKET,
        LOAN.status,
      ]),
    ],
  };
}

/**
 * A loan counts for its loan officer, failing that for whoever disbursed it, and failing both for
 * a shared 'unassigned' group. Loans and repayments are grouped by the same key function; if the
 * two differed, collections would land beside the wrong officer.
 */
function officerPerformance(data: ReportData): ReportContent {
  // A repayment whose loan is not known counts for nobody.
  const keyOf = (loan: ReportLoan | undefined) =>
    loan ? loan.loanOfficerUserId || loan.disbursedByUserId || 'unassigned' : '';
  // Turned into a map so that an officer's row can find its repayments by key.
  const paid = new Map(paymentGroups({ data, payments: data.payments }, { keyOf }).map(({ key, rows }) => [key, rows]));
  const nameOf = (key: string) =>
    key === 'unassigned' ? lang('Unassigned', 'Hajapangiwa') : data.userName(key) || formerStaff();
  // The rows come from the loans, so a member of staff with no loans gets no row. Someone whose
  // late loans owe 400 out of a portfolio of 2,000 has the share of 400 in 2,000 as PAR %. Where
  // no repayment was grouped under the key, the empty list stands in for the missing entry.
  const officers = sheet(['By Officer', 'Kwa Afisa'], data, groupsOf(data.loans, keyOf), [
    ['Officer', 'Afisa', ({ key }) => nameOf(key)],
    ['Loans', 'Idadi', groupSize],
    LOANS.disbursed,
    ['Outstanding', 'Deni', ({ rows }) => portfolioCell(rows)],
    ['Arrears count', 'Madeni Idadi', ({ rows }) => lateOver(rows, 0).length],
    ['PAR amount', 'PAR Kiasi', ({ rows }) => owedCell(lateOver(rows, 0))],
    ['PAR %', 'PAR %', ({ rows }) => share(owedOn(lateOver(rows, 0)), portfolioOf(rows))],
    ['Collected', 'Iliyokusanywa', ({ key }) => collectedCell(paid.get(key) ?? [])],
  ]);
  return { sheets: [officers] };
}

function branchPerformance(data: ReportData, staffProfiles: StaffProfile[]): ReportContent {
  // A user listed in two profiles ends up with the branch of the later one, because a later entry
  // replaces an earlier one in a Map.
  const branchOfMember = new Map(staffProfiles.map(({ userId, branchId }) => [userId, branchId]));
  // Clients and loans carry their branch id themselves, but users are matched through their staff
  // profile. A record whose branch is not in the list appears in no row, so the rows need not add
  // up to the totals in other workbooks.
  const branches = data.branches.map(({ branchId, name, location, status }) => ({
    name: name || branchId,
    location,
    status: status || 'active',
    clients: data.clients.filter((client) => client.branchId === branchId),
    loans: data.loans.filter((loan) => loan.branchId === branchId),
    users: data.users.filter(({ userId }) => branchOfMember.get(userId) === branchId),
  }));
  // One row for the whole institution. Spreading the data supplies clients, loans and users under
  // the names the columns read, and the fields below must come after the spread so that they win.
  const whole = {
    ...data,
    name: lang('(No branches configured)', '(Hakuna matawi yaliyosanidiwa)'),
    location: '',
    status: '-',
  };
  // Used only when there are no branches at all; the two kinds of row are not mixed.
  const rows: ((typeof branches)[number] | typeof whole)[] = branches.length > 0 ? branches : [whole];
  const performance = sheet(['Branches', 'Matawi'], data, rows, [
    ['Branch', 'Tawi', (branch) => branch.name],
    ['Location', 'Eneo', (branch) => branch.location],
    ['Clients', 'Wateja', (branch) => branch.clients.length],
    ['Loans', 'Mikopo', (branch) => branch.loans.length],
    ['Staff', 'Wafanyakazi', (branch) => branch.users.length],
    ['GLP', 'GLP', (branch) => portfolioCell(branch.loans)],
    ['Arrears', 'Madeni', (branch) => lateOver(branch.loans, 0).length],
    ['Status', 'Hali', (branch) => statusWord(branch.status)],
  ]);
  return { sheets: [performance] };
}

/**
 * The tiles appear in this order, and an entry added here gets its tile without further change.
 */
export const WORKBOOKS: Workbook[] = [
  {
    baseName: 'portfolio_overview',
    title: ['Portfolio Overview', 'Muhtasari wa Portfolio'],
    description: ['The key figures, and loans by status.', 'Takwimu kuu, na mikopo kwa hali.'],
    build: portfolioOverview,
  },
  {
    baseName: 'clients_register',
    title: ['Clients Register', 'Daftari la Wateja'],
    description: ['Every client with contacts and standing.', 'Kila mteja, mawasiliano na hali yake.'],
    build: clientsRegister,
  },
  {
    baseName: 'loan_book',
    title: ['Loan Book', 'Kitabu cha Mikopo'],
    description: ['Every loan with its terms and balance.', 'Kila mkopo, masharti na salio lake.'],
    build: loanBook,
  },
  {
    baseName: 'payments_collections',
    title: ['Payments & Collections', 'Malipo na Ukusanyaji'],
    description: ['Every repayment, and how it was applied.', 'Kila rejesho na jinsi lilivyogawanywa.'],
    build: collections,
  },
  {
    baseName: 'arrears_par_aging',
    title: ['Arrears & PAR Aging', 'Madeni na Umri wa PAR'],
    description: ['Late loans, by bucket and one by one.', 'Mikopo iliyochelewa, kwa makundi na mmoja mmoja.'],
    build: arrearsAgeing,
  },
  {
    baseName: 'officer_performance',
    title: ['Loan Officer Performance', 'Utendaji wa Afisa Mikopo'],
    description: ['Lending, risk and collections by officer.', 'Mikopo, hatari na makusanyo kwa afisa.'],
    build: officerPerformance,
  },
  {
    baseName: 'branch_performance',
    title: ['Branch Performance', 'Utendaji wa Tawi'],
    description: ['Clients, staff and portfolio by branch.', 'Wateja, wafanyakazi na mikopo kwa tawi.'],
    build: branchPerformance,
  },
];
