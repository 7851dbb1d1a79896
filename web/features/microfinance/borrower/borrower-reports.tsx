/*
 * Draws the borrower's reports screen: a credit report card, tiles that print or save documents,
 * and a table of loans. One overview resource feeds both the tiles and the table, which wait for
 * it inside Loaded, while the credit card reads its own resource and stands outside that wait.
 * Tiles that deal in payments read the payments again first, and the others pass on the overview
 * already on screen. The table's row actions need a fuller loan record than the overview holds, so
 * they look it up in the borrower's own loans.
 */
import { Download, FileSpreadsheet, FileText, Gauge } from 'lucide-preact';
import type { BorrowerLoan, LoanSummary, ReportsOverview } from '#contract/microfinance/portal/borrower-portal.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card, Tile } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { CREDIT_WORDS, CreditFacts, ScoreFactors } from '../credit-standing.tsx';
import { statusLook } from '../terms.ts';
import { ownCreditReport, ownLoans, ownOverview, ownPayments } from './borrower-data.ts';
import { BORROWER_WORDS, PACK_TITLES } from './borrower-words.ts';
import {
  downloadClientPortfolioCsv,
  downloadLoanScheduleCsv,
  downloadMyCreditReport,
  downloadPaymentsCsv,
} from './downloads.ts';
import { type PaymentLine, paymentLines } from './payment-lines.ts';

/**
 * Imported on click, so the printing code is not fetched just to show the screen. Later clicks get
 * the same loaded module.
 */
const pack = () => import('./report-pack.ts');
const papers = () => import('./loan-papers.tsx');

/** Drawn only for a borrower who has a score. */
function CreditCard() {
  const report = ownCreditReport.data;
  // The loose comparison stops both a missing report and a null or undefined score, yet a score of
  // 0 would still draw the card.
  if (report?.creditScore == null) return null;
  return (
    <Card
      id="portal-credit-card"
      icon={Gauge}
      title={lang('My Credit Report', 'Ripoti Yangu ya Mkopo')}
      description={dotted(
        `${CREDIT_WORDS.generated()}: ${formatCalendarDate(report.generatedAt) || '—'}`,
        report.reportNumber,
      )}
      actions={
        <Button icon={Download} onClick={downloadMyCreditReport}>
          {lang('Download PDF', 'Pakua PDF')}
        </Button>
      }
    >
      <Grid align="start">
        <CreditFacts {...report} />
        {report.factors && <ScoreFactors {...report} />}
      </Grid>
    </Card>
  );
}

/**
 * Payments are reloaded so that a print or CSV has the latest ones, while loans already held will
 * do. Only a failed payments read stops the work, with a toast. If the loans fail, an empty list
 * takes their place and paymentLines names each loan from the payment itself.
 */
async function withPayments(use: (lines: PaymentLine[]) => unknown): Promise<void> {
  const [payments, loans] = await Promise.all([ownPayments.reload(), ownLoans.load()]);
  if (payments.ok) await use(paymentLines(payments.data, loans.ok ? loans.data : []));
  else toast(failureText(payments), 'error');
}

function Documents({ overview }: { overview: ReportsOverview }) {
  const pdf = { icon: FileText, description: 'PDF' };
  // Without "as const" the tone would widen to string and no longer be the literal 'success' when
  // spread into a Tile.
  const csv = { icon: FileSpreadsheet, description: 'CSV', tone: 'success' } as const;
  return (
    <Grid columns={3} id="reports-grid">
      <Tile {...pdf} title={PACK_TITLES.pack()} onClick={async () => (await pack()).printClientReportPack(overview)} />
      <Tile
        {...pdf}
        title={PACK_TITLES.payments()}
        onClick={() => withPayments(async (lines) => (await pack()).printPaymentHistory(overview, lines))}
      />
      <Tile
        {...pdf}
        title={PACK_TITLES.arrears()}
        onClick={async () => (await pack()).printArrearsAnalysis(overview)}
      />
      <Tile
        {...pdf}
        title={PACK_TITLES.terms()}
        onClick={async () => (await pack()).printApplicationsAndTerms(overview)}
      />
      <Tile {...csv} title={lang('My loans', 'Mikopo yangu')} onClick={() => downloadClientPortfolioCsv(overview)} />
      <Tile {...csv} title={lang('My payments', 'Malipo yangu')} onClick={() => withPayments(downloadPaymentsCsv)} />
    </Grid>
  );
}

/**
 * Takes the full BorrowerLoan, since the schedule CSV asks the server by loanId. The two printed
 * papers go through forDialog, and if that yields nothing the optional call opens nothing.
 */
function loanPaperActions(loan: BorrowerLoan): Action[] {
  return [
    { label: lang('Statement', 'Taarifa'), run: async () => (await forDialog(papers()))?.openLoanStatement(loan) },
    {
      label: lang('Print schedule', 'Chapisha ratiba'),
      run: async () => (await forDialog(papers()))?.openLoanSchedulePrint(loan),
    },
    { label: lang('Schedule CSV', 'Ratiba CSV'), run: () => downloadLoanScheduleCsv(loan) },
  ];
}

/**
 * An overview without loans becomes an empty list, which shows the empty text.
 */
function LoanTable({ loans = [] }: ReportsOverview) {
  function actionsOf({ loanNumber }: LoanSummary): Action[] {
    // Overview rows and own loans are matched by loanNumber. Until ownLoans holds data, or when no
    // number matches, the row simply has no actions.
    const loan = ownLoans.data?.find((one) => one.loanNumber === loanNumber);
    return loan ? loanPaperActions(loan) : [];
  }
  return (
    <RecordList<LoanSummary>
      id="reports-loan-detail"
      source={loans}
      search={false}
      paged={false}
      rowKey={({ loanNumber }) => loanNumber}
      columns={[
        textColumn(BORROWER_WORDS.loan(), (loan) => loan.loanNumber, {
          strong: true,
          detail: (loan) => loan.productName,
        }),
        badgeColumn(WORDS.status(), (loan) => statusLook(loan.status)),
        amountColumn(BORROWER_WORDS.principal(), (loan) => loan.principalAmount),
        amountColumn(BORROWER_WORDS.outstanding(), (loan) => loan.outstandingBalance),
        dateColumn(BORROWER_WORDS.nextPayment(), (loan) => loan.nextDueDate, {
          // The amount is shown only beneath a date, so a loan with nothing further due does not
          // show a stray sum.
          detail: (loan) => loan.nextDueDate && formatMoney(loan.nextDueAmount),
        }),
        numberColumn(BORROWER_WORDS.daysLate(), (loan) => loan.daysInArrears ?? 0, {
          // Zero or missing days give false and no colour, while 3 days gives 'danger'.
          tone: (loan) => Boolean(loan.daysInArrears) && 'danger',
        }),
      ]}
      rowActions={actionsOf}
      empty={lang('No loans', 'Hakuna mikopo')}
    />
  );
}

/**
 * CreditCard sits outside Loaded, so a failed overview shows its message without taking the credit
 * report away.
 */
export function BorrowerReports() {
  useFresh(ownOverview);
  return (
    <>
      <CreditCard />
      <Loaded resource={ownOverview} failed={lang('Failed to load reports', 'Imeshindikana kupakia ripoti')}>
        {(overview) => (
          <>
            <Documents overview={overview} />
            <LoanTable {...overview} />
          </>
        )}
      </Loaded>
    </>
  );
}
