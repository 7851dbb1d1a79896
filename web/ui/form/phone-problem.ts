import { isReachablePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';

export const phoneAdvice = () =>
  lang(
    'Enter a phone number such as 0712 345 678, or one from abroad with + and its country code.',
    'Weka namba ya simu kama 0712 345 678, au ya nje ikianza na + na namba ya nchi.',
  );

/** For the `validate` of a form that strangers fill in. */
export const phoneProblem = (typed: string) => !isReachablePhone(typed) && phoneAdvice();
