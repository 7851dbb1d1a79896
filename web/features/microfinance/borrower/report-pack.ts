/*
 * Turns a borrower's reports overview into papers and sends them to the PDF viewer. The exported
 * print functions choose the columns, rows and totals, then pass them to one shared step that adds
 * the title, the borrower's name and the lender's branding. Loan columns come from a single table
 * of headings and cell readers, so a figure is worded and formatted alike wherever it appears. The
 * loaded borrower record is read at the moment of printing, and where there is none the client
 * inside the overview takes its place.
 */
import { today } from '#contract/calendar-day.ts';
import type { LoanSummary, ReportsOverview } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { word, WORDS } from '#ui/common-words.ts';
import { brandingOf } from '../papers/branding.ts';
import { printPaper } from '../papers/paper-output.ts';
import { type ReportContent, reportPaper } from '../papers/report-paper.tsx';
import { paymentMethods, purposes, statusLook } from '../terms.ts';
import { borrower } from './borrower-data.ts';
import { BORROWER_WORDS, PACK_TITLES } from './borrower-words.ts';
import type { PaymentLine } from './payment-lines.ts';

/**
 * The sheets of a report are optional, so undefined has to be stripped before the element type can
 * be taken.
 */
type Sheet = NonNullable<ReportContent['sheets']>[number];

/**
 * Each entry pairs a heading with the reader of its cell. Headings are functions, so the language
 * is settled when a paper is made and not when the module loads. With satisfies, the entries are
 * checked while the exact keys survive, which lets loanTable refuse a misspelled column at compile
 * time.
 */
const LOAN = {
  loan: [BORROWER_WORDS.loan, (loan) => loan.loanNumber],
  product: [WORDS.product, (loan) => loan.productName ?? ''],
  status: [WORDS.status, (loan) => statusLook(loan.status).label],
  principal: [BORROWER_WORDS.principal, (loan) => formatMoney(loan.principalAmount)],
  outstanding: [BORROWER_WORDS.outstanding, (loan) => formatMoney(loan.outstandingBalance)],
  repayable: [word('Total repayable', 'Jumla ya kulipa'), (loan) => formatMoney(loan.totalRepayable)],
  nextDue: [word('Next due', 'Tarehe ijayo'), (loan) => formatCalendarDate(loan.nextDueDate) || '--'],
  nextAmount: [word('Next amount', 'Kiasi kijacho'), (loan) => formatMoney(loan.nextDueAmount)],
  daysLate: [word('Arrears days', 'Siku za kuchelewa'), (loan) => loan.daysInArrears ?? 0],
  overdue: [word('Overdue installments', 'Awamu zilizochelewa'), (loan) => loan.overdueInstallments ?? 0],
  disbursed: [word('Disbursed', 'Iliyotolewa'), (loan) => formatCalendarDate(loan.disbursedAt)],
  maturity: [word('Maturity', 'Mwisho'), (loan) => formatCalendarDate(loan.maturityDate)],
} satisfies Record<string, [() => string, (loan: LoanSummary) => string | number]>;

/**
 * The order of the keys is the order of the columns. Headings and cells are both mapped from the
 * same picked entries, so they cannot fall out of step: 'loan' and 'status' over three loans give
 * two headings and three rows of two cells. A missing loan list gives headings without rows.
 */
function loanTable({ loans = [] }: ReportsOverview, ...keys: (keyof typeof LOAN)[]) {
  const columns = keys.map((key) => LOAN[key]);
  return {
    columns: columns.map(([label]) => label()),
    rows: loans.map((loan) => columns.map(([, cell]) => cell(loan))),
  };
}

/**
 * The cells of a row must stay in the order of the headings, as nothing but position ties them
 * together. An application without a purpose gets a blank cell, and one not yet submitted shows
 * the day it was created.
 */
function applicationSheet({ applications = [] }: ReportsOverview): Sheet {
  return {
    name: lang('Applications', 'Maombi'),
    columns: [
      lang('Application', 'Ombi'),
      WORDS.amount(),
      lang('Purpose', 'Madhumuni'),
      WORDS.status(),
      lang('Submitted', 'Iliwasilishwa'),
    ],
    rows: applications.map((one) => [
      one.applicationNumber,
      formatMoney(one.requestedAmount),
      one.purpose ? purposes.label(one.purpose) : '',
      statusLook(one.status).label,
      formatCalendarDate(one.submittedAt || one.createdAt),
    ]),
  };
}

/**
 * A function, so that the borrower record is read on each call and not once at import. The
 * fallback gives brandingOf a company name even before that record has loaded, so it does not go
 * on to the name remembered on this device.
 */
export const lenderBranding = () => brandingOf({ companyName: borrower.data?.institutionName || 'Microfinance' });

/**
 * One record is taken whole for the names and the number: a gap in the borrower record is not
 * filled from the client, except that displayName steps in when both names are blank. Blank parts
 * are dropped before joining, so Asha, Juma and C-7 give "Asha Juma - C-7", and without a number
 * just "Asha Juma".
 */
function print(base: string, title: string, { client }: ReportsOverview, content: ReportContent): Promise<void> {
  const { firstName, lastName, clientNumber } = borrower.data ?? client;
  const name = [firstName, lastName].filter(Boolean).join(' ') || client.displayName;
  const description = [name, clientNumber].filter(Boolean).join(' - ');
  return printPaper(reportPaper({ title, description, ...content }, lenderBranding()), `${base}-${today()}.pdf`);
}

/**
 * The totals are taken from the overview's summary and not added up from the loans listed below
 * them. Spreading the loan table supplies the main columns and rows, while applications have other
 * columns and so need a sheet of their own.
 */
export function printClientReportPack(overview: ReportsOverview) {
  const { totalBorrowed, totalRepaid, outstandingBalance, arrearsBalance } = overview.summary;
  return print('client-report-pack', PACK_TITLES.pack(), overview, {
    summary: [
      [lang('Total borrowed', 'Jumla uliyokopa'), formatMoney(totalBorrowed)],
      [lang('Total repaid', 'Jumla uliyolipa'), formatMoney(totalRepaid)],
      [BORROWER_WORDS.outstanding(), formatMoney(outstandingBalance)],
      [lang('Arrears', 'Malimbikizo'), formatMoney(arrearsBalance)],
    ],
    ...loanTable(
      overview,
      'loan',
      'product',
      'status',
      'principal',
      'outstanding',
      'nextDue',
      'nextAmount',
      'daysLate',
    ),
    sheets: [applicationSheet(overview)],
  });
}

/**
 * The lines come from the caller and are printed in the order given; the overview serves only to
 * name the borrower. An empty method is passed through as it is and not looked up among the
 * labels.
 */
export function printPaymentHistory(overview: ReportsOverview, lines: readonly PaymentLine[]) {
  return print('payment-history', PACK_TITLES.payments(), overview, {
    columns: [WORDS.date(), WORDS.amount(), BORROWER_WORDS.loan(), WORDS.method(), BORROWER_WORDS.reference()],
    rows: lines.map(({ date, amount, loan, method, reference }) => [
      formatCalendarDate(date),
      formatMoney(amount),
      loan,
      method && paymentMethods.label(method),
      reference,
    ]),
  });
}

/**
 * No loan is filtered out: one that is not late is still listed, with 0 where its days or overdue
 * installments are missing.
 */
export function printArrearsAnalysis(overview: ReportsOverview) {
  return print(
    'arrears-analysis',
    PACK_TITLES.arrears(),
    overview,
    loanTable(overview, 'loan', 'status', 'outstanding', 'nextDue', 'nextAmount', 'daysLate', 'overdue'),
  );
}

export function printApplicationsAndTerms(overview: ReportsOverview) {
  return print('applications-and-terms', PACK_TITLES.terms(), overview, {
    ...loanTable(overview, 'loan', 'product', 'status', 'principal', 'repayable', 'disbursed', 'maturity'),
    sheets: [applicationSheet(overview)],
  });
}
