import { CUSTOM_TERMS, termsDays, termsText } from '#contract/accounting/payment-terms.ts';
import { lang } from '#core/language.ts';

/** Stored terms in the reader's language. What was worded otherwise stays as it is. */
export function shownTerms(stored: string): string {
  if (stored === CUSTOM_TERMS) return lang('Custom', 'Maalum');
  const days = termsDays(stored);
  if (days === undefined) return stored;
  return lang(termsText(days), days === 0 ? 'Lipa ukipokea' : `Siku ${days}`);
}
