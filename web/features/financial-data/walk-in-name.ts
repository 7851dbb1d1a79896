import { isWalkIn, WALK_IN } from '#contract/accounting/walk-in.ts';
import { lang } from '#core/language.ts';

interface Named {
  customerId?: string | undefined;
  customerName?: string | undefined;
}

/** A server may hold the name in the language of whoever was at the till. */
export const withWalkInName = <Document extends Named>(document: Document): Document =>
  isWalkIn(document) ? { ...document, customerName: lang(...WALK_IN) } : document;

/** The one name that is stored, whatever the language of the page. */
export const withStoredWalkIn = <Document extends Named>(document: Document): Document =>
  isWalkIn(document) ? { ...document, customerName: WALK_IN[0] } : document;
