import { Banknote, CalendarPlus, PackageMinus, Pencil, Plus, Send, Trash2 } from 'lucide-preact';
import type { Activity, FarmList, Plot, Posted } from '#contract/farming/manage/farm-records.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { may, mayKeepRecords, mayPay, mayWork } from '../oversight/rights.ts';
import { openActivityForm, openAssignPlant, withFarms } from './open.ts';

const activityChanges = () => import('./activities/activity-changes.ts');

/** Offered only to those who may keep these records, as are the next two. */
export const addAction = (label: string, run: () => unknown): Action | false =>
  mayKeepRecords() && { label, icon: Plus, run };
export const editAction = (run: () => unknown): Action | false =>
  mayKeepRecords() && { label: WORDS.edit(), icon: Pencil, run };

export function trashAction(list: FarmList, id: string): Action | false {
  const run = () => withFarms(import('./trash/trash-actions.ts'), (trash) => trash.moveToTrash(list, id));
  return mayKeepRecords() && { label: WORDS.delete(), icon: Trash2, danger: true, run };
}

export function addActivityAction(placeId?: string): Action | false {
  const label = lang('Add Activity', 'Ongeza Shughuli');
  return may('activity.create') && { label, icon: Plus, run: () => openActivityForm({ placeId }) };
}

/** A plot is planned from its plant, so one without a plant is offered that first. */
export function planAction({ id, plantId }: Plot): Action | false {
  if (!plantId) return mayKeepRecords() && { label: lang('Assign plant', 'Weka zao'), run: () => openAssignPlant(id) };
  const run = () => withFarms(activityChanges(), (changes) => changes.autoPlanPlot(id));
  return may('activity.create') && { label: lang('Auto-plan', 'Panga kiotomatiki'), icon: CalendarPlus, run };
}

export function payAction(record: 'activity' | 'expense', id: string, fromList: boolean): Action | false {
  const label = mayPay() ? lang('Mark Paid', 'Weka Kuwa Imelipwa') : lang('Request payment', 'Omba malipo');
  const run = () =>
    withFarms(import('./payments/mark-paid.ts'), ({ markActivityPaid, markExpensePaid }) =>
      (record === 'activity' ? markActivityPaid : markExpensePaid)(id, { fromList }),
    );
  return (mayPay() || may('payment.request')) && { label, icon: Banknote, run };
}

/** For money that was recorded here while Accounting could not be reached. */
export function postAction(
  list: 'activities' | 'expenses' | 'revenues',
  record: Posted & { id: string },
): Action | false {
  const run = () =>
    withFarms(import('../store/postings.ts'), async ({ postAgain }) =>
      (await postAgain(list, record.id))
        ? toast(lang('Posted to Accounting.', 'Imeingizwa kwenye Uhasibu.'))
        : toast(
            lang('Not confirmed in Accounting. Please retry.', 'Haijathibitishwa kwenye Uhasibu. Jaribu tena.'),
            'error',
          ),
    );
  const label = lang('Post to Accounting', 'Ingiza kwenye Uhasibu');
  return !record.accountingInvoiceId && mayKeepRecords() && { label, icon: Send, run };
}

/** For an input that was used up while the stock could not be reached, or was short of it. */
function stockAction({ id, inputWaits }: Activity): Action | false {
  const run = () =>
    withFarms(import('../store/postings.ts'), async ({ takeInputAgain }) =>
      (await takeInputAgain(id))
        ? toast(lang('Taken from stock.', 'Imetolewa stoki.'))
        : toast(lang('The stock has not changed.', 'Stoki haijabadilika.'), 'error'),
    );
  return inputWaits === true && { label: lang('Take from stock', 'Toa stoki'), icon: PackageMinus, run };
}

function statusAction({ id, status }: Activity): Action | false {
  const labels: Partial<Record<string, string>> = {
    'in-progress': lang('Mark done', 'Imekamilika'),
    done: lang('Reopen', 'Fungua tena'),
  };
  const run = () => withFarms(activityChanges(), (changes) => changes.advanceStatus(id));
  return mayWork() && { label: labels[status ?? ''] ?? lang('Start', 'Anza'), run };
}

/** The likeliest next step comes first. */
export function activityActions(activity: Activity, { fromList }: { fromList: boolean }): OptionalItems<Action> {
  const { id, paid, status } = activity;
  const pay = paid
    ? mayPay() && ((activityCost(activity) > 0 && postAction('activities', activity)) || stockAction(activity))
    : payAction('activity', id, fromList);
  const edit =
    may(paid ? 'activity.submit_paid_change' : 'activity.edit_unpaid') &&
    editAction(() => openActivityForm({ activityId: id }));
  const steps = status === 'done' ? [pay, edit, statusAction(activity)] : [statusAction(activity), pay, edit];
  return [...steps, !paid && may('activity.delete') && trashAction('activities', id)];
}
