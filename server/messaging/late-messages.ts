import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import type { Words } from '#contract/wording.ts';

/** After a server was off: "The meeting is today" must not reach anybody the day after. */
export const isTooLate = (plannedFor = '') => now().getTime() - Date.parse(plannedFor) > 12 * HOUR_MS;

export const TOO_LATE: Words = [
  'The server was off at its time, and it was more than 12 hours late.',
  'Seva ilikuwa imezimwa wakati wake, na ilichelewa kwa zaidi ya saa 12.',
];
