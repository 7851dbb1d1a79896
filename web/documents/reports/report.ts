import type { LucideIcon } from 'lucide-preact';
import type { Period } from '#contract/ledger/report-period.ts';
import { BASE_CURRENCY, currencyCode, roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import type { Failure, Result } from '#core/requests/request.ts';
import type { PeriodOption } from '#ui/period/period-options.ts';
import type { Tone } from '#ui/theme/tone.ts';

export interface StyledCell {
  text: string;
  /** The number behind the text, which is what a workbook then holds. */
  value?: number;
  tone?: Tone;
  badge?: boolean;
  /** Makes it a link on screen, to the record behind it. */
  open?: () => unknown;
}

export type ReportCell = string | number | null | undefined | StyledCell;

export interface ReportKpi {
  label: string;
  value: ReportCell;
  /** What the figure holds, where its name alone could mislead. */
  caption?: string;
  tone?: Tone;
}

export interface ReportChart {
  title: string;
  bars: { label: string; value: number; display?: string }[];
}

type SomeRows = Pick<ReportSection, 'rows' | 'rowKinds'>;

/** The rows of a table that grows with trade, as they are wanted. */
export interface LongRows {
  /** Counts the records, of which each may take several rows. */
  total: number;
  read: (offset: number, limit: number) => Promise<Result<SomeRows>>;
  /** As many records as an output may ask for at once. Small ones, such as postings, come sooner in large portions. */
  portion?: number | undefined;
}

/** The table unit of the screen and of every export. */
export interface ReportSection {
  title: string;
  headers: string[];
  /** With `longRows` these are only the first: an output takes them from `portionsOf`. */
  rows: ReportCell[][];
  longRows?: LongRows | undefined;
  /** A last row, set in bold. */
  totals?: ReportCell[];
  /** For a statement: which rows, by their place, are headings and totals. */
  rowKinds?: ('heading' | 'subtotal' | 'total' | undefined)[];
}

/** One table as `headers` and `rows`, or several as `sections`. */
export interface Report extends Partial<ReportSection> {
  /** A few words for the heading, such as how many records it covers. */
  note?: string;
  /** A sentence above the figures, on what they cover. */
  subtitle?: string;
  /** Said when the report holds nothing at all. */
  empty?: string;
  kpis?: ReportKpi[];
  charts?: ReportChart[];
  sections?: ReportSection[];
}

export const kpi = (english: string, swahili: string, value: ReportCell): ReportKpi => ({
  label: lang(english, swahili),
  value,
});

export type ReportColumn<Row> = readonly [header: string, cell: (row: Row) => ReportCell];

export const tableOf = <Row>(rows: readonly Row[], columns: readonly ReportColumn<Row>[]) => ({
  headers: columns.map(([header]) => header),
  rows: rows.map((row) => columns.map(([, cell]) => cell(row))),
});

type Built<Data> = Data | Result<Data>;

export interface ReportDefinition {
  key: string;
  label: string;
  desc?: string;
  icon?: LucideIcon;
  /** `range` is null for all time. A builder that loads data returns its request's failure as it is. */
  build: (range: Period | null) => Built<Report> | Promise<Built<Report>>;
  /** It tells how things stand today, so that no period is asked for or printed. */
  isUndated?: boolean;
  /** The branch or the shop that it is of, said beside the time. Empty for the whole company. */
  place?: string;
  /** What the heading says of the time, where the period's name would mislead. */
  coverage?: (range: Period | null) => string | undefined;
  /** Saves a workbook of the module's own form, in place of the usual one. */
  saveExcel?: (report: Report, coverage: string) => unknown;
}

/** A report on screen, and the period that it was built for. */
export interface BuiltReport {
  report: Report;
  range: Period | null;
}

/** What a module offers in place of the usual files, printed page and management report. */
export interface ReportOutputs {
  files: readonly { label: string; save: (built: BuiltReport) => unknown }[];
  print: (built: BuiltReport) => unknown;
  openManagementReport: (range: Period | null) => unknown;
}

export interface ReportCenterConfig {
  idPrefix: string;
  /** The id of the whole screen. */
  screenId?: string;
  moduleLabel: string;
  filePrefix?: string;
  defs: ReportDefinition[];
  /** Without a hub the center opens on its first report. */
  hub?: { title: string; kpis?: () => Built<ReportKpi[]> | Promise<Built<ReportKpi[]>> };
  /** Pairs of a period type and its label; the first is chosen at the start. */
  periods?: PeriodOption[];
  /** Says what kind of period the days make: "Month · 01 Dec 2026 – 31 Dec 2026". */
  namesPeriod?: boolean;
  managementTitle?: string;
  /** The management report covers every allowed report instead of the open one. */
  managementBundle?: boolean;
  managementKeys?: string[];
  outputs?: ReportOutputs;
  /** Words a failed read, where "Could not build this report." says too little. */
  failureText?: (failure: Failure) => string;
  /** The printed pages end with the member's name and signature. */
  signed?: boolean;
  hideTypeSelect?: boolean;
  hideTitle?: boolean;
  onHub?: () => void;
  onOpen?: (key: string) => void;
}

/** Figures and tables, as the Word file and the printed page take them. */
export interface ManagementData {
  metrics: ReportKpi[];
  sections: ReportSection[];
}

/** An amount that reads as money on screen and stays a number in Excel. */
export function moneyCell(amount: number, currency?: string): StyledCell {
  const value = currencyCode(currency) === BASE_CURRENCY ? Math.round(amount) : roundMoney(amount);
  return { text: formatMoney(amount, currency), value };
}

export function cellText(cell: ReportCell): string {
  if (typeof cell === 'number') return formatQuantity(cell);
  return typeof cell === 'string' ? cell : (cell?.text ?? '');
}

export function cellValue(cell: ReportCell): string | number {
  if (typeof cell === 'number') return cell;
  return (typeof cell === 'object' ? cell?.value : undefined) ?? cellText(cell);
}

const FIGURE = /^[-+−(]?\s*(?:TSh |[A-Z]{3} )?-?(?:0|[1-9]\d{0,2}(?:,\d{3})*)(?:\.\d+)?%?\)?$/;

/** A column is set to the right when all that it holds are figures; a phone number or a code is not one. */
export function isFigureColumn({ rows }: ReportSection, column: number): boolean {
  const values = rows.map((row) => cellValue(row[column])).filter((value) => !['', '-', '—'].includes(`${value}`));
  return values.length > 0 && values.every((value) => typeof value === 'number' || FIGURE.test(value));
}

const hasHeadings = ({ rowKinds }: ReportSection) =>
  Boolean(rowKinds?.some((kind) => kind === 'heading' || kind === 'subtotal'));

/** In a statement the accounts stand under headings, and are set in from them. `rowKinds` are those of a later page. */
export function isStatementLine(section: ReportSection, row: number, rowKinds = section.rowKinds): boolean {
  return !rowKinds?.[row] && hasHeadings(section);
}

export function exportableKpis(kpis: ReportKpi[] = []): ReportKpi[] {
  return kpis.filter((kpi) => kpi.label && cellText(kpi.value));
}

/** The report's tables, each row cut to its headers. The screen and the exports both draw from this. */
export function sectionsOf(report: Report, fallbackTitle: string): ReportSection[] {
  const { title, headers = [], rows = [], longRows, totals, rowKinds } = report;
  return [{ title: title || fallbackTitle, headers, rows, longRows, totals, rowKinds }, ...(report.sections ?? [])]
    .filter((section) => section.headers.length > 0)
    .map((section) => {
      const cut = (row: ReportCell[]) => row.slice(0, section.headers.length);
      return { ...section, rows: section.rows.map(cut), totals: section.totals && cut(section.totals) };
    });
}

/** Several reports as one: of two figures with the same label, the first stays. */
export function mergeReports(reports: { report: Report; label: string }[]): ManagementData {
  const kpis = reports.flatMap(({ report }) => exportableKpis(report.kpis));
  return {
    metrics: kpis.filter((kpi, index) => kpis.findIndex((other) => other.label === kpi.label) === index),
    sections: reports.flatMap(({ report, label }) => sectionsOf(report, label)),
  };
}

export function asResult<Data extends object>(built: Built<Data>): Result<Data> {
  const isResult = (value: Built<Data>): value is Result<Data> => 'ok' in value;
  return isResult(built) ? built : { ok: true, status: 200, data: built };
}
