/*
 * Links back to the sign-in page from the steps of resetting a password.
 */
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';

export function BackToSignIn() {
  return <a href={pageAddress('/app-login/')}>{lang('Back to sign in', 'Rudi kwenye ukurasa wa kuingia')}</a>;
}
