/*
 * Opens the labour dialogs and drawers while keeping their code out of the caller's own load. Each
 * opener starts an import, wraps it with forFarmDialog and hands it to withFarms or withOwnFarms,
 * along with a callback that calls the loaded module. Arguments such as ids and starting values
 * pass through unchanged.
 */
import { ClipboardPen } from 'lucide-preact';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { forFarmDialog, withFarms, withOwnFarms } from '../manage/open.ts';
import { may } from '../oversight/rights.ts';
import type { WorkStart } from './work-log/entry-dialogs.tsx';

/**
 * The worker may be partial: the navigation passes just a workerType to preset it. Without an
 * argument an empty object is handed on.
 */
export const openWorkerForm = (worker: Partial<FarmWorker> = {}) =>
  withOwnFarms(forFarmDialog(import('./workers/worker-dialog.tsx')), (form) => form.openWorkerDialog(worker));
export const openWorker = (workerId: string) =>
  withFarms(forFarmDialog(import('./workers/worker-drawer.tsx')), (drawer) => drawer.openWorkerDrawer(workerId));
export const openGroup = (groupId: string) =>
  withFarms(forFarmDialog(import('./workers/groups.tsx')), (groups) => groups.openGroupDrawer(groupId));
export const openNewJob = () =>
  withOwnFarms(forFarmDialog(import('./work-log/job-dialog.tsx')), (form) => form.openJobDialog());
export const openLogWork = (start?: WorkStart) =>
  withFarms(forFarmDialog(import('./work-log/entry-dialogs.tsx')), (form) => form.openLogWorkDialog(start));
/**
 * The ids are positional, so opening the form for a group means passing undefined as the workerId.
 */
export const openAdvanceForm = (workerId?: string, groupId?: string) =>
  withFarms(forFarmDialog(import('./pay/advance-dialog.tsx')), (form) => form.openAdvanceDialog(workerId, groupId));
export const openWeeklyRun = () =>
  withFarms(forFarmDialog(import('./pay/weekly-run.tsx')), (form) => form.openWeeklyRunDialog());
export const openNewExpenseGroup = () =>
  withOwnFarms(forFarmDialog(import('./expenses/expense-group-dialog.tsx')), (form) => form.openExpenseGroupDialog());
export const openNewProject = () =>
  withOwnFarms(forFarmDialog(import('./projects/project-dialog.tsx')), (form) => form.openProjectDialog());
/**
 * The dialog's title has wording for 'project' and 'worker', the values expected here.
 */
export const openCustomFields = (entityType: string) =>
  withOwnFarms(forFarmDialog(import('./custom-fields/definitions-dialog.tsx')), (dialog) =>
    dialog.openDefinitions(entityType),
  );

/**
 * Gives false when the user lacks the right, so a caller must allow for that in its list of
 * actions. The right is checked when the action is built, not again when it runs.
 */
export function logWorkAction(start?: WorkStart): Action | false {
  return (
    may('worklog.create') && {
      label: lang('Log work', 'Rekodi kazi'),
      icon: ClipboardPen,
      run: () => openLogWork(start),
    }
  );
}
