/*
 * Puts together the actions offered for a worker and carries out the move to Trash. That move goes
 * to the server first; only when it succeeds is the matching 'vibarua' record in the farm store
 * marked as deleted and the change written to the audit trail.
 */
import { Trash2 } from 'lucide-preact';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { mirrorOf } from '#contract/farming/manage/worker-links.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import type { OptionalItems } from '#ui/present.ts';
import { editAction } from '../../manage/actions.ts';
import { recordAudit } from '../../oversight/audit-trail.ts';
import { may, mayPay } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { addRecords, changeRecord, farmBlob } from '../../store/farm-store.ts';
import { logWorkAction, openAdvanceForm, openWorkerForm } from '../open.ts';

function trashMirror(worker: FarmWorker): void {
  // The store may hold the worker's id under any of three keys, so all three are compared.
  const known = farmBlob().vibarua.find(({ id, backendWorkerId, workerId }) =>
    [id, backendWorkerId, workerId].includes(worker.workerId),
  );
  // When no record is known, one is derived from the worker and added first, so that changeRecord
  // has something to mark.
  const before = known ?? mirrorOf(worker);
  if (!known) addRecords('vibarua', before);
  // The record is marked and not removed, which leaves a before and an after state for the audit
  // entry.
  const after = changeRecord('vibarua', before.id, { deleted: true, deletedAt: new Date().toISOString() });
  recordAudit('kibarua', before.id, 'Kibarua moved to Trash', { before, after, note: 'Deleted from worker profile.' });
}

async function trashWorker(worker: FarmWorker): Promise<void> {
  const { workerId, fullName = lang('this worker', 'mfanyakazi huyu'), workerType = 'vibarua' } = worker;
  const message = lang(
    `Move ${fullName} to Trash? Their work-log and settlement history will be preserved.`,
    `Hamishia ${fullName} kwenye Tupio? Historia ya kazi na malipo yake itabaki.`,
  );
  const body = { reason: 'Moved to Trash from worker profile' };
  const isTrashed = await runRequest({
    confirm: { message, danger: true },
    request: () => manageData.call('DELETE /contract-farming/workers/:workerId', { params: { workerId }, body }),
    success: lang('Worker moved to Trash', 'Mfanyakazi amehamishiwa Tupioni'),
    failure: { opening: lang('Delete failed: ', 'Imeshindwa kufuta: ') },
  });
  // A worker without a type counts as 'vibarua' through the default above, so that worker's record
  // is marked too.
  if (isTrashed && workerType === 'vibarua') trashMirror(worker);
}

export function advanceAction(workerId?: string, groupId?: string): Action | false {
  // Without the right to pay this is false, which the action lists accept as an absent item.
  return mayPay() && { label: lang('Advance', 'Mkopo wa awali'), run: () => openAdvanceForm(workerId, groupId) };
}

export function workerActions(worker: FarmWorker, ...more: Action[]): OptionalItems<Action> {
  const { workerId } = worker;
  const trash = {
    label: lang('Move to Trash', 'Hamishia Tupioni'),
    icon: Trash2,
    danger: true,
    run: () => trashWorker(worker),
  };
  // Extra actions go in ahead of the trash action, which keeps the dangerous one last.
  return [
    logWorkAction({ workerId }),
    advanceAction(workerId),
    editAction(() => openWorkerForm(worker)),
    ...more,
    may('worker.delete') && trash,
  ];
}
