/*
 * Defines the reports about clients: a profile of one client, a family of client lists, the age
 * groups, and the loans and payments of one client. Reports marked `requires: 'client'` take
 * `clientId` from the scope and collect that client's records from the whole data through
 * `historyOf`. The others work on the scope's `clients`, which have already been filtered. The
 * lists are generated from a table of tests, and two of those tests are exported because the
 * compliance reports use the same rules.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { genders, maritalStatuses } from '#features/microfinance/client-terms.ts';
import { type ReportClient, standing } from '../report-records.ts';
import {
  bandedGroupsOf,
  type Bands,
  collectedCell,
  type Column,
  figure,
  groupKey,
  groupSize,
  owedCell,
  principalCell,
  type ReportDescriptor,
  running,
  type Scope,
  share,
  table,
  totalFigure,
} from './builders.ts';
import { CLIENT, LOAN, loanTable, PAYMENT, paymentTable, riskWord, statusWord } from './columns.ts';

/** The whole of one client's history: the filters do not narrow it. */
function historyOf({ data, clientId }: Scope) {
  // Payments are found through their loans, not through the client, so the loans must be collected
  // first. A payment whose loan is not in the data is left out, and a client without loans has no
  // payments here.
  const loans = data.loans.filter((loan) => loan.clientId === clientId);
  const loanIds = new Set(loans.map(({ loanId }) => loanId));
  return { loans, payments: data.payments.filter(({ loanId }) => loanIds.has(loanId)) };
}

const clientFigure = ({ data, clientId }: Scope) => figure('Client', 'Mteja', data.clientName(clientId));

/**
 * The village is used only when there is no street, and empty parts are dropped along with their
 * comma. A client with a village, no ward or district, and a region gets "village, region", and
 * one with nothing filled in gets an empty text.
 */
export function addressOf(client: Partial<ReportClient>): string {
  return [client.street || client.village, client.ward, client.district, client.region].filter(Boolean).join(', ');
}

function profile(scope: Scope) {
  const { data, clientId } = scope;
  // A client who is not in the data becomes an empty object, so the fields below come out blank
  // instead of throwing.
  const client: Partial<ReportClient> = data.client(clientId) ?? {};
  // Both sheets and both loan counts use this one history, so the total in the summary matches the
  // number of rows on the Loans sheet.
  const { loans, payments } = historyOf(scope);
  const loanColumns = [LOAN.number, LOAN.product, LOAN.principal, LOAN.outstanding, LOAN.overdue, LOAN.status];
  return {
    summary: [
      figure('Client #', 'Namba', client.clientNumber),
      figure('Full name', 'Jina kamili', data.clientName(clientId)),
      figure('National ID', 'Kitambulisho', client.nationalId),
      figure('Date of birth', 'Tarehe ya kuzaliwa', client.dateOfBirth),
      figure('Gender', 'Jinsia', client.gender && genders.label(client.gender)),
      figure('Phone', 'Simu', formatPhone(client.phoneNumber)),
      figure('Email', 'Barua pepe', client.email),
      figure('Address', 'Anwani', addressOf(client)),
      figure('Occupation', 'Kazi', client.occupation),
      figure('Business', 'Biashara', client.businessName),
      figure('Marital status', 'Hali ya ndoa', client.maritalStatus && maritalStatuses.label(client.maritalStatus)),
      figure('KYC status', 'Hali ya KYC', statusWord(client.kycStatus)),
      figure('Loans (total)', 'Mikopo', loans.length),
      figure('Loans (active)', 'Mikopo hai', running(loans).length),
      figure('Risk rating', 'Hatari', riskWord(client.riskRating)),
      figure('Status', 'Hali', statusWord(client.status || 'active')),
      figure('Date joined', 'Aliongezwa', calendarDay(client.createdAt)),
    ],
    sheets: [
      { name: lang('Loans', 'Mikopo'), ...table(data, loans, loanColumns) },
      {
        name: lang('Repayments', 'Malipo'),
        ...table(data, payments, [PAYMENT.date, PAYMENT.loan, PAYMENT.amount, PAYMENT.method, PAYMENT.status]),
      },
    ],
    signatures: ['Client', 'Loan Officer', 'Branch Manager'],
  };
}

type ClientTest = (client: ReportClient) => boolean;

/**
 * A client without a status counts as active, as in the Status column. With no status,
 * `hasStatus('active')` is true and `hasStatus('dormant')` is false. Keep this fallback the same
 * wherever a client's status is shown.
 */
const hasStatus = (wanted: string) => (client: ReportClient) => (client.status || 'active') === wanted;

/**
 * A missing date does not count as expired. The comparison is strict, so a document that runs out
 * today is still valid today and is listed from tomorrow.
 */
export const hasExpired = (date: string | null | undefined) => Boolean(date) && calendarDay(date) < today();
/**
 * No status at all counts as lacking KYC, just like `pending` and `incomplete`. Any other stored
 * value counts as complete, so a new unfinished status has to be added here.
 */
export const lacksKyc: ClientTest = ({ kycStatus }) => !kycStatus || ['pending', 'incomplete'].includes(kycStatus);

/**
 * Each entry becomes a report of its own. The key ends up in the report's id, so changing it
 * changes the id by which the report is found. The tests are independent and may overlap: one
 * client can be active, have several loans and be in arrears, and is then on all three lists.
 * Missing loan counts are read as zero, which puts such a client under `no_loan`.
 */
const LISTS: [key: string, english: string, swahili: string, test: ClientTest][] = [
  ['all', 'All Clients', 'Wateja Wote', () => true],
  ['active', 'Active Clients', 'Wateja Hai', hasStatus('active')],
  [
    'pending',
    'Pending Clients',
    'Wateja Wanaosubiri',
    ({ status }) => status === 'pending' || status === 'pending_kyc',
  ],
  ['approved', 'Approved Clients', 'Wateja Walioidhinishwa', hasStatus('approved')],
  ['rejected', 'Rejected Clients', 'Wateja Waliokataliwa', hasStatus('rejected')],
  ['dormant', 'Dormant Clients', 'Wateja Wasioshughulika', hasStatus('dormant')],
  [
    'blacklisted',
    'Blacklisted Clients',
    'Wateja Walioondolewa',
    ({ status, crbStatus }) => [status, crbStatus].includes('blacklisted'),
  ],
  ['missing_kyc', 'Clients with Missing KYC', 'KYC Haijakamilika', lacksKyc],
  ['expired_docs', 'Clients with Expired Documents', 'Nyaraka Zilizoisha', (one) => hasExpired(one.nationalIdExpiry)],
  ['no_loan', 'Clients with No Loan Yet', 'Hawana Mkopo', (client) => !client.totalLoansCount],
  ['multi_loan', 'Clients with Multiple Loans', 'Wenye Mikopo Mingi', (client) => (client.totalLoansCount ?? 0) > 1],
  [
    'completed_loans',
    'Clients with Completed Loans',
    'Walikamilisha Mikopo',
    (one) => Boolean(one.completedLoansCount),
  ],
  ['arrears', 'Clients with Arrears', 'Wateja Wenye Madeni', (client) => Boolean(client.arrearsCount)],
];

/**
 * Shared by all the generated lists, so a column added here appears in each of them.
 */
const LIST_COLUMNS: Column<ReportClient>[] = [
  CLIENT.number,
  CLIENT.name,
  CLIENT.phone,
  ['NIDA', 'NIDA', (client) => client.nationalId],
  ['Gender', 'Jinsia', (client) => client.gender && genders.label(client.gender)],
  CLIENT.district,
  CLIENT.branch,
  ['KYC', 'KYC', (client) => statusWord(client.kycStatus)],
  ['Loans', 'Mikopo', (client) => client.totalLoansCount ?? 0],
  ['Status', 'Hali', (client) => statusWord(client.status || 'active')],
  CLIENT.created,
];

/**
 * The entry with key `dormant`, for example, becomes `cust.list_dormant`. The description is put
 * together from the titles in lower case, so a title has to read well in the middle of a sentence.
 */
const clientLists = LISTS.map(([key, english, swahili, test]): ReportDescriptor => ({
  id: `cust.list_${key}`,
  title: [english, swahili],
  description: [`Client list — ${english.toLowerCase()}.`, `Orodha ya wateja — ${swahili.toLowerCase()}`],
  build({ data, clients }) {
    // The total and the table both use this one filtered list, so they cannot disagree.
    const listed = clients.filter(test);
    return { summary: [totalFigure(listed)], ...table(data, listed, LIST_COLUMNS) };
  },
}));

/** An age that is no number falls in no band, and so counts as `unknown`. */
const AGES: Bands = [
  ['<18', 17],
  ['18-24', 24],
  ['25-34', 34],
  ['35-44', 44],
  ['45-54', 54],
  ['55-64', 64],
  ['65+', Infinity],
  ['unknown', Number.NaN],
];

/**
 * Without a birth date, `Date.parse('')` gives NaN, which carries through the sum and lands in the
 * `unknown` band. Otherwise the days lived are divided by the average year and rounded down: 9,000
 * days / 365.25 is 24.6, so the age is 24, the last one in the band 18-24.
 */
const ageOf = ({ dateOfBirth }: ReportClient) =>
  Math.floor((now().getTime() - Date.parse(dateOfBirth ?? '')) / (365.25 * DAY_MS));

export const clientReports: ReportDescriptor[] = [
  {
    id: 'cust.profile',
    title: ['Client Profile', 'Wasifu wa Mteja'],
    description: ['One client’s details, loans and repayments.', 'Taarifa, mikopo na marejesho ya mteja mmoja.'],
    requires: 'client',
    build: profile,
  },
  ...clientLists,
  {
    id: 'cust.age_groups',
    title: ['Clients by Age Group', 'Wateja kwa Umri'],
    description: ['How many clients each age group holds.', 'Idadi ya wateja katika kila kundi la umri.'],
    // Shares are taken of all filtered clients, including those of unknown age. With 3 of 12
    // clients in a band, the share is worked out from 3 and 12.
    build: ({ data, clients }) => ({
      summary: [figure('Total clients', 'Jumla', clients.length)],
      ...table(data, bandedGroupsOf(clients, AGES, ageOf), [
        ['Age group', 'Kundi', groupKey],
        ['Clients', 'Wateja', groupSize],
        ['% of total', '%', ({ rows }) => share(rows.length, clients.length)],
      ]),
    }),
  },
  {
    id: 'cust.loan_statement',
    title: ['Client Loan Statement', 'Taarifa ya Mikopo ya Mteja'],
    description: ['Every loan of one client.', 'Mikopo yote ya mteja mmoja.'],
    requires: 'client',
    // The figures and the table use the client's whole set of loans, finished ones included,
    // because `historyOf` does not look at the status.
    build(scope) {
      const { loans } = historyOf(scope);
      return {
        summary: [
          clientFigure(scope),
          figure('Loans', 'Mikopo', loans.length),
          figure('Total principal', 'Jumla ya mtaji', principalCell(loans)),
          figure('Outstanding', 'Deni', owedCell(loans)),
        ],
        ...loanTable(scope.data, loans),
        signatures: ['Loan Officer'],
      };
    },
  },
  {
    id: 'cust.payment_history',
    title: ['Client Payment History', 'Historia ya Malipo ya Mteja'],
    description: ['Every repayment of one client.', 'Marejesho yote ya mteja mmoja.'],
    requires: 'client',
    // The count uses only the payments that `standing` lets through, while the table receives the
    // full list. A reversed repayment therefore keeps its row, and the count can be lower than the
    // number of rows.
    build(scope) {
      const { payments } = historyOf(scope);
      return {
        summary: [
          clientFigure(scope),
          figure('Payments', 'Malipo', standing(payments).length),
          figure('Total paid', 'Jumla', collectedCell(payments)),
        ],
        ...paymentTable(scope.data, payments),
      };
    },
  },
];
