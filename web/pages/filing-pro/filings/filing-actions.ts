/*
 * Builds the menu of things a user can do with one filing, depending on its status. Rows and the
 * detail drawer call filingActions and get a list in which actions that don't apply are falsy
 * entries. Status changes and deletion go through runRequest and the shared filingData client,
 * while marking as filed opens a form, because that step also needs a date and a reference.
 */
import { type Filing, filingIdOf, isFiled } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { addTask } from '../tasks/task-actions.ts';
import { errorWording, FILING_WORDS } from '../words.ts';
import { filingData } from './filing-data.ts';

/**
 * Loaded on first use, so a page that only lists filings doesn't pull in the form code.
 */
const forms = () => import('./filing-form.tsx');

/**
 * The success wording lives in the form module, so that module is awaited before the request
 * starts; if it can't be loaded, no status change is sent.
 */
async function changeStatus(filingId: string, status: string) {
  const { statusUpdated } = await forms();
  await runRequest({
    request: () =>
      filingData.call('PATCH /filing-pro/filings/:filingId/status', {
        bare: true,
        params: { filingId },
        body: { status },
      }),
    success: statusUpdated(status),
    failure: errorWording(),
  });
}

/**
 * Resolves to runRequest's result, which the delete action tests before calling onDeleted. A 409
 * from the server gets its own message about the status, while other failures use the general
 * wording.
 */
function deleteFiling(filingId: string) {
  const isFiledAlready = lang(
    'Cannot delete: filing is not in draft/pending status',
    'Haiwezi kufutwa: uwasilishaji si rasimu wala hausubiri',
  );
  return runRequest({
    confirm: lang('Delete this filing? This cannot be undone.', 'Futa uwasilishaji huu? Hili haliwezi kutenduliwa.'),
    request: () => filingData.call('DELETE /filing-pro/filings/:filingId', { bare: true, params: { filingId } }),
    success: lang('Filing deleted', 'Uwasilishaji umefutwa'),
    failure: { ...errorWording(), codes: { 409: isFiledAlready } },
  });
}

interface ActionOptions {
  onDeleted?: () => void;
  /** Also offers the filing's detail, as a row does. */
  open?: () => unknown;
}

/**
 * A draft offers filed, pending, task and delete. An open filing that is not a draft loses the
 * pending choice, and a filed one can go back to pending but offers no task or delete. Accepting
 * is offered from 'submitted' alone.
 */
export function filingActions(filing: Filing, { onDeleted, open }: ActionOptions = {}): OptionalItems<Action> {
  const filingId = filingIdOf(filing);
  const isOpen = !isFiled(filing);
  return [
    isOpen && {
      label: lang('Mark filed', 'Weka kuwa imewasilishwa'),
      // The optional call covers forDialog yielding no module, in which case nothing opens. The
      // void drops the form's result, so the action resolves to undefined.
      run: async () => void (await forDialog(forms()))?.openSubmissionForm(filing),
    },
    (filing.status === 'draft' || !isOpen) && {
      label: lang('Mark pending', 'Weka kuwa inasubiri'),
      run: () => changeStatus(filingId, 'pending'),
    },
    filing.status === 'submitted' && {
      label: lang('Mark accepted', 'Weka kuwa imekubaliwa'),
      run: () => changeStatus(filingId, 'accepted'),
    },
    open && { label: WORDS.open(), run: open },
    isOpen && { label: FILING_WORDS.addTask(), run: () => addTask({ filingId }) },
    isOpen && { label: WORDS.delete(), danger: true, run: async () => (await deleteFiling(filingId)) && onDeleted?.() },
  ];
}
