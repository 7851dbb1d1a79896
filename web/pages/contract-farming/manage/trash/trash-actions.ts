/*
 * Carries out the trash operations on farm records: moving in, restoring, and deleting for good
 * one by one or all at once. Moving in goes through a refusal check, a confirmation and, for
 * workers, a delete on the server, before `markAsTrashed` changes the farm records and writes the
 * audit entry. The permanent deletes check `mayPurge`, which decides from the record and the
 * user's right to pay. All changes to the records go through `changeFarm`, and each outcome is
 * reported by a toast.
 */
import { type FarmList, isExpensePaid, type Kibarua } from '#contract/farming/manage/farm-records.ts';
import { mayPurge, movedToTrash, purged, restored, trashOf } from '#contract/farming/manage/farm-trash.ts';
import { serverWorkerId } from '#contract/farming/manage/worker-links.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { recordAudit } from '../../oversight/audit-trail.ts';
import { actorRole, may, mayPay } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { changeFarm, farmBlob, findRecord } from '../../store/farm-store.ts';

/**
 * Gives the question and the closing message for each list. The entries are functions so that the
 * language is taken when the question is asked; expenses alone look at `isPaid`, because a paid
 * one also has an entry in Accounting.
 */
const WORDING: Record<FarmList, (isPaid: boolean) => [question: string, done: string]> = {
  farms: () => [
    lang(
      'Move this farm and EVERYTHING under it (plots, subplots, activities) to Trash?',
      'Hamishia shamba hili na KILA KITU ndani yake (vitalu, vitalu vidogo, shughuli) kwenye Tupio?',
    ),
    lang('Farm moved to Trash.', 'Shamba limehamishiwa Tupioni.'),
  ],
  plots: () => [
    lang(
      'Move this plot, its subplots and activities to Trash?',
      'Hamishia kitalu hiki, vitalu vyake vidogo na shughuli zake kwenye Tupio?',
    ),
    lang('Plot moved to Trash.', 'Kitalu kimehamishiwa Tupioni.'),
  ],
  subPlots: () => [
    lang(
      'Move this subplot and its activities to Trash?',
      'Hamishia kitalu hiki kidogo na shughuli zake kwenye Tupio?',
    ),
    lang('Subplot moved to Trash.', 'Kitalu kidogo kimehamishiwa Tupioni.'),
  ],
  activities: () => [
    lang('Move this activity to Trash?', 'Hamishia shughuli hii kwenye Tupio?'),
    lang('Activity moved to Trash.', 'Shughuli imehamishiwa Tupioni.'),
  ],
  vibarua: () => [
    lang('Move this worker to Trash?', 'Hamishia mfanyakazi huyu kwenye Tupio?'),
    lang('Worker moved to Trash.', 'Mfanyakazi amehamishiwa Tupioni.'),
  ],
  plants: () => [
    lang('Move this plant template to Trash?', 'Hamishia kiolezo hiki cha zao kwenye Tupio?'),
    lang('Plant moved to Trash.', 'Zao limehamishiwa Tupioni.'),
  ],
  revenues: () => [
    lang(
      'Move this sale to Trash? Its invoice stays in Accounting.',
      'Hamishia mauzo haya kwenye Tupio? Ankara yake itabaki kwenye Uhasibu.',
    ),
    lang('Sale moved to Trash.', 'Mauzo yamehamishiwa Tupioni.'),
  ],
  expenses: (isPaid) => [
    isPaid
      ? lang(
          'Move this expense to Trash? It stays in Accounting: delete it there too.',
          'Hamishia matumizi haya kwenye Tupio? Yatabaki kwenye Uhasibu: yafute huko pia.',
        )
      : lang('Move this expense to Trash?', 'Hamishia matumizi haya kwenye Tupio?'),
    lang('Expense moved to Trash.', 'Matumizi yamehamishiwa Tupioni.'),
  ],
};

/**
 * Used both for the check made here and for the server's `role_required` answer, so the user reads
 * the same reason either way.
 */
function mayNotDeleteWorkers(): string {
  return lang(
    'Only owner/admin, farm manager or accountant can delete workers.',
    'Mmiliki/msimamizi, meneja wa shamba au mhasibu pekee ndiye anayeweza kufuta wafanyakazi.',
  );
}

/**
 * Returns the reason to show, or `false` when nothing stands in the way. Workers and activities
 * are the lists with a rule here.
 */
function refusalOf(list: FarmList, id: string): string | false {
  if (list === 'vibarua') return !may('worker.delete') && mayNotDeleteWorkers();
  if (list !== 'activities') return false;
  // Being paid is tested before the permission, so it blocks even those who may delete activities.
  if (findRecord(list, id)?.paid) {
    return lang(
      'Paid activities cannot be deleted. Submit an edit request from Settings/audit workflow.',
      'Shughuli zilizolipwa haziwezi kufutwa. Wasilisha ombi la marekebisho.',
    );
  }
  return (
    !may('activity.delete') &&
    lang('You do not have permission to delete activities.', 'Huna ruhusa ya kufuta shughuli.')
  );
}

/** A worker whom the server no longer knows counts as deleted. */
async function deleteServerWorker(kibarua: Kibarua | undefined): Promise<boolean> {
  const workerId = kibarua && serverWorkerId(kibarua);
  // A worker with no id on the server exists in the farm records alone, so there is nothing to
  // delete remotely.
  if (!workerId) return true;
  const result = await manageData.call('DELETE /contract-farming/workers/:workerId', {
    params: { workerId },
    body: { reason: 'Moved to Trash from Farm Manage' },
  });
  if (result.ok || result.status === 404) return true;
  // Any other failure ends in `false`, which makes `moveToTrash` stop before the farm records are
  // touched.
  const message = failureText(result, {
    opening: lang('Worker delete failed: ', 'Imeshindwa kufuta mfanyakazi: '),
    unreachable: lang('Worker delete failed. Try again.', 'Imeshindwa kufuta mfanyakazi. Jaribu tena.'),
    codes: { role_required: mayNotDeleteWorkers() },
  });
  toast(message, 'error');
  return false;
}

function markAsTrashed(list: FarmList, id: string): void {
  // Must be read before the change, as the audit entry compares the record's two states.
  const before = findRecord(list, id);
  changeFarm((blob) => movedToTrash(blob, id, new Date().toISOString()));
  // A separate step after the move, because it looks up the `deleted` marks which that move has
  // set. Trashing the selected plot clears `selectedPlotId`, while a selection that is still live
  // is kept.
  changeFarm(({ selectedPlotId, selectedSubPlotId }) => ({
    selectedPlotId: findRecord('plots', selectedPlotId)?.deleted ? '' : selectedPlotId,
    selectedSubPlotId: findRecord('subPlots', selectedSubPlotId)?.deleted ? '' : selectedSubPlotId,
  }));

  const change = { before, after: findRecord(list, id) };
  if (list === 'activities') {
    recordAudit('activity', id, 'Activity moved to trash', { ...change, note: 'Activity soft-deleted.' });
  } else if (list === 'vibarua') {
    recordAudit('kibarua', id, 'Kibarua moved to Trash', { ...change, note: `Deleted by ${actorRole()}.` });
  }
}

/** Asks first, and answers whether the record went. */
export async function moveToTrash(list: FarmList, id: string): Promise<boolean> {
  // A refusal is shown at once, and the condition further down then returns before any question is
  // asked.
  const refusal = refusalOf(list, id);
  if (refusal) toast(refusal, 'error');
  const record = findRecord(list, id);
  const [question, done] = WORDING[list](record !== undefined && isExpensePaid(record));
  // The order of the tests matters: the dialog opens only when there is no refusal and the record
  // exists.
  if (refusal || !record || !(await vxConfirm(question, { danger: true }))) return false;
  // The server goes first, so a failed delete leaves the worker in place here. The record is
  // looked up again because time has passed while the dialog was open.
  if (list === 'vibarua' && !(await deleteServerWorker(findRecord(list, id)))) return false;
  markAsTrashed(list, id);
  toast(done);
  return true;
}

export function restoreFromTrash(id: string): void {
  changeFarm((blob) => restored(blob, id));
  toast(lang('Restored.', 'Imerejeshwa.'));
}

/**
 * Shared by both permanent deletes: as the refusal of a single record, and as the explanation when
 * emptying leaves something behind.
 */
const keepsPaid = () =>
  lang(
    'What was paid stays in Trash for 30 days. Only those who may pay can delete it before.',
    'Vilivyolipwa hubaki Tupioni siku 30. Wenye ruhusa ya kulipa pekee ndio wanaoweza kuvifuta kabla ya hapo.',
  );

/** The trash list has asked once already, as it has for `emptyTrash`. */
export async function deleteForever(id: string): Promise<void> {
  const question = lang(
    'Are you sure? Permanent delete is not reversible.',
    'Una uhakika? Kufuta kabisa hakuwezi kutenduliwa.',
  );
  // Checked before the question, so nobody confirms a delete that would then be refused.
  if (trashOf(farmBlob()).some(({ record }) => record.id === id && !mayPurge(record, mayPay()))) {
    return toast(keepsPaid(), 'error');
  }
  if (!(await vxConfirm(question, { danger: true }))) return;
  changeFarm((blob) => purged(blob, (record) => record.id === id));
  toast(lang('Permanently deleted.', 'Imefutwa kabisa.'));
}

export async function emptyTrash(): Promise<void> {
  const question = lang(
    'Final check — permanently delete all trashed items?',
    'Uthibitisho wa mwisho — futa kabisa vyote vilivyo kwenye Tupio?',
  );
  if (!(await vxConfirm(question, { danger: true }))) return;
  // Removes just the records this user may purge. If 5 lie in the trash and 2 of them are paid and
  // still held back, 3 go and 2 stay.
  changeFarm((blob) => purged(blob, (record) => mayPurge(record, mayPay())));
  // Read after the purge: an empty trash is reported as a success, and leftovers bring the
  // explanation as a plain notice.
  const isEmpty = trashOf(farmBlob()).length === 0;
  toast(isEmpty ? lang('Trash emptied.', 'Tupio limesafishwa.') : keepsPaid(), isEmpty ? 'success' : 'info');
}
