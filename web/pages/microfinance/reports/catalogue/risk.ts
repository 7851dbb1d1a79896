/*
 * Defines the reports on late, lost and restructured loans, risky clients, promises to pay and
 * recovery work. Most of them narrow the scope's loans by days in arrears or status, then use that
 * one list for figures and table alike. The portfolio-at-risk reports come from a factory that
 * takes the number of days. Promises to pay are the exception on input, since they read the loans
 * in data instead of those in the scope.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { moneyCell } from '#documents/reports/report.ts';
import type { ReportLoan } from '../report-records.ts';
import {
  bandOf,
  type Bands,
  figure,
  groupSize,
  groupsOf,
  lateOver,
  owedCell,
  owedOn,
  portfolioCell,
  portfolioOf,
  type ReportDescriptor,
  type Scope,
  share,
  table,
} from './builders.ts';
import { ageingTable, borrowerOf, BY, CLIENT, LOAN, LOANS, loanTable, statusWord } from './columns.ts';

/**
 * Each number is the last day of its step, so the steps must stay in rising order. A loan 12 days
 * late calls for 'SMS + visit' and one 95 days late for 'Legal/recovery', where Infinity takes
 * whatever is left.
 */
const FOLLOW_UPS: Bands = [
  ['Phone call', 7],
  ['SMS + visit', 30],
  ['Demand letter', 60],
  ['Final notice', 90],
  ['Legal/recovery', Infinity],
];

/**
 * The number of days sets the id, the titles and the filter together, so another call with a new
 * number is enough to add a report.
 */
function portfolioAtRisk(days: number): ReportDescriptor {
  return {
    id: `risk.par_${days}`,
    title: [`PAR ${days}`, `PAR ${days}`],
    description: [`Loans more than ${days} days late.`, `Mikopo iliyochelewa zaidi ya siku ${days}.`],
    build({ data, loans }) {
      // The rate sets what is owed on the late loans against the whole portfolio of the scope: 200
      // owed on late loans in a portfolio of 1,000 is 20%. The full balance of a late loan counts,
      // not just its overdue instalments.
      const late = lateOver(loans, days);
      return {
        summary: [
          figure('Loans', 'Mikopo', late.length),
          figure('At risk', 'Hatarini', owedCell(late)),
          figure('GLP', 'GLP', portfolioCell(loans)),
          figure(`PAR > ${days}`, `PAR > ${days}`, share(owedOn(late), portfolioOf(loans))),
        ],
        ...loanTable(data, late),
        signatures: ['Recovery Officer', 'Branch Manager'],
      };
    },
  };
}

function missedInstalments({ data, loans }: Scope) {
  // Today is read once, so the filter and the days late are measured from the same day.
  const day = today();
  const missed = loans.flatMap((loan) =>
    (loan.schedule ?? []).flatMap(({ status, dueDate, total }, index) => {
      // A paid instalment gets an empty day, which the next step drops along with instalments that
      // have no due day. An instalment due today is not yet missed: if today is 10 March, one due
      // on the 7th is 3 days late and one due on the 10th is left out.
      const due = status === 'paid' ? '' : calendarDay(dueDate);
      // The place is taken from the full schedule before anything is dropped, so the third
      // instalment is still number 3 when the first two are paid. The empty array removes an
      // instalment from the flattened result.
      return due && due < day ? [{ loan, place: index + 1, due, total }] : [];
    }),
  );
  return table(data, missed, [
    ['Loan #', 'Mkopo', ({ loan }) => loan.loanNumber],
    ['Client', 'Mteja', ({ loan }) => borrowerOf(loan, data)],
    ['Inst #', 'Awamu', ({ place }) => place],
    ['Due', 'Tarehe', ({ due }) => due],
    ['Amount', 'Kiasi', ({ total }) => total ?? 0],
    ['Days late', 'Siku', ({ due }) => daysBetween(due, day)],
  ]);
}

function recoveryOfficers({ data, loans }: Scope) {
  const recoveredOn = (cases: ReportLoan[]) => sumBy(cases, (loan) => loan.recoveredAmount);
  const officers = groupsOf(
    loans.filter(({ daysInArrears }) => daysInArrears > 30),
    (loan) => loan.recoveryOfficerId || loan.assignedRecoveryOfficerId || 'unassigned',
  );
  // The rate compares what was recovered with what there was to recover, which is the sum still
  // owed plus the sum already won back. With 300 recovered and 700 still owed, that is 300 of
  // 1,000, or 30%.
  return table(data, officers, [
    BY.officer.column,
    ['Cases', 'Kesi', groupSize],
    LOANS.outstanding,
    ['Recovered', 'Iliyokusanywa', ({ rows }) => moneyCell(recoveredOn(rows))],
    ['Recovery rate', 'Kiwango', ({ rows }) => share(recoveredOn(rows), owedOn(rows) + recoveredOn(rows), '—')],
  ]);
}

function restructured({ data, loans }: Scope) {
  // Any one of the two dates or the two statuses is enough. The dates keep a loan in the list
  // after its status has moved on, for example to completed.
  const listed = loans.filter(
    (loan) => loan.rescheduledAt || loan.restructuredAt || ['rescheduled', 'restructured'].includes(loan.status),
  );
  // Counts the listed loans that are late at present: 3 of 12 make a rate of a quarter.
  const lateAgain = lateOver(listed, 0).length;
  return {
    summary: [
      figure('Restructured loans', 'Mikopo', listed.length),
      figure('Re-defaulted', 'Imeshindwa tena', lateAgain),
      figure('Re-default rate', 'Kiwango', share(lateAgain, listed.length)),
      figure('Outstanding', 'Deni', owedCell(listed)),
    ],
    ...loanTable(data, listed),
    signatures: ['Branch Manager', 'Compliance Officer'],
  };
}

export const riskReports: ReportDescriptor[] = [
  portfolioAtRisk(30),
  portfolioAtRisk(90),
  {
    id: 'risk.arrears',
    title: ['Arrears Report', 'Ripoti ya Madeni'],
    description: ['Every loan that is late.', 'Kila mkopo uliochelewa.'],
    build({ data, loans }) {
      const late = lateOver(loans, 0);
      return {
        summary: [figure('Loans', 'Mikopo', late.length), figure('Total outstanding', 'Deni', owedCell(late))],
        ...loanTable(data, late),
        signatures: ['Recovery Officer'],
      };
    },
  },
  {
    id: 'risk.npl',
    title: ['Non-performing Loans', 'Mikopo Chechefu'],
    description: ['Loans that have not performed for over 90 days.', 'Mikopo isiyolipwa kwa zaidi ya siku 90.'],
    build({ data, loans }) {
      // This is the same selection as the 90-day portfolio-at-risk report, so a change to one
      // limit should be weighed against the other.
      const late = lateOver(loans, 90);
      return {
        summary: [figure('NPL count', 'NPL', late.length), figure('NPL amount', 'Kiasi', owedCell(late))],
        ...loanTable(data, late),
      };
    },
  },
  {
    id: 'risk.par_aging',
    title: ['PAR Ageing', 'Umri wa PAR'],
    description: ['The live portfolio by days in arrears.', 'Mikopo hai kwa siku za ucheleweshaji.'],
    build: (scope) => ageingTable(scope, ['Count', 'Idadi']),
  },
  {
    id: 'risk.over_180',
    title: ['Loans over 180 Days in Arrears', 'Mikopo Iliyochelewa Zaidi ya Siku 180'],
    description: ['Loans to weigh for a write-off.', 'Mikopo ya kufikiriwa kufutwa.'],
    // The spread brings in the loan table alone; this report sets no summary of its own.
    build: ({ data, loans }) => ({
      ...loanTable(data, lateOver(loans, 180)),
      signatures: ['Recovery Officer', 'Branch Manager', 'CEO'],
    }),
  },
  {
    id: 'risk.defaulted',
    title: ['Defaulted and Written-off Loans', 'Mikopo Iliyoshindwa na Iliyofutwa'],
    description: ['With every loan over 180 days late.', 'Pamoja na iliyochelewa zaidi ya siku 180.'],
    build({ data, loans }) {
      // One filter tests both status and days, so a written-off loan that is also 200 days late is
      // counted once. Exactly 180 days is not enough without one of the two statuses.
      const lost = loans.filter(
        (loan) => ['defaulted', 'written_off'].includes(loan.status) || loan.daysInArrears > 180,
      );
      return {
        summary: [figure('Defaulted loans', 'Mikopo', lost.length), figure('Amount', 'Kiasi', owedCell(lost))],
        ...loanTable(data, lost),
        signatures: ['Recovery Officer', 'Branch Manager', 'Compliance Officer'],
      };
    },
  },
  {
    id: 'risk.high_risk_clients',
    title: ['High-risk Clients', 'Wateja wa Hatari Kubwa'],
    description: ['Rated high, blacklisted, or late more than once.', 'Hatari kubwa, orodha nyeusi au madeni mengi.'],
    build({ data, clients }) {
      // One of the three signs is enough. A single time in arrears does not count, since the
      // number must be above 1, and a client without that number is taken as 0.
      const risky = clients.filter(
        ({ riskRating, crbStatus, arrearsCount = 0 }) =>
          riskRating === 'high' || crbStatus === 'blacklisted' || arrearsCount > 1,
      );
      return {
        summary: [figure('Total high-risk', 'Jumla', risky.length)],
        ...table(data, risky, [
          CLIENT.number,
          CLIENT.name,
          CLIENT.phone,
          CLIENT.branch,
          CLIENT.risk,
          ['CRB', 'CRB', (client) => statusWord(client.crbStatus)],
          ['Arrears', 'Madeni', (client) => client.arrearsCount ?? 0],
        ]),
        signatures: ['Compliance Officer'],
      };
    },
  },
  {
    id: 'risk.missed_installments',
    title: ['Missed Instalments', 'Awamu Zisizolipwa'],
    description: ['Each instalment that is past its day and unpaid.', 'Kila awamu iliyopita siku yake bila kulipwa.'],
    build: missedInstalments,
  },
  {
    id: 'risk.follow_up',
    title: ['Arrears Follow-up', 'Ufuatiliaji wa Madeni'],
    description: ['The next step that each late loan calls for.', 'Hatua inayofuata kwa kila mkopo uliochelewa.'],
    // Limit 0 takes in loans from their first days of arrears, and bandOf turns the days of each
    // into the next step. The loan is wrapped in a list because owedCell adds up several loans. A
    // loan with no follow-up day shows a dash.
    build: ({ data, loans }) => ({
      ...table(data, lateOver(loans, 0), [
        LOAN.number,
        LOAN.client,
        LOAN.phone,
        ['Days', 'Siku', (loan) => loan.daysInArrears],
        ['Outstanding', 'Deni', (loan) => owedCell([loan])],
        ['Last follow-up', 'Ufuatiliaji', (loan) => calendarDay(loan.lastFollowUpAt) || '—'],
        ['Recommended action', 'Hatua', (loan) => bandOf(FOLLOW_UPS, loan.daysInArrears)],
      ]),
      signatures: ['Recovery Officer'],
    }),
  },
  {
    id: 'risk.promises_to_pay',
    title: ['Promises to Pay', 'Ahadi za Kulipa'],
    description: ['What clients have promised, whatever the filters.', 'Ahadi za wateja, bila vichujio.'],
    build({ data }) {
      // Reading data.loans keeps the scope's filters from hiding a promise. A date or an amount is
      // enough, so a row may lack one of them; a missing amount shows as 0 and a missing status as
      // pending.
      const promised = data.loans.filter((loan) => loan.promiseToPayAt || loan.ptpAmount);
      return {
        summary: [figure('Open PTPs', 'PTP zilizofunguliwa', promised.length)],
        ...table(data, promised, [
          LOAN.number,
          LOAN.client,
          ['Promised date', 'Ahadi', (loan) => calendarDay(loan.promiseToPayAt)],
          ['Promised amount', 'Kiasi', (loan) => moneyCell(loan.ptpAmount ?? 0)],
          ['Status', 'Hali', (loan) => statusWord(loan.ptpStatus ?? 'pending')],
        ]),
      };
    },
  },
  {
    id: 'risk.recovery_officers',
    title: ['Recovery Officer Performance', 'Utendaji wa Maafisa Ufuatiliaji'],
    description: ['What was won back on loans over 30 days late.', 'Kilichorejeshwa kwa mikopo ya zaidi ya siku 30.'],
    build: recoveryOfficers,
  },
  {
    id: 'risk.restructured',
    title: ['Restructured Loans', 'Mikopo Iliyopangwa Upya'],
    description: [
      'Loans with new terms, and how many are late again.',
      'Mikopo yenye masharti mapya na iliyochelewa tena.',
    ],
    build: restructured,
  },
];
