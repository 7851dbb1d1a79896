/*
 * Defines the reports on loans and loan applications: filtered lists, counts by group, ageing,
 * decision times, rejection reasons, cycles and purposes. List reports come from factories that
 * take a filter and return a build function, and grouped reports come from a list of loan fields.
 * A field with special needs has its own grouping, and other fields fall back to their plain
 * value. The factories run while the module loads, so the constants they use must be defined above
 * them. Reports on applications read data.applications, while those on loans read the loans of the
 * scope.
 */
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { frequencies, purposes } from '#features/microfinance/terms.ts';
import type { ReportLoan } from '../report-records.ts';
import {
  bandedGroupsOf,
  type Bands,
  type Column,
  daysFrom,
  figure,
  type Group,
  groupKey,
  groupsOf,
  meanText,
  monthOf,
  owedCell,
  principalCell,
  type ReportDescriptor,
  type Scope,
  share,
  sortedGroupsOf,
  table,
  totalFigure,
  type Words,
} from './builders.ts';
import { ageingTable, COUNT, LOANS, loanTable, statusWord } from './columns.ts';

/**
 * Each column is an English word, a Swahili word and a value function. The order of the entries is
 * the order of the columns in the application lists. The client's name is looked up by id first,
 * and the name stored on the application fills in when that gives nothing.
 */
const APPLICATION = {
  number: ['App #', 'Ombi', (application) => application.applicationNumber || application.applicationId],
  client: ['Client', 'Mteja', ({ clientId, clientName }, data) => data.clientName(clientId) || clientName],
  product: ['Product', 'Bidhaa', (application) => application.productName],
  amount: ['Amount', 'Kiasi', (application) => application.requestedAmount ?? 0],
  status: ['Status', 'Hali', (application) => statusWord(application.status)],
  submitted: ['Submitted', 'Tarehe', (application) => calendarDay(application.createdAt)],
} satisfies Record<string, Column<LoanApplication>>;

type Build = ReportDescriptor['build'];

/**
 * Without a status the list holds all applications. With one, it keeps exact matches and leaves
 * out the status column, which would read the same in each row.
 */
function applicationList(status?: string): Build {
  // The status column is recognised by identity, so the comparison must use the very array held in
  // APPLICATION, not a copy of it.
  const columns = Object.values(APPLICATION).filter((column) => !status || column !== APPLICATION.status);
  return ({ data }) => {
    const listed = data.applications.filter((application) => !status || application.status === status);
    return { summary: [totalFigure(listed)], ...table(data, listed, columns) };
  };
}

/**
 * Makes a build function for the loans that pass the test. Figures and table use the same filtered
 * list, so they agree with each other.
 */
function loanList(test: (loan: ReportLoan) => boolean): Build {
  return ({ data, loans }) => {
    const listed = loans.filter(test);
    return {
      summary: [
        figure('Loans', 'Mikopo', listed.length),
        figure('Principal', 'Mtaji', principalCell(listed)),
        figure('Outstanding', 'Deni', owedCell(listed)),
      ],
      ...loanTable(data, listed),
      signatures: ['Loan Officer', 'Branch Manager'],
    };
  };
}

const loansThatAre = (wanted: string) => loanList(({ status }) => status === wanted);

/**
 * The window includes both ends. If today is 1 March, a live loan that matures on 1 or 31 March is
 * listed and one that matures on 1 April is not. Today is read at each test, not when the module
 * loads, so a long-running page does not keep an old window.
 */
function maturesSoon(loan: ReportLoan): boolean {
  const day = calendarDay(loan.maturityDate);
  return isLive(loan) && day >= today() && day <= addDays(today(), 30);
}

/**
 * The key becomes the id after 'loan.', and the English title is used again in the description.
 * The builds are made here, once, and then called with each scope.
 */
const LISTS: [key: string, english: string, swahili: string, build: Build][] = [
  ['all', 'All Loans', 'Mikopo Yote', loanList(() => true)],
  ['active', 'Active Loans', 'Mikopo Hai', loanList(isLive)],
  ['completed', 'Completed Loans', 'Mikopo Iliyokamilika', loansThatAre('completed')],
  ['written_off', 'Written-off Loans', 'Mikopo Iliyofutwa', loansThatAre('written_off')],
  ['maturing', 'Loans Maturing in 30 Days', 'Mikopo Inayoisha Ndani ya Siku 30', loanList(maturesSoon)],
  ['applications', 'All Applications', 'Maombi Yote', applicationList()],
  ['applications_submitted', 'Submitted Applications', 'Maombi Yaliyowasilishwa', applicationList('submitted')],
  ['applications_approved', 'Approved Applications', 'Maombi Yaliyoidhinishwa', applicationList('approved')],
  ['applications_rejected', 'Rejected Applications', 'Maombi Yaliyokataliwa', applicationList('rejected')],
];

/**
 * Each number is the top of its band, a hundredth below the start of the next, so 500,000 falls in
 * '500K-1M' and 10,000,000 in '>10M'. Keep the bands in rising order with Infinity last, so that
 * large loans still find a place.
 */
const SIZES: Bands = [
  ['<500K', 499_999.99],
  ['500K-1M', 999_999.99],
  ['1M-5M', 4_999_999.99],
  ['5M-10M', 9_999_999.99],
  ['>10M', Infinity],
];

/**
 * Pairs the words over the group column with the way to split the loans, so a report can switch
 * both together.
 */
interface Grouped {
  header: Words;
  groups: (loans: ReportLoan[]) => Group<ReportLoan>[];
}

const byMonth = (field: 'disbursedAt' | 'maturityDate'): Grouped => ({
  header: ['Month', 'Mwezi'],
  // Here groupKey serves as the test: a group with an empty key is dropped, so its loans appear in
  // no month and the counts can add up to less than the number of loans.
  groups: (loans) => sortedGroupsOf(loans, (loan) => monthOf(loan[field])).filter(groupKey),
});

/**
 * Holds the fields whose raw value would make a poor group. A field left out of here is grouped by
 * its plain value in groupedLoans.
 */
const OWN_GROUPING: Partial<Record<keyof ReportLoan, Grouped>> = {
  principalAmount: {
    header: ['Size bucket', 'Kundi'],
    // A loan without a principal counts as 0 and lands in '<500K'.
    groups: (loans) => bandedGroupsOf(loans, SIZES, (loan) => loan.principalAmount ?? 0),
  },
  interestRatePerAnnum: {
    header: ['Rate %', 'Riba %'],
    // Keys are text, so the rate is turned into a string; a missing rate joins the '0' group.
    groups: (loans) => sortedGroupsOf(loans, (loan) => String(loan.interestRatePerAnnum ?? 0)),
  },
  disbursedAt: byMonth('disbursedAt'),
  maturityDate: byMonth('maturityDate'),
  installmentFrequency: {
    header: ['Repayment', 'Marejesho'],
    // The label itself is the key, so groupKey can show it without another lookup.
    groups: (loans) => groupsOf(loans, (loan) => frequencies.label(loan.installmentFrequency)),
  },
};

/**
 * The fourth entry names the loan field and the fifth is the wording for the description. The
 * const assertion keeps the field names as literals, which lets them index both OWN_GROUPING and a
 * loan.
 */
const GROUPINGS = [
  ['by_size', 'Loans by Size', 'Mikopo kwa Ukubwa', 'principalAmount', 'principal amount'],
  ['by_interest', 'Loans by Interest Rate', 'Mikopo kwa Riba', 'interestRatePerAnnum', 'interest rate'],
  ['by_disb_date', 'Loans by Disbursement Month', 'Mikopo kwa Mwezi wa Kutolewa', 'disbursedAt', 'disbursement date'],
  ['by_maturity', 'Loans by Maturity Month', 'Mikopo kwa Mwezi wa Kuisha', 'maturityDate', 'maturity date'],
  ['by_product', 'Loans by Product', 'Mikopo kwa Bidhaa', 'productName', 'product'],
  [
    'by_frequency',
    'Loans by Repayment Frequency',
    'Mikopo kwa Mzunguko wa Malipo',
    'installmentFrequency',
    'repayment frequency',
  ],
] as const;

const groupedLoans = GROUPINGS.map(([key, english, swahili, field, attribute]): ReportDescriptor => {
  // Of the fields listed above, productName is the one that takes this fallback. Its column then
  // carries the report's own title, and an empty name is counted under 'unspecified'.
  const { header, groups }: Grouped = OWN_GROUPING[field] ?? {
    header: [english, swahili],
    groups: (loans) => groupsOf(loans, (loan) => String(loan[field] || 'unspecified')),
  };
  return {
    id: `loan.${key}`,
    title: [english, swahili],
    description: [`Loans grouped by ${attribute}.`, 'Mikopo iliyopangwa.'],
    // Spreading the header in front of groupKey forms a full column, such as 'Size bucket',
    // 'Kundi' and the key.
    build: ({ data, loans }) => table(data, groups(loans), [[...header, groupKey], LOANS.count]),
  };
});

function turnaround({ data }: Scope) {
  // The approval date wins over the general decision date. The same function serves as the filter
  // below, so an application with neither date stays out of the count, the average and the table.
  const decidedOn = ({ approvedAt, decidedAt }: LoanApplication) => approvedAt || decidedAt;
  const waitOf = (application: LoanApplication) => daysFrom(application.createdAt, decidedOn(application));
  const decided = data.applications.filter(decidedOn);
  return {
    summary: [
      figure('Applications', 'Maombi', decided.length),
      figure('Average days', 'Wastani', meanText(decided.map(waitOf))),
    ],
    ...table(data, decided, [
      APPLICATION.number,
      APPLICATION.client,
      ['Submitted', 'Tarehe ya ombi', (application) => calendarDay(application.createdAt)],
      ['Decided', 'Tarehe ya uamuzi', (application) => calendarDay(decidedOn(application))],
      ['Days', 'Siku', waitOf],
    ]),
  };
}

function cycles({ data, loans }: Scope) {
  // A missing or zero cycle number falls through to loanCycle and then to 1, so a loan with no
  // cycle data counts as a first loan.
  const cycleOf = (loan: ReportLoan) => String(loan.cycleNumber || loan.loanCycle || 1);
  const repeated = loans.filter((loan) => cycleOf(loan) !== '1');
  // The rate is taken over loans, not clients: 3 loans beyond the first cycle out of 12 make a
  // quarter.
  return {
    summary: [figure('Repeat-borrower rate', 'Kiwango cha marudio', share(repeated.length, loans.length))],
    ...table(data, sortedGroupsOf(loans, cycleOf), [
      ['Cycle', 'Mzunguko', ({ key }) => (key === '1' ? lang('1st (new)', '1 (mpya)') : key)],
      LOANS.count,
    ]),
  };
}

export const loanReports: ReportDescriptor[] = [
  ...LISTS.map(([key, english, swahili, build]): ReportDescriptor => ({
    id: `loan.${key}`,
    title: [english, swahili],
    description: [`${english} — full details and signatures.`, swahili],
    build,
  })),
  ...groupedLoans,
  {
    id: 'loan.aging',
    title: ['Loan Ageing', 'Umri wa Mikopo'],
    description: ['Live loans by their days in arrears.', 'Mikopo hai kwa siku za ucheleweshaji.'],
    build: (scope) => ageingTable(scope, ['Loans', 'Mikopo']),
  },
  {
    id: 'loan.approval_turnaround',
    title: ['Application Turnaround', 'Muda wa Kuamua Maombi'],
    description: ['How long applications wait for a decision.', 'Muda ambao maombi husubiri uamuzi.'],
    build: turnaround,
  },
  {
    id: 'loan.rejection_reasons',
    title: ['Rejection Reasons', 'Sababu za Kukataa'],
    description: ['Why applications were turned down.', 'Kwa nini maombi yalikataliwa.'],
    build({ data }) {
      const rejected = data.applications.filter(({ status }) => status === 'rejected');
      // The decision notes stand in when no reason was given. Grouping goes by the exact text, so
      // two wordings of one reason make two rows.
      const reasons = groupsOf(rejected, (one) => one.rejectionReason || one.decisionNotes || 'unspecified');
      return table(data, reasons, [['Reason', 'Sababu', groupKey], COUNT]);
    },
  },
  {
    id: 'loan.cycles',
    title: ['Loans by Cycle', 'Mikopo kwa Mzunguko'],
    description: ['First loans and repeat loans.', 'Mikopo ya kwanza na ya marudio.'],
    build: cycles,
  },
  {
    id: 'loan.purpose_mix',
    title: ['Loans by Purpose', 'Mikopo kwa Madhumuni'],
    description: ['What the loans were taken for.', 'Mikopo ilichukuliwa kwa ajili gani.'],
    build({ data, loans }) {
      // The key stays the stored value and is turned into a label when the row is shown, unlike
      // the frequency grouping, which uses the label as its key.
      const groups = groupsOf(loans, (loan) => loan.purpose || loan.loanPurpose || 'unspecified');
      return table(data, groups, [
        ['Purpose', 'Sababu', ({ key }) => purposes.label(key)],
        LOANS.count,
        LOANS.principal,
      ]);
    },
  },
];
