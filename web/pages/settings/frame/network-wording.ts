import { lang } from '#core/language.ts';

/** Asks for another try when no reply came. */
export const refusedOrRetry = (refused: string) => ({
  fallback: refused,
  unreachable: lang('Network error. Please try again.', 'Hitilafu ya mtandao. Tafadhali jaribu tena.'),
});
