/*
 * Lays out a report as a branded paper: letterhead and title, then filters, summary figures, the
 * main table, further named tables and signature boxes. reportPaper is the way in. It picks the
 * page orientation from the widest table and hands the report to ReportPage, which skips the
 * sections that have nothing to show. Cells in filters and summary go through paperText, as the
 * table cells do, so dates read alike throughout.
 */
import type { ReportCell } from '#documents/reports/report.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import type { Branding } from './branding.ts';
import { PaperTable, type PaperTableProps, paperText } from './paper-table.tsx';
import { brandedPaper, Letterhead, type Paper, SignatureBox } from './paper.tsx';

/**
 * Eight columns still fit upright; the ninth turns the page.
 */
const MOST_PORTRAIT_COLUMNS = 8;

/**
 * The keys are the signer names that a report lists in its signatures, so renaming a key cuts its
 * link to those reports.
 */
const signers = vocabulary({
  Client: ['Client', 'Mteja'],
  'Loan Officer': ['Loan Officer', 'Afisa Mikopo'],
  'Loan Manager': ['Loan Manager', 'Meneja wa Mikopo'],
  'Branch Manager': ['Branch Manager', 'Meneja wa Tawi'],
  'Recovery Officer': ['Recovery Officer', 'Afisa Ufuatiliaji'],
  'Compliance Officer': ['Compliance Officer', 'Afisa Uzingatiaji'],
  'Internal Auditor': ['Internal Auditor', 'Mkaguzi wa Ndani'],
  Accountant: ['Accountant', 'Mhasibu'],
  CFO: ['CFO', 'Mkurugenzi wa Fedha'],
  CEO: ['CEO', 'Mkurugenzi Mtendaji'],
  'Chief Executive': ['Chief Executive', 'Mkurugenzi Mtendaji'],
});

export type Figure = [label: string, value: ReportCell];

/**
 * The main table is optional. Without columns PaperTable draws nothing, so a report may consist of
 * a summary or sheets alone.
 */
export interface ReportContent extends Partial<PaperTableProps> {
  summary?: Figure[];
  /** Further tables, each under its name. */
  sheets?: (PaperTableProps & { name: string })[];
  signatures?: readonly string[];
}

export interface TitledReport extends ReportContent {
  title: string;
  description?: string;
  /** What narrowed the records. */
  filters?: Figure[];
}

function ReportPage({ report, branding }: { report: TitledReport; branding: Branding }) {
  // The defaults let the markup below test lengths without checking for missing lists. Totals have
  // none, because PaperTable accepts them undefined.
  const { filters = [], summary = [], columns = [], rows = [], sheets = [], signatures = [] } = report;
  // A description that repeats the title is dropped. An empty summary value shows a dash, so its
  // box does not look broken.
  return (
    <>
      <div class="mf-rpt-header">
        <Letterhead branding={branding} />
        <h2 class="mf-rpt-title">{report.title}</h2>
        {report.description !== report.title && report.description && <p class="mf-rpt-desc">{report.description}</p>}
      </div>
      {filters.length > 0 && (
        <div class="mf-rpt-chips">
          {filters.map(([label, value]) => (
            <span>{`${label}: ${paperText(value)}`}</span>
          ))}
        </div>
      )}
      {summary.length > 0 && (
        <div class="mf-rpt-kpis">
          {summary.map(([label, value]) => (
            <div class="mf-rpt-kpi">
              <div class="mf-rpt-kpi-label">{label}</div>
              <div class="mf-rpt-kpi-value">{paperText(value) || '—'}</div>
            </div>
          ))}
        </div>
      )}
      <PaperTable columns={columns} rows={rows} totals={report.totals} />
      {sheets.map(({ name, ...table }) => (
        <div class="mf-rpt-section">
          <h3 class="mf-rpt-section-title">{name}</h3>
          <PaperTable {...table} />
        </div>
      ))}
      {signatures.length > 0 && (
        <div class="mf-form-sigs">
          {signatures.map((signer) => (
            <SignatureBox label={signers.label(signer)} />
          ))}
        </div>
      )}
    </>
  );
}

export function reportPaper(report: TitledReport, branding: Branding): Paper {
  // One orientation holds for the whole document: a main table of 5 columns with a sheet of 9
  // gives landscape for both.
  const isWide = [report, ...(report.sheets ?? [])].some(({ columns = [] }) => columns.length > MOST_PORTRAIT_COLUMNS);
  return {
    ...brandedPaper(report.title, branding, <ReportPage report={report} branding={branding} />),
    orientation: isWide ? 'landscape' : 'portrait',
  };
}
