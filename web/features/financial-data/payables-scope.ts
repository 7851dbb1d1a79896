import { lang } from '#core/language.ts';

/** The caption of `accountsPayable`: other figures for what the company owes hold more, or less. */
export function payablesScope(): string {
  return lang('bills, and goods not yet billed', 'bili, na bidhaa ambazo bado hazina bili');
}
