/*
 * Runs one report from start to finish: permission, choice of client or loan, filters, loading,
 * building and delivery. The order matters, because the subject decides whether filters apply and
 * the filters decide which branch is loaded. Each step before delivery can end the run early, by a
 * toast or silently when the person backs out of a picker. Registered reports come in by id
 * through runReport, while the custom builder hands runDescriptor a descriptor made on the spot.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { cellText, type ReportCell } from '#documents/reports/report.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { loadBranding } from '#features/microfinance/papers/branding.ts';
import { reportPaper, type TitledReport } from '#features/microfinance/papers/report-paper.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { errorAndReason, lendingData, serverReason } from '../lending-data.ts';
import { say, type Scope } from './catalogue/builders.ts';
import { type RegisteredReport, REPORT_REGISTRY } from './catalogue/registry.ts';
import { deliver, type OutputAction } from './preview.tsx';
import { pickClient, pickLoan } from './record-picker.tsx';
import { mayOpenCategory } from './report-access.ts';
import { loadReportData, logAccess, reportRequests, whilePreparing } from './report-data.ts';
import {
  applyFilters,
  type Filters,
  filterState,
  NO_FILTERS,
  rangeProblem,
  rangeText,
  summarizeFilters,
} from './report-filters.ts';
import { saveReportAsExcel } from './report-workbook.ts';

/**
 * Ids already known where the run starts; with them the picker is skipped.
 */
export interface RunContext {
  clientId?: string | undefined;
  loanId?: string | undefined;
  /** Set over the workspace's own filters, for this run alone. */
  filters?: Partial<Filters>;
}

function reportSending(reportId: string, report: TitledReport) {
  const { title, filters = [], summary = [], columns = [], rows = [], sheets = [] } = report;
  // Numbers stay numbers in the request body, and other cells become text through cellText.
  const plain = (cells: ReportCell[][]) =>
    cells.map((row) => row.map((cell) => (typeof cell === 'number' ? cell : cellText(cell))));
  const tables = {
    summary: plain([...filters, ...summary]),
    columns,
    rows: plain(rows.slice()),
    sheets: sheets.map((sheet) => ({ name: sheet.name, columns: sheet.columns, rows: plain(sheet.rows.slice()) })),
  };
  return {
    // Nothing is sent until this is called with a recipient. The tables were prepared beforehand,
    // so the email carries the rows of this run.
    request: (to: string) =>
      reportRequests.call('POST /mf/reports/email', { body: { reportId, title, to, ...tables } }),
    failure: serverReason(lang('Email failed: ', 'Kushindwa: ')),
  };
}

/** Asks for the record that the report is about. Nothing means that the person backed out. */
async function subjectOf({ requires }: RegisteredReport, { clientId, loanId }: RunContext) {
  // An empty string counts as no id, so the picker still opens.
  if (requires === 'client') clientId ||= await pickClient();
  // A client known from the context goes along to the loan picker.
  if (requires === 'loan') loanId ||= await pickLoan(clientId);
  const isMissing = (requires === 'client' && !clientId) || (requires === 'loan' && !loanId);
  return isMissing ? undefined : { clientId, loanId };
}

/**
 * Reports that don't need complaints get a successful empty list without a request. That leaves
 * undefined to mean a failed load, which has already been shown in a toast.
 */
async function complaintsFor({ requires }: RegisteredReport, branchId: string) {
  const complaints =
    requires === 'complaints'
      ? await lendingData.rows('GET /mf/complaints', 'complaints?', {
          headers: { ...EVERY_BRANCH, 'X-Active-Branch': branchId },
        })
      : succeed([]);
  if (complaints.ok) return complaints.data;
  toast(failureText(complaints, errorAndReason()), 'error');
  return undefined;
}

function build(descriptor: RegisteredReport, scope: Scope, filters: Filters): TitledReport | undefined {
  try {
    // The title, description and filters come after the spread, so they win over fields of the
    // same name in the built content.
    return {
      ...descriptor.build(scope),
      title: say(descriptor.title),
      description: say(descriptor.description),
      filters: summarizeFilters(filters, scope.data),
    };
  } catch (error) {
    console.error('[mf-reports] build failed:', error);
    toast(lang('Failed to build report.', 'Imeshindwa.'), 'error');
    return undefined;
  }
}

export async function runDescriptor(descriptor: RegisteredReport, action: OutputAction, context: RunContext = {}) {
  if (!mayOpenCategory(descriptor.category)) {
    return toast(lang('You do not have permission for this report.', 'Huna ruhusa.'), 'error');
  }
  const subject = await subjectOf(descriptor, context);
  if (!subject) return;

  // A report about one client or loan ignores the filters, so its paper must not name any.
  const isOfOne = subject.clientId || subject.loanId;
  // An id from the context counts even if the report does not require one: the run then uses
  // NO_FILTERS, and the context's own filters are dropped too.
  const filters = isOfOne ? NO_FILTERS : { ...filterState.value, ...context.filters };
  // Checked before loading, so an unusable date range costs no requests.
  const problem = rangeProblem(filters);
  if (problem) return toast(problem, 'error');
  const branchId = filters.branchId || getActiveBranchId();
  // The three loads don't depend on one another, so they run side by side.
  const [branding, data, complaints] = await whilePreparing(
    lang('Preparing report…', 'Inaandaa…'),
    Promise.all([loadBranding(branchId), loadReportData(branchId), complaintsFor(descriptor, branchId)]),
  );
  // An empty complaints list is truthy and passes; undefined stops the run.
  if (!data || !complaints) return;
  // Without a subject, the branch that was loaded is written into the filters for the summary,
  // even where the person chose none.
  const report = build(
    descriptor,
    { data, complaints, ...subject, ...applyFilters(data, filters), isAllTime: !rangeText(filters) },
    isOfOne ? filters : { ...filters, branchId },
  );
  if (!report) return;

  const { id } = descriptor;
  // Logged after a successful build and before delivery, so a failed build leaves no entry here.
  logAccess(id, action, filters);
  const output = {
    paper: reportPaper(report, branding),
    fileName: `${id}_${today()}.pdf`,
    // A download gets an entry of its own, besides the one for the action that started the run.
    onDownloaded: () => logAccess(id, 'export_pdf', filters),
    saveExcel: () => saveReportAsExcel(id, report, branding.name),
    sending: reportSending(id, report),
  };
  await deliver(output, action);
}

export async function runReport(id: string, action: OutputAction = 'preview', context?: RunContext): Promise<void> {
  const descriptor = REPORT_REGISTRY.find((report) => report.id === id);
  if (descriptor) await runDescriptor(descriptor, action, context);
  else toast(lang('Report not found', 'Ripoti haijapatikana'), 'error');
}
