/*
 * Builds the "Edit history" menu action for a set of records or for a whole loan application,
 * loading the dialog when the action runs.
 */
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mfCan } from '../access.ts';
import type { HistoryScope } from './record-history.tsx';

const dialog = () => import('./record-history.tsx');

/**
 * Gives false without the view_history right, so the caller's menu gets no action to run.
 */
function offered(run: () => Promise<void>): Action | false {
  return mfCan('view_history') && { label: lang('Edit history', 'Historia ya mabadiliko'), run };
}

export const historyAction = (scope: HistoryScope) =>
  offered(async () => (await forDialog(dialog()))?.openMfHistory(scope));

/** With that of its guarantors and its collateral. */
export const applicationHistoryAction = (application: LoanApplication) =>
  offered(async () => (await forDialog(dialog()))?.openApplicationHistory(application));
