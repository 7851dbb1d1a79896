import { addDays } from '#contract/calendar-day.ts';

interface Dated {
  issueDate?: string | undefined;
  dueDate?: string | undefined;
  paymentTerms?: string | undefined;
}

export const TERM_DAYS = [0, 7, 14, 15, 30, 45, 60, 90];

/** The due date was chosen by hand. */
export const CUSTOM_TERMS = 'Custom';

/** As stored and printed. */
export function termsText(days: number): string {
  return days === 0 ? 'Due on receipt' : `Net ${days}`;
}

/** "Due on Receipt" is 0 and "Net 30" or "30" is 30. Other wordings name no number of days. */
export function termsDays(text: string): number | undefined {
  const lowered = text.trim().toLowerCase();
  if (lowered.includes('due') && lowered.includes('receipt')) return 0;
  const digits = (/net\s*(\d+)/.exec(lowered) ?? /^(\d+)$/.exec(lowered))?.[1];
  return digits === undefined ? undefined : Number(digits);
}

/** The terms as a paper tells them: none that say another day than the due date beside them. */
export function printedTerms({ issueDate = '', dueDate = '', paymentTerms = '' }: Dated): string {
  if (paymentTerms === CUSTOM_TERMS) return '';
  const impliedDay = dueDateFor(issueDate.slice(0, 10), paymentTerms);
  return dueDate && impliedDay && impliedDay !== dueDate.slice(0, 10) ? '' : paymentTerms;
}

/** Nothing under custom terms, which leave the due date alone. */
export function dueDateFor(issueDate: string, paymentTerms: string): string | undefined {
  const days = termsDays(paymentTerms);
  return issueDate && days !== undefined ? addDays(issueDate, days) : undefined;
}
