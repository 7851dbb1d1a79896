/*
 * Defines the reports on repayments: collections by period, officer or branch, the collection
 * rate, bank-sent payments, and the schedule and history of a single loan. Two factories return
 * build functions for the collection reports, which share the same count and amount columns. Those
 * reports pass payments through standing before grouping them. Reports marked as requiring a loan
 * take a loanId from the scope and look the loan up themselves, and they still give a result when
 * none is found.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import { moneyCell } from '#documents/reports/report.ts';
import { type ReportData, type ReportPayment, standing } from '../report-records.ts';
import {
  collectedCell,
  type Column,
  figure,
  type Group,
  groupKey,
  groupSize,
  monthOf,
  paidIn,
  type ReportDescriptor,
  type Scope,
  share,
  sortedGroupsOf,
  table,
  totalFigure,
} from './builders.ts';
import { BY, type Grouping, MONTH, paymentGroups, paymentTable, statusWord } from './columns.ts';

const STANDING_METHODS = new Set(['standing_order', 'direct_debit']);

/**
 * These columns follow whichever group column a report puts first, so the period, officer and
 * branch reports stay alike.
 */
const COLLECTIONS: Column<Group<ReportPayment>>[] = [
  ['Payments', 'Malipo', groupSize],
  ['Amount', 'Kiasi', ({ rows }) => collectedCell(rows)],
];

/**
 * Payments go through standing before they are grouped, so a payment it leaves out affects neither
 * the count nor the amount of its group.
 */
function collectionsBy(grouping: Grouping) {
  return ({ data, payments }: Scope) =>
    table(data, paymentGroups({ data, payments: standing(payments) }, grouping), [grouping.column, ...COLLECTIONS]);
}

/**
 * The keyOf function decides how long a period is: calendarDay gives one row a day and monthOf one
 * row a month. The period column must show that same key.
 */
function collectionsEach(period: Column<Group<unknown>>, keyOf: (date: string) => string) {
  return ({ data, payments }: Scope) => {
    const received = standing(payments);
    // The groups come sorted by key and are then reversed, so payments on 3 and 5 May put the 5th
    // on top.
    const periods = sortedGroupsOf(received, ({ paymentDate }) => keyOf(paymentDate)).reverse();
    return {
      summary: [
        figure('Payments', 'Malipo', received.length),
        figure('Total collected', 'Iliyokusanywa', collectedCell(received)),
      ],
      ...table(data, periods, [period, ...COLLECTIONS]),
    };
  };
}

/** Fees and penalties get a column only where there are any, as on the loan's own screen. */
export function scheduleTable(data: ReportData, schedule: readonly ScheduleLine[]) {
  // The number comes from the position in the schedule, starting at 1, so lines must arrive in
  // instalment order.
  const lines = schedule.map((line, index) => ({ ...line, place: index + 1 }));
  // Each column's own value function is also the test for keeping it, which is why the function
  // must stay third in the column. Fees of 0, 0 and 500 keep the Fees column; if no line has a
  // penalty, that column goes. Missing charges count as 0.
  const charges: Column<ScheduleLine & { place: number }>[] = [
    ['Fees', 'Ada', (line) => line.fees ?? 0],
    ['Penalty', 'Faini', (line) => line.penalty ?? 0],
  ];
  return table(data, lines, [
    ['#', '#', (line) => line.place],
    ['Due date', 'Tarehe', (line) => calendarDay(line.dueDate)],
    ['Principal', 'Mtaji', (line) => line.principal ?? 0],
    ['Interest', 'Riba', (line) => line.interest ?? 0],
    ...charges.filter(([, , chargeOf]) => lines.some((line) => chargeOf(line, data))),
    ['Total', 'Jumla', (line) => line.total ?? 0],
    ['Status', 'Hali', (line) => statusWord(line.status || 'pending')],
  ]);
}

export const repaymentReports: ReportDescriptor[] = [
  {
    id: 'pay.daily',
    title: ['Daily Collection', 'Makusanyo ya Kila Siku'],
    description: ['What came in on each day, latest first.', 'Kilichoingia kila siku, kuanzia ya karibuni.'],
    build: collectionsEach(['Date', 'Tarehe', groupKey], calendarDay),
  },
  {
    id: 'pay.monthly',
    title: ['Monthly Collection', 'Makusanyo ya Kila Mwezi'],
    description: ['What came in each month, latest first.', 'Kilichoingia kila mwezi, kuanzia wa karibuni.'],
    build: collectionsEach(MONTH, monthOf),
  },
  {
    id: 'pay.collection_rate',
    title: ['Collection Rate', 'Kiwango cha Ukusanyaji'],
    description: ['Repayments against one instalment of each loan.', 'Marejesho dhidi ya awamu moja ya kila mkopo.'],
    // Expected is one instalment for each loan in the scope, whatever its schedule says.
    // Instalments of 100 and 200 expect 300, so 240 paid in is a rate of 80%. The dash is passed
    // to share as the text to fall back on.
    build({ loans, payments }) {
      const expected = sumBy(loans, (loan) => loan.installmentAmount);
      const actual = paidIn(payments, 'totalAmount');
      return {
        summary: [
          figure('Expected (this period)', 'Tarajio', moneyCell(expected)),
          figure('Actual', 'Halisi', moneyCell(actual)),
          figure('Collection rate', 'Kiwango', share(actual, expected, '—')),
        ],
      };
    },
  },
  {
    id: 'pay.repayment_schedule',
    title: ['Repayment Schedule', 'Ratiba ya Marejesho'],
    description: ['The instalments of one loan.', 'Awamu za mkopo mmoja.'],
    requires: 'loan',
    build({ data, loanId }) {
      // An unknown loan becomes an empty object, so the report shows 0 instalments and an empty
      // table instead of failing. A loan without a schedule ends the same way.
      const { loanNumber, schedule = [] } = data.loan(loanId) ?? {};
      return {
        summary: [figure('Loan #', 'Mkopo', loanNumber), figure('Installments', 'Awamu', schedule.length)],
        ...scheduleTable(data, schedule),
      };
    },
  },
  {
    id: 'pay.officer_collections',
    title: ['Collections by Officer', 'Makusanyo kwa Afisa'],
    description: ['Repayments on each officer’s loans.', 'Marejesho ya mikopo ya kila afisa.'],
    build: collectionsBy(BY.officer),
  },
  {
    id: 'pay.branch_collections',
    title: ['Collections by Branch', 'Makusanyo kwa Tawi'],
    description: ['Repayments on each branch’s loans.', 'Marejesho ya mikopo ya kila tawi.'],
    build: collectionsBy(BY.branch),
  },
  {
    id: 'pay.standing_orders',
    title: ['Standing Orders and Direct Debits', 'Malipo ya Maagizo ya Benki'],
    description: ['Repayments that a bank sent by itself.', 'Marejesho yaliyotumwa na benki moja kwa moja.'],
    build({ data, payments }) {
      // The method alone decides what is listed, so a payment's status does not keep its row out.
      const listed = payments.filter(({ method }) => STANDING_METHODS.has(method));
      return {
        summary: [totalFigure(listed), figure('Amount', 'Kiasi', collectedCell(listed))],
        ...paymentTable(data, listed),
      };
    },
  },
  {
    id: 'pay.loan_history',
    title: ['Loan Payment History', 'Historia ya Malipo ya Mkopo'],
    description: ['Every repayment of one loan.', 'Marejesho yote ya mkopo mmoja.'],
    requires: 'loan',
    build({ data, loanId }) {
      const loan = data.loan(loanId);
      // The history is drawn from data.payments rather than the scope's payments, so it is not cut
      // down to what the scope selected. Payments are matched on the id of the loan that was
      // found, not on the loanId passed in.
      const payments = data.payments.filter((payment) => payment.loanId === loan?.loanId);
      return {
        summary: [
          figure('Loan #', 'Mkopo', loan?.loanNumber),
          figure('Principal', 'Mtaji', moneyCell(loan?.principalAmount ?? 0)),
          figure('Total paid', 'Jumla', collectedCell(payments)),
          figure('Outstanding', 'Deni', moneyCell(loan?.outstandingPrincipal ?? 0)),
        ],
        ...paymentTable(data, payments),
      };
    },
  },
];
