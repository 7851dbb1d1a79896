import { lang } from '#core/language.ts';
import { messageOr } from '#core/requests/request.ts';

/** Asks for another try when no reply came. */
export const refusedOrRetry = (refused: string) => ({
  ...messageOr(refused),
  unreachable: lang('Network error. Please try again.', 'Hitilafu ya mtandao. Tafadhali jaribu tena.'),
});
