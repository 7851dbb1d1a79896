/*
 * Returns a message for a password shorter than SHORTEST_PORTAL_PASSWORD, or false once the length
 * is reached.
 */
import { SHORTEST_PORTAL_PASSWORD } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';

export function shortPasswordProblem(password: string): string | false {
  return (
    password.length < SHORTEST_PORTAL_PASSWORD &&
    lang('Password must be at least 4 characters', 'Nenosiri liwe na herufi 4 au zaidi')
  );
}
