/*
 * Draws the credit reports screen: a table of reports, with generating, exporting, downloading and
 * sending for users who hold the `credit_report` permission. The downloads are imported directly,
 * while the dialogs are loaded on demand. Every row action works on the report object of its row.
 */
import { Download } from 'lucide-preact';
import { type CreditReport, scoreTone } from '#contract/microfinance/reports/credit-report.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { CREDIT_WORDS } from '#features/microfinance/credit-standing.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { clientName } from '../names.ts';
import { downloadCreditReportPdf, exportCrbSubmission } from './credit-downloads.ts';

const reports = lendingData.list('GET /mf/credit-reports', 'reports?');

/**
 * The dynamic import loads the module once; later calls get the same module back.
 */
const dialogs = () => import('./credit-report-dialogs.tsx');
/**
 * Goes through `forDialog` and does nothing when that gives no module. It serves both the row
 * click and the View action.
 */
const viewReport = async (report: CreditReport) => void (await forDialog(dialogs()))?.viewCreditReport(report);

export function View() {
  useFresh(reports);
  // One check per render governs four things: the Generate button, the bureau export, and the PDF
  // and Send actions of each row. View stays available without it.
  const mayReport = mfCan('credit_report');
  return (
    <Screen
      title={lang('Credit Reports', 'Ripoti za Mkopo')}
      mainAction={
        mayReport && {
          label: lang('Generate', 'Tengeneza'),
          // Waits for the dialog module and then opens the form; the form's own result is dropped.
          run: async () => void (await dialogs()).generateCreditReport(),
        }
      }
      moreActions={[
        mayReport && { label: lang('Credit bureau export', 'Faili la CRB'), icon: Download, run: exportCrbSubmission },
      ]}
    >
      <RecordList<CreditReport>
        id="credit-reports-table"
        source={reports}
        rowKey={({ reportId }) => reportId}
        columns={[
          textColumn<CreditReport>(lang('Client', 'Mteja'), clientName, {
            strong: true,
            detail: (report) => report.reportNumber,
          }),
          numberColumn(lang('Score', 'Alama'), (report) => report.creditScore ?? 0, {
            strong: true,
            // The tone is judged from the raw score, not from the 0 that the column shows when the
            // score is missing.
            tone: (report) => scoreTone(report.creditScore),
          }),
          badgeColumn(CREDIT_WORDS.grade(), (report) => ({
            label: report.riskGrade ?? '—',
            tone: scoreTone(report.creditScore),
          })),
          numberColumn(CREDIT_WORDS.activeLoans(), (report) => report.activeLoansCount ?? 0, { phone: 'hidden' }),
          numberColumn(lang('On time', 'Kwa wakati'), (report) => report.onTimePaymentRate, {
            // The rate is not multiplied, so it must already be in percent: 97.5 is meant to read
            // as 97.5%, whereas 0.975 would read as about 1%.
            format: (rate) => `${formatNumber(rate, 1)}%`,
          }),
          dateColumn(CREDIT_WORDS.generated(), (report) => report.generatedAt),
        ]}
        onRowClick={viewReport}
        rowActions={(report) => [
          { label: WORDS.view(), run: () => viewReport(report) },
          mayReport && { label: 'PDF', run: () => downloadCreditReportPdf(report) },
          mayReport && {
            label: WORDS.send(),
            // The send form opens straight from the row, without the report being viewed first.
            run: async () => void (await dialogs()).sendCreditReportToClient(report),
          },
        ]}
        empty={lang('No credit reports yet.', 'Bado hakuna ripoti za mkopo.')}
      />
    </Screen>
  );
}
