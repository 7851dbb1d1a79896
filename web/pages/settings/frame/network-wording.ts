import { lang } from '#core/language.ts';
import { failureWording } from './failure-wording.ts';

/** As `failureWording`, asking for another try when no reply came. */
export const refusedOrRetry = (refused: string) =>
  failureWording(refused, lang('Network error. Please try again.', 'Hitilafu ya mtandao. Tafadhali jaribu tena.'));
