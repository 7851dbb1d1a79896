/*
 * Turns the loan statement and the printable schedule into papers on the lender's letterhead. Both
 * exported functions fetch a page for one loan and hand the whole reply, failed or not, to
 * openAsPdf, which reports the failure or prints.
 */
import type { BorrowerLoan } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { sanitizeArticleHtml } from '#core/outside-text/sanitise-article.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { printPaper } from '../papers/paper-output.ts';
import { letterPaper } from '../papers/paper.tsx';
import { borrowerData, reasonOr } from './borrower-data.ts';
import { lenderBranding } from './report-pack.ts';
import styles from './loan-papers.css?inline';

/** The server writes the document as HTML. Only its text and tables are kept, under the lender's letterhead. */
async function openAsPdf(
  page: Result<Blob>,
  fileName: string,
  { loanNumber }: BorrowerLoan,
  failure: string,
): Promise<void> {
  // Checked first, since only a successful reply has a blob to read.
  if (!page.ok) return toast(failureText(page, reasonOr(failure)), 'error');
  // The blob is read as text and passes through sanitizeArticleHtml on its way into the paper, so
  // markup that the sanitiser drops will not appear in print.
  const content = <SafeHtml class="served-paper" html={await page.data.text()} sanitise={sanitizeArticleHtml} />;
  await printPaper(letterPaper(loanNumber, lenderBranding(), content, styles), fileName);
}

/**
 * The file is named after the loan number, or the loanId when that is empty.
 */
export async function openLoanStatement(loan: BorrowerLoan): Promise<void> {
  const page = await borrowerData.call('GET /mf/client-portal/reports/loans/:loanId/statement', {
    params: loan,
    as: 'page',
  });
  await openAsPdf(
    page,
    `loan-statement-${loan.loanNumber || loan.loanId}.pdf`,
    loan,
    lang('Failed to open statement', 'Imeshindikana kufungua taarifa'),
  );
}

export async function openLoanSchedulePrint(loan: BorrowerLoan): Promise<void> {
  // The whole loan is given as params, and the route takes its :loanId from there.
  const page = await borrowerData.call('GET /mf/client-portal/reports/loans/:loanId/schedule-print', {
    params: loan,
    as: 'page',
  });
  await openAsPdf(
    page,
    `loan-schedule-${loan.loanNumber || loan.loanId}.pdf`,
    loan,
    lang('Failed to open schedule', 'Imeshindikana kufungua ratiba'),
  );
}
