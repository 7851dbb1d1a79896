/**
 * Holds the wording of the embedded job list in English and Swahili, and turns a publishing date
 * into a short age. Both sets share one type, so a text missing from either fails to compile. Only
 * `terms` may have gaps, and a caller needs a fallback for those.
 */
interface EmbedTexts {
  title: string;
  viewAll: string;
  poweredBy: string;
  none: string;
  error: string;
  apply: string;
  /** Workplace and employment types, by their stored keys. */
  terms: Partial<Record<string, string>>;
}

export const ENGLISH: EmbedTexts = {
  title: 'Open positions',
  viewAll: 'View all jobs',
  poweredBy: 'Powered by Vexla Careers',
  none: 'No open positions right now.',
  error: 'The jobs could not be loaded.',
  apply: 'Apply',
  terms: {
    on_site: 'On-site',
    remote: 'Remote',
    hybrid: 'Hybrid',
    'full-time': 'Full-time',
    'part-time': 'Part-time',
    contract: 'Contract',
    intern: 'Intern',
  },
};

export const SWAHILI: EmbedTexts = {
  title: 'Nafasi za kazi',
  viewAll: 'Tazama kazi zote',
  poweredBy: 'Inaendeshwa na Vexla Careers',
  none: 'Hakuna nafasi za kazi kwa sasa.',
  error: 'Imeshindwa kupakia kazi.',
  apply: 'Omba',
  terms: {
    on_site: 'Ofisini',
    remote: 'Kwa mbali',
    hybrid: 'Mseto',
    'full-time': 'Muda wote',
    'part-time': 'Muda mfupi',
    contract: 'Mkataba',
    intern: 'Mafunzo kazini',
  },
};

/**
 * A missing or unreadable date gives an empty text, and a future one counts as today. Months are
 * blocks of 30 days: 29 days give "29d ago" and 45 give "1mo ago".
 */
export function jobAge(publishedAt = ''): string {
  const days = Math.floor((Date.now() - Date.parse(publishedAt)) / 86_400_000);
  if (Number.isNaN(days)) return '';
  if (days <= 0) return 'Today';
  return days < 30 ? `${days}d ago` : `${Math.floor(days / 30)}mo ago`;
}
