/*
 * Turns the raw values of a public job into the short texts and sort values that the careers pages
 * show. Missing or unreadable input mostly gives an empty text or null, so callers can leave the
 * piece out.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { DAY_MS, MINUTE_MS } from '#contract/durations.ts';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { lang } from '#core/language.ts';
import { EMPLOYMENT_TYPES, WORKPLACE_TYPES } from '#features/job-posting/job-terms.ts';

const NEW_FOR_DAYS = 7;

/**
 * The suffix pair is in the order `lang` takes its arguments. `inYear` is the factor by which
 * `salarySortValue` brings different intervals to one scale.
 */
const PERIODS: Partial<Record<string, { suffix: [english: string, swahili: string]; inYear: number }>> = {
  year: { suffix: ['/yr', '/mwaka'], inYear: 1 },
  month: { suffix: ['/mo', '/mwezi'], inYear: 12 },
  week: { suffix: ['/wk', '/wk'], inYear: 52 },
  day: { suffix: ['/day', '/siku'], inYear: 260 },
  hour: { suffix: ['/hr', '/hr'], inYear: 2080 },
};

// Swahili groups thousands as English does.
const WHOLE_NUMBER = new Intl.NumberFormat('en-US', { maximumFractionDigits: 0 });

export const fmtNumber = (count = 0) => WHOLE_NUMBER.format(count);

export const companyLabel = (name: string) => name || lang('Company not named', 'Kampuni isiyotajwa');

export function timeAgo(moment = '', now = Date.now()): string {
  const age = now - Date.parse(moment);
  // Months are a flat 30 days and years 12 of those, all rounded down: 45 days gives 1 month, and
  // 360 days already gives 1 year.
  const days = Math.floor(age / DAY_MS);
  const months = Math.floor(days / 30);
  const years = Math.floor(months / 12);
  // Must come before the comparisons: each of them is false for NaN, and the last line would print
  // "NaNy ago".
  if (Number.isNaN(age)) return '';
  // Also catches moments slightly in the future, whose age is negative.
  if (age < MINUTE_MS) return lang('Just now', 'Sasa hivi');
  if (days < 1) return lang('Today', 'Leo');
  if (days === 1) return lang('Yesterday', 'Jana');
  if (days < 30) return lang(`${days}d ago`, `siku ${days} zilizopita`);
  if (months < 12) return lang(`${months} mo ago`, `miezi ${months} iliyopita`);
  return lang(`${years}y ago`, `miaka ${years} iliyopita`);
}

/**
 * An empty or unreadable date gives NaN, and the comparison is then false, so such a job is not
 * new.
 */
export const isNew = (publishedAt = '') => Date.now() - Date.parse(publishedAt) < NEW_FOR_DAYS * DAY_MS;

/** Negative once the day has passed. */
export function daysUntil(date: string | undefined): number | null {
  // Null stands for no usable date and must be kept apart from 0, which is today.
  const day = calendarDay(date);
  return day ? daysBetween(today(), day) : null;
}

function periodSuffix(interval: string | undefined): string {
  if (!interval) return '';
  const period = PERIODS[interval];
  // An interval missing from the table is shown as it came, so `quarter` reads "/quarter".
  return period ? lang(...period.suffix) : `/${interval}`;
}

/** TZS 800,000 – 1,200,000/mo; empty when the job shows no pay. */
export function fmtSalary({ salaryMin, salaryMax, salaryCurrency, salaryInterval }: PublicJob): string {
  // The set merges equal ends into one amount, and zero or missing amounts drop out. So 0 and
  // 800,000 read "800,000", and 900 and 900 read "900".
  const amounts = [...new Set([salaryMin, salaryMax])].flatMap((amount) => (amount ? fmtNumber(amount) : []));
  if (amounts.length === 0) return '';
  return `${salaryCurrency || 'TZS'} ${amounts.join(' – ')}${periodSuffix(salaryInterval)}`;
}

/** The top of the range over a year. The site has no exchange rates, so currencies are compared at face value. */
export function salarySortValue({ salaryMin, salaryMax, salaryInterval = '' }: PublicJob): number {
  // A missing or unknown interval is treated as monthly. A top of 1,200,000 a month sorts as
  // 14,400,000, and a job without pay sorts as 0.
  return (salaryMax || salaryMin || 0) * (PERIODS[salaryInterval]?.inYear ?? 12);
}

export const workTypeLabel = (type?: string) => (type ? WORKPLACE_TYPES.label(type) : '');
export const empTypeLabel = (type?: string) => (type ? EMPLOYMENT_TYPES.label(type) : '');

/**
 * The first filled address wins, so the order of these fields is the order of preference.
 */
export const logoOf = (job: PublicJob) => job.companyLogoUrl || job.tenantLogoUrl || job.logoUrl;
