/*
 * Builds the general error text at the call, not at import.
 */
import { lang } from '#core/language.ts';

export const tryAgainText = () =>
  lang('An error occurred. Please try again.', 'Hitilafu imetokea. Tafadhali jaribu tena.');
