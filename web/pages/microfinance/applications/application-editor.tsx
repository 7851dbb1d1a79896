/*
 * Edits a stored loan application in a dialog. The application is read again before the dialog
 * opens, and that copy both fills the form and serves as the baseline saveEdit compares with.
 * Saving first settles whether anything changed, then asks the member what has to be asked, and
 * only then writes the fields and files the signed form. How much may change depends on whether
 * the application is closed or already reviewed.
 */
import { isClosed, isReviewed, TERM_FIELDS } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { askEditReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { staffName } from '../names.ts';
import {
  ApplicationFields,
  applicationInput,
  type ApplicationValues,
  applicationValues,
} from './application-fields.tsx';
import { fileSignedForm, SignedFormField, useSignedForm } from './signed-form.tsx';

/**
 * Closed is tested first, so a closed application is never described as going back for appraisal,
 * even if it counts as reviewed too.
 */
function editNote(application: LoanApplication): string {
  if (isClosed(application)) {
    const status = statusLook(application.status).label.toLowerCase();
    return lang(
      `This application is ${status} — only the purpose can still be corrected. Loan terms change through Reschedule on the loan.`,
      `Ombi hili ni ${status} — lengo pekee ndilo linaweza kusahihishwa. Masharti ya mkopo hubadilishwa kwa Kupanga Upya kwenye mkopo.`,
    );
  }
  const scope = isReviewed(application)
    ? lang(
        'Changing the client, product, amount or duration sends this application back for appraisal and approval.',
        'Kubadilisha mteja, bidhaa, kiasi au muda kunarudisha ombi hili kwa tathmini na idhini upya.',
      )
    : lang('Every field can be edited.', 'Kila sehemu inaweza kuhaririwa.');
  return `${scope} ${lang(
    'Collateral and guarantors are edited from the application view.',
    'Dhamana na wadhamini huhaririwa kwenye mwonekano wa ombi.',
  )}`;
}

function confirmReopening(): Promise<boolean> {
  const question = lang(
    'This application was already appraised/approved. Changing its terms sends it back for appraisal and approval. Continue?',
    'Ombi hili tayari limetathminiwa/kuidhinishwa. Kubadilisha masharti yake kutalirudisha kwa tathmini na idhini upya. Endelea?',
  );
  return vxConfirm(question, { danger: true });
}

/**
 * Returns undefined when nothing changed or the member backs out of a question. All questions come
 * before the first request, so backing out leaves the stored application as it was.
 */
async function saveEdit(saved: LoanApplication, values: ApplicationValues) {
  const { applicationId, applicationNumber } = saved;
  // Both sides pass through applicationInput, so differences that it evens out are no change: a
  // stored purpose 'Stock' and a typed 'Stock ' both become 'Stock'. It also builds the keys in
  // one fixed order, which the JSON comparison relies on.
  const [before, after] = [applicationInput(applicationValues(saved)), applicationInput(values)];
  const isChanged = JSON.stringify(before) !== JSON.stringify(after);
  // A signed form alone is enough to go on. The update below is then skipped and just the file is
  // stored.
  if (!isChanged && values.signedForm.length === 0) {
    toast(lang('Nothing was changed.', 'Hakuna kilichobadilika.'), 'info');
    return undefined;
  }
  // The terms matter only once someone has reviewed them. An unreviewed application, or a reviewed
  // one with no change in TERM_FIELDS, goes on without this question.
  const reopens = isReviewed(saved) && TERM_FIELDS.some((field) => before[field] !== after[field]);
  if (reopens && !(await confirmReopening())) return undefined;

  // For a closed application the body holds the two purpose fields and nothing else, in step with
  // the fields that ApplicationFields leaves enabled.
  const patch = isClosed(saved) ? { purposeCategory: after.purposeCategory, purpose: after.purpose } : after;
  const editReason = await askEditReason(lang(`application ${applicationNumber}`, `ombi ${applicationNumber}`));
  if (editReason === undefined) return undefined;
  const input = { bare: true, params: { applicationId }, body: { ...patch, editReason } } as const;
  // The fields go before the file: if this update is refused, its failure is returned and no
  // signed form is filed for an edit that did not happen.
  const updated = isChanged ? await lendingData.call('PUT /mf/applications/:applicationId', input) : undefined;
  if (updated && !updated.ok) return updated;
  // By now any changed fields are stored, so trouble with the signed form travels as a warning
  // within a success. Reported as a failure, it would suggest that the edit was lost too.
  return succeed({
    reopened: updated?.data.reopened,
    warning: await fileSignedForm(applicationId, values.signedForm),
  });
}

export async function openApplicationEditor(listed: LoanApplication): Promise<void> {
  const { applicationId } = listed;
  // Shared by read, the submit handler and the dialog body. Each successful read replaces it, so a
  // later save is compared with the newest copy known here; a failed read keeps the former one.
  let saved = listed;
  async function read() {
    const current = await lendingData.call('GET /mf/applications/:applicationId', {
      bare: true,
      params: { applicationId },
    });
    if (current.ok) saved = current.data;
    return current;
  }
  // Waits for the fresh copy, because the listed row may be out of date. If forDialog yields
  // nothing, the editor does not open.
  if (!(await forDialog(read()))) return;
  const filer = staffName(saved.createdByUserId);
  void openFormDialog({
    title: lang('Edit Loan Application: ', 'Hariri Ombi la Mkopo: ') + saved.applicationNumber,
    description: lang(`Filed by ${filer}`, `Liliwasilishwa na ${filer}`),
    size: 'large',
    submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
    initial: applicationValues(saved),
    record: editedRecord(read, 'applicationId', saved, applicationValues),
    submit: (values) => saveEdit(saved, values),
    onSaved({ reopened, warning }) {
      const success = reopened
        ? lang('Application updated and sent back for appraisal.', 'Ombi limesasishwa na kurudishwa kwa tathmini upya.')
        : lang('Application updated!', 'Ombi limesasishwa!');
      // A warning takes the place of the success text and is shown as an error, although the
      // fields themselves were saved.
      toast(warning ?? success, warning ? 'error' : 'success');
    },
    failure: errorAndReason(),
    body: ({ fields, values }) => (
      <>
        <Notice>{editNote(saved)}</Notice>
        <ApplicationFields fields={fields} values={values} saved={saved} />
        <SignedFormField field={fields.signedForm} onFile={useSignedForm(applicationId)} />
      </>
    ),
  });
}
