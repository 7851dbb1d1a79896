/*
 * Builds the menu of a work-log entry and carries out its choices, and also approves a whole list
 * at once. Both ways of approving read the entries again through changedSince and hold back those
 * whose amount is no longer the one on screen. The rest are posted through review, which writes
 * the audit trail only after the server has accepted. Deleting writes its own trail after success,
 * and editing passes the entry to a dialog whose code is loaded when it is chosen.
 */
import { Trash2 } from 'lucide-preact';
import type { WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { editAction } from '../../manage/actions.ts';
import { forFarmDialog, withFarms } from '../../manage/open.ts';
import { recordAudit } from '../../oversight/audit-trail.ts';
import { may } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { farmStore } from '../../store/farm-store.ts';
import { workLogs } from '../../store/farm-view.ts';
import { FAILED } from '../labour-terms.ts';

/** The trail is part of the farm's records, which must be in step before they are changed. */
async function audit(before: WorkLogEntry, action: string, note: string, after?: WorkLogEntry): Promise<void> {
  // If the farm's records fail to load, no trail is written, though the change on the server
  // stands.
  if ((await farmStore.load()).ok) recordAudit('work_log', before.logId, action, { before, after, note });
}

/**
 * The action names both the route and the trail entry: 'dispute' posts to /dispute and is recorded
 * as 'Work log disputed'. The reply is returned as it came, so a failure reaches the caller.
 */
async function review(entry: WorkLogEntry, action: 'approve' | 'dispute', note: string) {
  const reply = await manageData.call(`POST /contract-farming/work-log/:logId/${action}`, { params: entry, body: {} });
  if (reply.ok) await audit(entry, `Work log ${action}d`, note, reply.data.log);
  return reply;
}

/**
 * Those whose pay a colleague has changed since the list was read: nobody approves an amount that they did not see.
 * What can't be read counts as unchanged.
 */
async function changedSince(entries: readonly WorkLogEntry[]): Promise<WorkLogEntry[]> {
  // Sorting the days as text puts the earliest first and the latest last, which bounds the query.
  // An entry without a date gives an empty string, which sorts first, so the query then runs
  // without a date range.
  const days = entries.map(({ workDate = '' }) => workDate.slice(0, 10)).sort();
  const span = days[0] ? { from: days[0], to: days.at(-1) } : {};
  const now = await manageData.rows('GET /contract-farming/work-log', 'logs?', { query: { ...span, limit: 5000 } });
  if (!now.ok) return [];
  // Rows outside the given entries are ignored. An entry seen at 5000 that now reads 6000 is
  // returned in its new form, which lets approve quote the new amount.
  const seen = new Map(entries.map((entry) => [entry.logId, entry.computedAmountTzs]));
  return now.data.filter(({ logId, computedAmountTzs }) => seen.has(logId) && seen.get(logId) !== computedAmountTzs);
}

async function approve(entry: WorkLogEntry): Promise<void> {
  const [changed] = await changedSince([entry]);
  if (changed) {
    const amount = formatMoney(changed.computedAmountTzs);
    workLogs.invalidate();
    toast(
      lang(
        `Not approved: a colleague has changed the amount to ${amount}. Check it, then approve.`,
        `Haijaidhinishwa: mwenzako amebadilisha kiasi kuwa ${amount}. Kihakiki, kisha uidhinishe.`,
      ),
      'warning',
    );
    return;
  }
  await runRequest({
    request: () => review(entry, 'approve', 'Labor entry approved for settlement.'),
    success: lang('Approved', 'Imeidhinishwa'),
    failure: FAILED.action(),
  });
}

export async function approveAll(entries: readonly WorkLogEntry[]): Promise<void> {
  const pending = entries.filter(({ status }) => status === 'logged');
  const count = pending.length;
  if (count === 0) return toast(lang('Nothing to approve.', 'Hakuna cha kuidhinisha.'), 'info');
  const question = lang(
    `Approve ${count} work-log ${count === 1 ? 'entry' : 'entries'}?`,
    `Idhinisha rekodi ${count} za kazi?`,
  );
  // The amounts are read again after the question is answered, so changes made while it stood open
  // are caught too.
  if (!(await vxConfirm(question))) return;
  const changed = new Set((await changedSince(pending)).map(({ logId }) => logId));
  if (changed.size > 0) workLogs.invalidate();
  const asSeen = pending.filter(({ logId }) => !changed.has(logId));
  const replies = await writeInBulk(() =>
    Promise.all(asSeen.map((entry) => review(entry, 'approve', 'Bulk approval from Work Log tab.'))),
  );
  const done = replies.filter(({ ok }) => ok).length;
  // The total counts the entries held back as well: with 10 pending, 2 changed and 8 accepted,
  // this says 8/10 in the warning tone.
  toast(lang(`${done}/${count} approved`, `${done}/${count} zimeidhinishwa`), done === count ? 'success' : 'warning');
}

async function deleteEntry(entry: WorkLogEntry): Promise<void> {
  const isDeleted = await runRequest({
    confirm: {
      message: lang('Delete this work log? This cannot be undone.', 'Futa rekodi hii ya kazi? Haiwezi kurudishwa.'),
      danger: true,
    },
    request: () => manageData.call('DELETE /contract-farming/work-log/:logId', { params: entry }),
    success: lang('Work log deleted', 'Rekodi ya kazi imefutwa'),
    failure: FAILED.action(),
  });
  // The entry is gone from the server by now, so the copy in hand is what the trail keeps.
  if (isDeleted) await audit(entry, 'Work log deleted', 'Work log deleted before settlement.');
}

/** A settled entry has none. */
export function entryActions(entry: WorkLogEntry): OptionalItems<Action> {
  if (entry.status === 'settled' || entry.settlementId) return [];
  const mayReview = entry.status === 'logged' && may('worklog.approve');
  // Once an entry is approved, changing it takes the approval right on top of the editing right. A
  // logged or disputed one needs only the editing right.
  const mayEdit = may('worklog.edit_logged') && (entry.status !== 'approved' || may('worklog.approve'));
  return [
    mayReview && { label: WORDS.approve(), run: () => approve(entry) },
    mayEdit &&
      editAction(() =>
        withFarms(forFarmDialog(import('./entry-dialogs.tsx')), (form) => form.openEditEntryDialog(entry)),
      ),
    mayReview && {
      label: lang('Dispute', 'Pinga'),
      run: () =>
        runRequest({
          request: () => review(entry, 'dispute', 'Labor entry marked disputed.'),
          success: lang('Disputed', 'Imepingwa'),
          failure: FAILED.action(),
        }),
    },
    may('worklog.delete') && { label: WORDS.delete(), icon: Trash2, danger: true, run: () => deleteEntry(entry) },
  ];
}
