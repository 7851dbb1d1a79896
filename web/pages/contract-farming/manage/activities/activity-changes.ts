import { nextStatus, plannedActivity } from '#contract/farming/manage/activity-flow.ts';
import { type Activity, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { submitPaidActivityChange } from '../../oversight/approvals.ts';
import { recordAudit } from '../../oversight/audit-trail.ts';
import { may } from '../../oversight/rights.ts';
import { uncorrectedExpense } from '../../oversight/uncorrected-expense.ts';
import { addRecords, changeRecord, farmBlob, findRecord, newRecordId } from '../../store/farm-store.ts';
import { syncTaskToTeamwork } from '../../store/postings.ts';
import { activityStatuses } from '../terms.ts';

export function setActivityStatus(id: string, status: string): void {
  const before = findRecord('activities', id);
  const after = changeRecord('activities', id, { status });
  if (!after) return;
  recordAudit('activity', id, 'Activity status changed', { before, after, note: `Status changed to ${status}.` });
  syncTaskToTeamwork(after);
  toast(lang(`Status: ${status}`, `Hali: ${activityStatuses.label(status)}`));
}

export function advanceStatus(id: string): void {
  setActivityStatus(id, nextStatus(findRecord('activities', id)?.status));
}

/**
 * The one way to edit an activity; `changes` holds only what differs. Says what became of them, and answers false
 * when the member may not.
 */
export function saveActivityChange({ id }: Activity, changes: Partial<Activity>): boolean {
  const before = findRecord('activities', id);
  if (!before || !may(before.paid ? 'activity.submit_paid_change' : 'activity.edit_unpaid')) {
    toast(lang('You do not have permission to edit this activity.', 'Huna ruhusa ya kuhariri shughuli hii.'), 'error');
    return false;
  }
  const fields = 'totalCost' in changes ? { ...changes, inputCost: 0, labourCost: 0 } : changes;

  if (before.paid && farmBlob().security.requirePaidActivityDualApproval) {
    submitPaidActivityChange(before, fields);
    toast(
      lang(
        'Change submitted. It applies once an accountant and the owner/admin have approved it.',
        'Badiliko limewasilishwa. Litatumika mhasibu na mmiliki/msimamizi wakiliidhinisha.',
      ),
      'info',
    );
    return true;
  }

  const after = changeRecord('activities', id, fields);
  if (!after) return false;
  if (before.paid)
    recordAudit('activity', id, 'Paid activity edited', { before, after, note: 'Dual approval is off.' });
  const uncorrected = before.paid ? uncorrectedExpense(id, before, after) : '';
  const updated = lang('Activity updated.', 'Shughuli imesasishwa.');
  toast([updated, uncorrected].filter(Boolean).join(' '), uncorrected ? 'warning' : 'success');
  return true;
}

/** Adds one pending activity for each step of the plot's plant. Nothing has happened yet, so no stock moves. */
export function autoPlanPlot(plotId: string): void {
  const plot = findRecord('plots', plotId);
  const steps = stepsOf(findRecord('plants', plot?.plantId));
  if (!plot || steps.length === 0) {
    return toast(lang('This plant has no formula steps yet.', 'Zao hili halina hatua za fomula bado.'), 'info');
  }
  addRecords('activities', ...steps.map((step) => ({ id: newRecordId('act'), ...plannedActivity(plot, step) })));
  toast(lang('Activities auto-planned from plant template.', 'Shughuli zimepangwa kutoka kwenye kiolezo cha zao.'));
}
