import { failureWording } from '#core/failure-wording.ts';
import { lang } from '#core/language.ts';

/** As `failureWording`, asking for another try when no reply came. */
export const refusedOrRetry = (refused: string) =>
  failureWording(refused, lang('Network error. Please try again.', 'Hitilafu ya mtandao. Tafadhali jaribu tena.'));
