/*
 * Opens the editor for a recurring bill, new or existing. It takes the ordinary bill editor, adds
 * a profile name to its head, and lets the shared schedule helpers join the schedule to the form.
 * A new one is saved as a draft bill and its schedule is created alongside. An edit first reads
 * the bill and completes its lines, and gives up with a message where no usable bill is found.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { billEditor } from '../bills/bill-editor.tsx';
import { type EditorDescription, openDocumentEditor } from '../documents/document-editor.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { withLineAccounts } from '../purchases/posted-account.ts';
import { createSchedule } from '../recurring/schedule-requests.ts';
import { scheduledEditor, withSchedule } from '../recurring/with-schedule.tsx';

/**
 * Draws the bill editor's own head and puts the profile name below it. The name is kept in the
 * bill's `subject`, which is where the list looks first for it.
 */
function recurringBillEditor(source?: AccountingDocument): EditorDescription {
  const { Head, ...editor } = billEditor(source);
  return {
    ...editor,
    Head: ({ form }) => (
      <>
        <Head form={form} />
        <TextField
          field={form.fields.subject}
          label={lang('Profile Name', 'Jina la Ratiba')}
          placeholder={lang('Office rent', 'Kodi ya ofisi')}
        />
      </>
    ),
  };
}

/** The bill is kept as a draft: it is only the pattern of those that the schedule records. */
export async function openNewRecurringBillModal(): Promise<void> {
  // Keys written after the spread replace those of the same name from withSchedule, so the title
  // and save choices must stay below it.
  await openDocumentEditor({
    ...withSchedule(recurringBillEditor()),
    title: lang('New Recurring Bill', 'Bili Mpya ya Kujirudia'),
    saveChoices: () => [
      {
        label: lang('Save Recurring Bill', 'Hifadhi Bili ya Kujirudia'),
        status: 'draft',
        success: () => lang('Recurring bill created.', 'Bili ya kujirudia imeundwa.'),
      },
    ],
    alsoSave: (bill, { schedule }) => createSchedule(bill, schedule),
  });
}

/** Edits a schedule together with its bill. The listed copy serves when it cannot be read afresh. */
export async function editRecurringBill(
  stored: RecurringSchedule,
  listed: AccountingDocument | undefined,
): Promise<void> {
  // Tested before anything is read, so a cancelled schedule costs no request.
  if (stored.status === 'cancelled')
    return toast(
      lang('A cancelled recurring bill cannot be edited.', 'Bili ya kujirudia iliyoghairiwa haiwezi kuhaririwa.'),
      'error',
    );
  const fresh = await forDialog(fetchDocument(stored.sourceInvoiceId));
  if (!fresh) return;
  // The listed copy counts only if it has lines: with an empty `lines`, the length 0 makes `find`
  // return undefined and the bill is treated as missing.
  const source = fresh.ok ? fresh.data : [listed].find((document) => document?.lines.length);
  if (!source) {
    const missing = lang('The bill for this schedule was not found.', 'Bili ya ratiba hii haikupatikana.');
    // A network failure keeps its own wording, since the bill may well exist; other failures say
    // that it was not found.
    return toast(!fresh.ok && isNetworkFailure(fresh) ? failureText(fresh) : missing, 'error');
  }

  // Has to finish before the editor opens, because the form is built from `whole` and not from
  // `source`.
  const whole = await forDialog(withLineAccounts(source));
  if (!whole) return;
  // Not awaited: the returned promise settles once the editor has been started, unlike that of
  // openNewRecurringBillModal.
  void openDocumentEditor({
    ...scheduledEditor(stored, whole, recurringBillEditor),
    title: lang('Edit Recurring Bill', 'Hariri Bili ya Kujirudia'),
    // This choice names no status, whereas a new bill is saved with 'draft'.
    saveChoices: () => [
      {
        label: lang('Update Recurring Bill', 'Sasisha Bili ya Kujirudia'),
        success: () => lang('Recurring bill updated.', 'Bili ya kujirudia imesasishwa.'),
      },
    ],
  });
}
