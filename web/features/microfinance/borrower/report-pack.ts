import { today } from '#contract/calendar-day.ts';
import type { LoanSummary, ReportsOverview } from '#contract/microfinance/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { brandingOf } from '../papers/branding.ts';
import { printPaper } from '../papers/paper-output.ts';
import { type ReportContent, reportPaper } from '../papers/report-paper.tsx';
import { asWords, statusLook } from '../terms.ts';
import { borrower } from './borrower-data.ts';
import { PACK_TITLES } from './borrower-words.ts';
import type { PaymentLine } from './payment-lines.ts';

type Sheet = NonNullable<ReportContent['sheets']>[number];

const LOAN_CELLS = {
  Loan: (loan) => loan.loanNumber,
  Product: (loan) => loan.productName ?? '',
  Status: (loan) => statusLook(loan.status).label,
  Principal: (loan) => formatMoney(loan.principalAmount),
  Outstanding: (loan) => formatMoney(loan.outstandingBalance),
  'Total repayable': (loan) => formatMoney(loan.totalRepayable),
  'Next due': (loan) => formatCalendarDate(loan.nextDueDate) || '--',
  'Next amount': (loan) => formatMoney(loan.nextDueAmount),
  'Arrears days': (loan) => loan.daysInArrears ?? 0,
  'Days arrears': (loan) => loan.daysInArrears ?? 0,
  'Overdue installments': (loan) => loan.overdueInstallments ?? 0,
  Disbursed: (loan) => formatCalendarDate(loan.disbursedAt),
  Maturity: (loan) => formatCalendarDate(loan.maturityDate),
} satisfies Record<string, (loan: LoanSummary) => string | number>;

function loanTable({ loans }: ReportsOverview, ...columns: (keyof typeof LOAN_CELLS)[]) {
  return { columns, rows: loans.map((loan) => columns.map((column) => LOAN_CELLS[column](loan))) };
}

function applicationSheet({ applications }: ReportsOverview): Sheet {
  return {
    name: lang('Applications', 'Maombi'),
    columns: ['Application', 'Amount', 'Purpose', 'Status', 'Submitted'],
    rows: applications.map((one) => [
      one.applicationNumber,
      formatMoney(one.requestedAmount),
      one.purpose ?? '',
      statusLook(one.status).label,
      formatCalendarDate(one.submittedAt || one.createdAt),
    ]),
  };
}

export const lenderBranding = () => brandingOf({ companyName: borrower.data?.institutionName || 'Microfinance' });

function print(base: string, title: string, { client }: ReportsOverview, content: ReportContent): Promise<void> {
  const { firstName, lastName, clientNumber } = borrower.data ?? client;
  const name = [firstName, lastName].filter(Boolean).join(' ') || client.displayName;
  const description = [name, clientNumber].filter(Boolean).join(' - ');
  return printPaper(reportPaper({ title, description, ...content }, lenderBranding()), `${base}-${today()}.pdf`);
}

export function printClientReportPack(overview: ReportsOverview) {
  const { totalBorrowed, totalRepaid, outstandingBalance, arrearsBalance } = overview.summary;
  return print('client-report-pack', PACK_TITLES.pack(), overview, {
    summary: [
      ['Total borrowed', formatMoney(totalBorrowed)],
      ['Total repaid', formatMoney(totalRepaid)],
      ['Outstanding', formatMoney(outstandingBalance)],
      ['Arrears', formatMoney(arrearsBalance)],
    ],
    ...loanTable(
      overview,
      'Loan',
      'Product',
      'Status',
      'Principal',
      'Outstanding',
      'Next due',
      'Next amount',
      'Arrears days',
    ),
    sheets: [applicationSheet(overview)],
  });
}

export function printPaymentHistory(overview: ReportsOverview, lines: readonly PaymentLine[]) {
  return print('payment-history', PACK_TITLES.payments(), overview, {
    columns: ['Date', 'Amount', 'Loan', 'Method', 'Reference'],
    rows: lines.map(({ date, amount, loan, method, reference }) => [
      formatCalendarDate(date),
      formatMoney(amount),
      loan,
      asWords(method),
      reference,
    ]),
  });
}

export function printArrearsAnalysis(overview: ReportsOverview) {
  return print(
    'arrears-analysis',
    PACK_TITLES.arrears(),
    overview,
    loanTable(
      overview,
      'Loan',
      'Status',
      'Outstanding',
      'Next due',
      'Next amount',
      'Days arrears',
      'Overdue installments',
    ),
  );
}

export function printApplicationsAndTerms(overview: ReportsOverview) {
  return print('applications-and-terms', PACK_TITLES.terms(), overview, {
    ...loanTable(overview, 'Loan', 'Product', 'Status', 'Principal', 'Total repayable', 'Disbursed', 'Maturity'),
    sheets: [applicationSheet(overview)],
  });
}
