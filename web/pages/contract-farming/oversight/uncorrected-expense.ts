/*
 * Tells the member what an edit to a paid activity leaves uncorrected elsewhere: the expense in
 * Accounting and the input taken from stock. Both checks compare the activity before and after the
 * edit, and their sentences are joined, or give an empty text when nothing is left to correct.
 */
import type { Activity } from '#contract/farming/manage/farm-records.ts';
import { isInputCalled } from '#contract/farming/manage/practice-words.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { usesStock } from '../manage/cost-kinds.ts';
import { findRecord } from '../store/farm-store.ts';

/**
 * This text is both compared and shown, so two quantities that format alike count as unchanged.
 * Collapsing the spaces closes the gap that a missing unit leaves.
 */
const inputOf = ({ input = '', qty, quantity, unitQty, unit = '' }: Partial<Activity>) =>
  `${formatQuantity(qty ?? quantity ?? 0)} ${unitQty || unit} ${input}`.replaceAll(/\s+/gu, ' ').trim();

/** What was used has left the stock with the payment. */
function uncorrectedStock(before: Partial<Activity>, after: Partial<Activity>): string {
  const { kind, input = '', inputWaits } = before;
  // Without catalogue data there is no match, and so no word about stock.
  const isStocked = usesStock(kind) && catalogue.data?.some(({ name }) => isInputCalled(name, input));
  if (!isStocked || inputWaits || inputOf(before) === inputOf(after)) return '';
  return lang(
    `${inputOf(before)} have left the stock. Correct it in Inventory.`,
    `${inputOf(before)} zimeshatoka stoki. Irekebishe kwenye Stoki.`,
  );
}

export const stillPostedText = (reference: string, posted: number) =>
  lang(
    `${reference} in Accounting still has ${formatMoney(posted)}. Correct it there.`,
    `${reference} kwenye Uhasibu bado ina ${formatMoney(posted)}. Irekebishe huko.`,
  );

/** The posted expense is the accountant's to correct, and keeps the cost that was paid until then. */
export function uncorrectedExpense(activityId: string, before: Partial<Activity>, after: Partial<Activity>): string {
  const reference = findRecord('activities', activityId)?.accountingReferenceNumber;
  // The cost before the edit is the one that was posted. If it was 40,000 and is now 55,000, the
  // message names 40,000; without a reference nothing is said.
  const posted = activityCost({ id: activityId, ...before });
  const isPosted = reference && posted !== activityCost({ id: activityId, ...after });
  return [isPosted && stillPostedText(reference, posted), uncorrectedStock(before, after)].filter(Boolean).join(' ');
}
