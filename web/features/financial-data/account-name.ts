import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import { lang } from '#core/language.ts';

/** An account's name in the page's language. Never save or match it: the stored name stays English. */
export function shownAccountName(stored: string): string {
  return lang(stored, swahiliAccountName(stored));
}

/** What an account may be called when it is searched for: people type either language, whichever the page speaks. */
export const accountNames = (stored: string): string[] => [stored, swahiliAccountName(stored)];
