/*
 * Defines which reports can be generated, how they are titled, and the form in which a finished
 * one arrives for display. `REPORT_TYPES` is the root: the type and the titles hang on it, and the
 * request to generate accepts nothing else. The reply carries a `Presentation` of notes, charts
 * and tables that describe their own columns and formats, so they can be drawn without knowing the
 * report's type.
 */
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { Words } from '#contract/wording.ts';

export const REPORT_TYPES = [
  'aging_analysis',
  'collection_report',
  'disbursement_report',
  'officer_performance',
  'product_performance',
  'demographic_analysis',
  'portfolio_trend',
] as const;

export type ReportType = (typeof REPORT_TYPES)[number];

/**
 * The `Record` demands a title for each type, so a new entry in `REPORT_TYPES` does not compile
 * until it has one here. English comes first and Swahili second; `report-words.ts` turns these
 * pairs into dictionary entries and relies on that order.
 */
export const REPORT_TITLES: Record<ReportType, Words> = {
  aging_analysis: ['Aging Analysis', 'Uchanganuzi wa Madeni'],
  collection_report: ['Collection Report', 'Ripoti ya Makusanyo'],
  disbursement_report: ['Disbursement Report', 'Ripoti ya Utoaji'],
  officer_performance: ['Officer Performance', 'Utendaji wa Maafisa'],
  product_performance: ['Product Performance', 'Utendaji wa Bidhaa'],
  demographic_analysis: ['Demographic Analysis', 'Uchanganuzi wa Demografia'],
  portfolio_trend: ['Portfolio Trend', 'Mwenendo wa Portfolio'],
};

/** A `percent` is sent in per cent: 5 means 5%. */
export type ValueFormat = 'currency' | 'percent' | 'ratio' | 'count' | 'date' | 'text';

/**
 * A cell may be null or absent, which has to be told apart from a real 0 when it is shown.
 */
export type ReportValue = string | number | null | undefined;

/**
 * Two shapes share this type: `slices` carry their own labels, while the numbers in `series` have
 * theirs apart, in `labels`. Nothing ties `type` to either shape, so check that the data is there
 * before drawing.
 */
export interface PresentedChart {
  type: string;
  key?: string;
  title?: string;
  valueFormat?: ValueFormat;
  slices?: { label: string; value: number; color?: string }[];
  labels?: string[];
  series?: { name: string; values: number[]; color?: string; format?: ValueFormat }[];
}

export interface PresentedColumn {
  key: string;
  label?: string;
  format?: ValueFormat;
}

export interface PresentedTable {
  key?: string;
  title?: string;
  columns?: PresentedColumn[];
  /**
   * A row takes any string as a key, so the compiler does not notice a column whose `key` no row
   * has.
   */
  rows?: Record<string, ReportValue>[];
}

export interface Presentation {
  /** Management notes, in English. */
  narrative?: string[];
  charts?: PresentedChart[];
  tables?: PresentedTable[];
}

export interface GeneratedReport {
  reportId: string;
  /**
   * A plain string, wider than `ReportType`: a lookup in `REPORT_TITLES` has to allow for a type
   * that is not listed there.
   */
  reportType: string;
  title?: string;
  periodFrom?: string;
  periodTo?: string;
  generatedAt?: string;
  /** Those that it covers; absent for the whole company. */
  branchIds?: string[] | undefined;
  /** The list may leave it out. */
  presentation?: Presentation;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/reports': { query: OfTenant; reply: ListedOrBare<'reports?', GeneratedReport> };
    'POST /mf/reports/generate': {
      body: OfTenant & { reportType: ReportType; periodFrom: string; periodTo: string; generatedByUserId: string };
      reply: GeneratedReport;
    };
    'GET /mf/reports/:reportId/result': { reply: GeneratedReport; own: true };
    'GET /mf/reports/:reportId/export': { query: { format: 'docx' | 'xlsx' }; reply: Blob };
  }
}
