/*
 * Builds the menu entries for an application, for the list rows and the drawer alike. `nextSteps`
 * offers what moves it on, and `corrections` offers editing, rejecting and deleting. Which moves
 * are open is decided by `canMove` with the shared `applicationMoves`, while editing and deleting
 * depend on a right alone. Submitting sends its request at once; the other steps load a dialog
 * module first.
 */
import { applicationMoves } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import { canMove } from '#core/session/rights.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { mfCan } from '../access.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';

/**
 * A function, so the import starts only when a step is chosen. Later calls get the module that is
 * already loaded.
 */
const decisions = () => import('./decisions.tsx');

function submitApp({ applicationId }: LoanApplication) {
  return runRequest({
    request: () =>
      lendingData.call('POST /mf/applications/:applicationId/submit', {
        bare: true,
        params: { applicationId },
        body: {},
      }),
    success: lang('Application submitted!', 'Ombi limewasilishwa!'),
    failure: errorAndReason(),
  });
}

export async function appraiseApp(application: LoanApplication): Promise<void> {
  // Waits for `openAppraisal` too, which fetches the client before its form opens.
  await (await forDialog(import('./appraisal.tsx')))?.openAppraisal(application);
}

export async function approveApp(application: LoanApplication): Promise<void> {
  // `void` drops the dialog's result, so this settles when the dialog opens and not when it
  // closes.
  void (await forDialog(decisions()))?.openApproval(application);
}

export async function disburseApp(application: LoanApplication, options?: { earlier: boolean }): Promise<void> {
  void (await forDialog(decisions()))?.openPayout(application, options);
}

/** What moves the application on, the likeliest first. */
export function nextSteps(application: LoanApplication): OptionalItems<Action> {
  // A move that is not allowed leaves false in the list, which `OptionalItems` permits. One
  // permission to disburse yields two entries, for paying now and for recording an earlier payout.
  const may = (move: keyof typeof applicationMoves) => canMove(application, applicationMoves[move]);
  // Changes only the wording here; the appraisal form works out for itself whether it is an edit.
  const isAppraised = application.status === 'appraised';
  return [
    may('submit') && { label: lang('Submit', 'Wasilisha'), run: () => submitApp(application) },
    may('approve') && { label: WORDS.approve(), run: () => approveApp(application) },
    may('appraise') && {
      label: isAppraised ? lang('Edit appraisal', 'Hariri tathmini') : lang('Appraise', 'Tathmini'),
      run: () => appraiseApp(application),
    },
    may('disburse') && { label: lang('Disburse', 'Toa Mkopo'), run: () => disburseApp(application) },
    may('disburse') && {
      label: lang('Already disbursed', 'Tayari imetolewa'),
      run: () => disburseApp(application, { earlier: true }),
    },
  ];
}

export function corrections(application: LoanApplication, onDeleted?: () => void): OptionalItems<Action> {
  const mayManage = mfCan('manage_clients');
  // The callback runs only if the dialog reports a deletion, so cancelling leaves the drawer open.
  const remove = async () =>
    void (await forDialog(decisions()))?.openDeletion(application).then((deleted) => deleted && onDeleted?.());
  return [
    mayManage && {
      label: WORDS.edit(),
      run: async () => (await forDialog(import('./application-editor.tsx')))?.openApplicationEditor(application),
    },
    canMove(application, applicationMoves.reject) && {
      label: WORDS.reject(),
      danger: true,
      run: async () => void (await forDialog(decisions()))?.openRejection(application),
    },
    mayManage && { label: WORDS.delete(), danger: true, run: remove },
  ];
}
