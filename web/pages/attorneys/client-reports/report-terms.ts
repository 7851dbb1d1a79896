/*
 * Holds the English and Swahili wording for client reports, with small helpers that turn a report
 * into text or a badge. Each vocabulary maps a stored key to its two wordings, some with a badge
 * tone, and the workspace draws its filter options, labels and badges from them. The helpers work
 * from their arguments and keep no state.
 */
import {
  type EngagementReport,
  type Frequency,
  isOnPortal,
} from '#contract/attorneys/client-reports/engagement-report.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firmFailure } from '../firm-failures.ts';
import { SERVICE_CATEGORIES } from '../labels/terms.ts';

export const reportStatuses = vocabulary<string>({
  draft: ['Draft', 'Rasimu'],
  review: ['In review', 'Inakaguliwa', 'warning'],
  published: ['Published', 'Imechapishwa', 'success'],
});

export const curationStatuses = vocabulary<string>({
  ready: ['Ready', 'Tayari'],
  failed: ['Curation failed', 'Imeshindwa kuboresha'],
  skipped: ['Skipped', 'Umerukwa'],
});

export const reportSources = vocabulary({
  generated: ['Generated', 'Imetengenezwa'],
  attached: ['Attached', 'Imeambatishwa'],
});

/**
 * The spread comes first, so the wording for 'uncategorized' given here wins if the shared
 * categories hold that key too.
 */
export const reportCategories = vocabulary<string>({
  ...SERVICE_CATEGORIES,
  uncategorized: ['General', 'Jumla'],
});

export const repeats = vocabulary<Frequency | 'once'>({
  once: ['One time only', 'Mara moja tu'],
  monthly: ['Every month', 'Kila mwezi'],
  quarterly: ['Every quarter', 'Kila robo mwaka'],
  biannual: ['Every 6 months', 'Kila miezi 6'],
  yearly: ['Every year', 'Kila mwaka'],
});

/** How long a time a report covers. */
export const periodLengths = vocabulary<string>({
  weekly: ['Weekly', 'Ya wiki'],
  monthly: ['Monthly', 'Ya mwezi'],
  quarterly: ['Quarterly', 'Ya robo mwaka'],
  biannual: ['Half-yearly', 'Ya nusu mwaka'],
  yearly: ['Yearly', 'Ya mwaka'],
  custom: ['Custom range', 'Tarehe nyingine'],
});

export const reportLanguages = vocabulary({ en: ['English', 'Kiingereza'], sw: ['Swahili', 'Kiswahili'] });

export const REPORT_FILES = '.pdf,.docx';

/**
 * Being on the portal outranks the stored status. Otherwise 'review' keeps its own badge and any
 * other status reads as Draft, even 'published'.
 */
export function portalLook(report: EngagementReport): BadgeLook {
  if (isOnPortal(report)) return { label: lang('On client portal', 'Kwenye portal ya mteja'), tone: 'success' };
  return reportStatuses.look(report.status === 'review' ? 'review' : 'draft');
}

/**
 * A report without a period or a start date gives an empty string.
 */
export function periodInWords({ period }: EngagementReport): string {
  return period?.startAt ? `${formatCalendarDate(period.startAt)} – ${formatCalendarDate(period.endAt)}` : '';
}

/**
 * The opening is set after the spread, so it replaces one that firmFailure may bring.
 */
export const failedAs = (english: string, swahili: string) => ({
  ...firmFailure(),
  opening: `${lang(english, swahili)}: `,
});
