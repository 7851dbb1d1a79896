import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import type { Words } from '#contract/wording.ts';

/** After a server was off: "The meeting is today" must not reach anybody the day after. */
export const isTooLate = (plannedFor = '') => now().getTime() - Date.parse(plannedFor) > 12 * HOUR_MS;

export const TOO_LATE: Words = ['It was more than 12 hours late.', 'Ilichelewa kwa zaidi ya saa 12.'];
