import { lang } from '#core/language.ts';

/** What is wrong with a time that has passed: a message planned for it would go out at once. */
export const passedTime = (moment = '') =>
  Date.parse(moment) <= Date.now() && lang('Choose a time that is still to come.', 'Chagua muda ambao bado haujafika.');
