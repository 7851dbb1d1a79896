import type { Activity } from '#contract/farming/manage/farm-records.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { findRecord } from '../store/farm-store.ts';

/** The posted expense is the accountant's to correct, and keeps the cost that was paid until then. */
export function uncorrectedExpense(activityId: string, before: Partial<Activity>, after: Partial<Activity>): string {
  const reference = findRecord('activities', activityId)?.accountingReferenceNumber;
  const posted = activityCost({ id: activityId, ...before });
  if (!reference || posted === activityCost({ id: activityId, ...after })) return '';
  return lang(
    `${reference} in Accounting still has ${formatMoney(posted)}. Correct it there.`,
    `${reference} kwenye Uhasibu bado ina ${formatMoney(posted)}. Irekebishe huko.`,
  );
}
