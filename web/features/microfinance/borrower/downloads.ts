/*
 * Saves the borrower's data as files: three CSVs and the credit report PDF. The schedule and the
 * credit report are fetched from the server on request, whereas the payment and portfolio CSVs are
 * built from rows the caller already holds. Each CSV is one header row followed by data rows,
 * matched by position alone, so a column must be added or moved in both lists.
 */
import type { BorrowerLoan, ReportsOverview } from '#contract/microfinance/portal/borrower-portal.ts';
import { saveCsv } from '#core/files/csv.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { languageChoice } from '../credit-standing.tsx';
import { borrowerData, reasonOr } from './borrower-data.ts';
import { BORROWER_WORDS } from './borrower-words.ts';
import type { PaymentLine } from './payment-lines.ts';

/**
 * Fetches the schedule afresh for one loan; a failed reply ends in an error toast and no file.
 */
export async function downloadLoanScheduleCsv({ loanId }: BorrowerLoan): Promise<void> {
  const report = await borrowerData.call('GET /mf/client-portal/reports/loans/:loanId', { params: { loanId } });
  if (!report.ok) return toast(failureText(report, reasonOr('CSV failed')), 'error');
  // These can be taken off the object because they are arrow functions that do not use "this".
  const { dueDate, principal, interest, totalDue, paid } = BORROWER_WORDS;
  const headers = [
    lang('Installment', 'Awamu'),
    dueDate(),
    principal(),
    interest(),
    lang('Fees', 'Ada'),
    totalDue(),
    paid(),
    WORDS.status(),
    lang('Days Overdue', 'Siku za Kuchelewa'),
  ];
  // Nine values, in the order of the nine headers. Status is written as the server's code, not as
  // a translated label.
  const rows = report.data.schedule.map((line) => [
    line.installmentNumber,
    line.dueDate,
    line.principalDue,
    line.interestDue,
    line.feesDue,
    line.totalDue,
    line.totalPaid,
    line.status,
    line.daysOverdue ?? 0,
  ]);
  // An empty loan number falls back to the loanId, so the file name still tells which loan it is.
  await saveCsv(`loan-schedule-${report.data.loan.loanNumber || loanId}.csv`, [headers, ...rows], 'plain');
}

/**
 * The loan column carries whatever paymentLines found, which may be a full loan id where no number
 * is known.
 */
export function downloadPaymentsCsv(lines: readonly PaymentLine[]) {
  const headers = [WORDS.date(), WORDS.amount(), BORROWER_WORDS.loan(), WORDS.method(), BORROWER_WORDS.reference()];
  const rows = lines.map(({ date, amount, loan, method, reference }) => [date, amount, loan, method, reference]);
  return saveCsv('repayment-history.csv', [headers, ...rows], 'plain');
}

export function downloadClientPortfolioCsv({ loans = [] }: ReportsOverview) {
  const { loan, principal, repaid, outstanding, daysLate } = BORROWER_WORDS;
  const headers = [
    loan(),
    WORDS.product(),
    WORDS.status(),
    principal(),
    repaid(),
    outstanding(),
    lang('Next Due Date', 'Tarehe Ijayo'),
    lang('Next Due Amount', 'Kiasi Kijacho'),
    daysLate(),
  ];
  // Missing next amounts and arrears days are written as 0, while a missing date is passed on as
  // it is.
  const rows = loans.map((one) => [
    one.loanNumber,
    one.productName,
    one.status,
    one.principalAmount,
    one.totalPaid,
    one.outstandingBalance,
    one.nextDueDate,
    one.nextDueAmount ?? 0,
    one.daysInArrears ?? 0,
  ]);
  return saveCsv('client-loan-portfolio.csv', [headers, ...rows], 'plain');
}

export async function downloadMyCreditReport(): Promise<void> {
  toast(lang('Generating your credit report…', 'Inatengeneza ripoti yako…'), 'info');
  const file = await borrowerData.call('GET /mf/client-portal/credit-report/pdf', {
    query: languageChoice(),
    as: 'file',
  });
  if (!file.ok)
    return toast(
      lang('Could not generate report. Please try again later.', 'Imeshindikana. Jaribu tena baadaye.'),
      'error',
    );
  // Closing the save dialog without saving is not an error, so it ends without a success message.
  if (!(await saveFile(file.data, 'credit-report.pdf')).canceled)
    toast(lang('Credit report downloaded.', 'Ripoti imepakuliwa.'));
}
