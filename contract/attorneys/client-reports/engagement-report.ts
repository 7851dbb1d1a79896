/*
 * Holds the shapes of client reports and their schedules, and works out which days a report
 * covers. A caller can turn a range such as `last_quarter` into an `AskedPeriod` with
 * `rangePeriod`, and `daysOf` turns that into a first and a last day. Both rely on `presetPeriod`
 * for the calendar arithmetic, and days are handled as `YYYY-MM-DD` text.
 */
import { addDays, addMonths, calendarDay, endOfMonth, startOfMonth, today } from '#contract/calendar-day.ts';
import { type Period, periodAround } from '#contract/ledger/report-period.ts';

export const REPORT_TEXTS = [
  'executiveSummary',
  'developments',
  'deliverablesNarrative',
  'nextSteps',
  'decisionsNeeded',
] as const;
export type ReportText = (typeof REPORT_TEXTS)[number];
export type ReportSections = Partial<Record<ReportText, string>>;

export const FREQUENCIES = ['monthly', 'quarterly', 'biannual', 'yearly'] as const;
export type Frequency = (typeof FREQUENCIES)[number];
/**
 * `weekly` and `custom` can be asked for in a single report but not in a schedule, whose
 * `frequency` takes only the four in `FREQUENCIES`.
 */
export const PERIOD_PRESETS = ['weekly', ...FREQUENCIES, 'custom'] as const;
export type PeriodPreset = (typeof PERIOD_PRESETS)[number];

export interface AskedPeriod {
  preset: PeriodPreset;
  asOf?: string;
  startAt?: string;
  endAt?: string;
}

export interface ReportDelivery {
  channel: string;
  to: string;
  at: string;
  status: 'sent' | 'failed';
  error?: string;
}

/** What the firm tells one client of one period. */
export interface EngagementReport {
  reportId: string;
  clientId: string;
  clientDisplayName?: string | undefined;
  status?: string;
  source?: 'generated' | 'attached';
  clientVisible?: boolean;
  language?: 'en' | 'sw';
  period?: { preset?: string; startAt?: string; endAt?: string };
  sections?: ReportSections;
  curationStatus?: string | undefined;
  categoryRollups?: { category: string; activityCount: number }[];
  deliveries?: ReportDelivery[];
  v2?: {
    letterhead?: { legalName?: string; companyName?: string };
    client?: { email?: string | undefined; phone?: string | undefined };
    reference?: string;
    stats?: {
      matters?: { total?: number };
      courtSessions?: number;
      documents?: number;
      bookings?: number;
      tasksDone?: number;
    };
    eventCount?: number;
  };
  branding?: { firmName?: string };
  createdAt?: string;
  updatedAt?: string;
  publishedAt?: string | undefined;
}

export interface ScheduleInput {
  clientId: string;
  frequency: Frequency;
  language: 'en' | 'sw';
  polish: boolean;
  includeInternal: boolean;
}

export interface ReportSchedule extends ScheduleInput {
  scheduleId: string;
  clientName?: string | undefined;
  nextRunAt: string;
  lastRunAt?: string;
  lastError?: string | undefined;
}

export interface ClientReceipts {
  clientId: string;
  clientDisplayName?: string | undefined;
  serviceCategories?: string[];
  periodPresets?: string[];
  reportCount?: number;
  publishedCount?: number;
  lastPublishedAt?: string | undefined;
  lastReportAt?: string | undefined;
}

/**
 * A missing `clientVisible` counts as visible, so only an explicit false hides a published report.
 */
export const isOnPortal = ({ status, clientVisible }: EngagementReport) =>
  status === 'published' && clientVisible !== false;

/** The week, month, quarter, half-year or year that holds the day. */
export function presetPeriod(preset: Exclude<PeriodPreset, 'custom'>, day: string): Period {
  if (preset !== 'biannual') {
    const units = { weekly: 'week', monthly: 'month', quarterly: 'quarter', yearly: 'year' } as const;
    return periodAround(units[preset], day);
  }
  // Two-digit months compare correctly as text: 2025-05-10 gives `05`, which is not after `06`, so
  // the half starts on 2025-01-01, while 2025-07-01 starts its own half.
  const start = `${day.slice(0, 4)}-${day.slice(5, 7) <= '06' ? '01' : '07'}-01`;
  // Five months on from the first month is the last month of the half: January leads to June and
  // ends on the 30th, July leads to December and ends on the 31st.
  return { start, end: endOfMonth(addMonths(startOfMonth(start), 5)) };
}

const RANGE_PRESETS: Partial<Record<string, Frequency>> = {
  month: 'monthly',
  quarter: 'quarterly',
  half: 'biannual',
  year: 'yearly',
};

/** `last_quarter` in May is the quarter that holds 31 March. Any other range than the eight has no period. */
export function rangePeriod(range: string, day = today()): AskedPeriod | undefined {
  // A range without an underscore leaves `unit` empty, finds no preset and returns undefined.
  const [which, unit = ''] = range.split('_');
  const preset = RANGE_PRESETS[unit];
  if (!preset) return undefined;
  // The day before the current period starts always lies in the previous one, however long that
  // is. For `last_quarter` on 2025-05-10, the quarter starts on 2025-04-01, so `asOf` falls on
  // 2025-03-31. Noon UTC keeps that date in time zones less than twelve hours from UTC.
  return which === 'last'
    ? { preset, asOf: `${addDays(presetPeriod(preset, day).start, -1)}T12:00:00.000Z` }
    : { preset };
}

export function daysOf({ preset, asOf, startAt, endAt }: AskedPeriod): Period {
  // Only a custom period reads `startAt` and `endAt`, and it ignores `asOf`. The order of the two
  // days is not checked here.
  if (preset === 'custom') return { start: calendarDay(startAt), end: calendarDay(endAt) };
  return presetPeriod(preset, calendarDay(asOf) || today());
}
