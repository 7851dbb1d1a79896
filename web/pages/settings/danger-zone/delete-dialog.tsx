/*
 * Deletes the organization after its name has been typed as confirmation. The dialog sends the
 * request and closes with true when the server accepts it; a failure keeps it open with a message.
 * Then a toast is shown, the device is cleared of the company's data and the browser goes to the
 * start page. The order matters, since the clean-up must not run for a company that still exists.
 */
import { lang } from '#core/language.ts';
import { failureText, messageOr } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { companyName, tenantId } from '#core/session/session-store.ts';
import { forgetSession } from '#core/session/sign-out.ts';
import { writeStored } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { tryAgainText } from '../frame/try-again-text.ts';

/**
 * Leaves the success toast on screen for two seconds before the page is replaced.
 */
const LEAVE_AFTER_MS = 2000;

/** Nothing of a deleted company stays on the device: not the session, its copies, nor anything cached under its id. */
async function leaveDeletedCompany(): Promise<void> {
  // Taken before forgetSession, because the id is read from the session and the loop below still
  // needs it.
  const deletedId = tenantId();
  await forgetSession();
  // Object.keys makes a list of the keys up front, so removing entries inside the loop skips none.
  // The id may stand anywhere in a key.
  for (const key of Object.keys(localStorage)) if (key.includes(deletedId)) writeStored(key, null);
  // replace leaves no history entry for this page, so the Back button does not return to the
  // deleted company.
  setTimeout(() => void leaveUnasked(() => location.replace(pageAddress('/'))), LEAVE_AFTER_MS);
}

function DeleteDialog({ name, onDeleted }: { name: string; onDeleted: () => void }) {
  // Just the typed text is trimmed, so name must arrive trimmed. Case counts: "acme" does not
  // confirm "Acme".
  const isConfirmed = (typed: string) => typed.trim() === name;
  const form = useForm({
    initial: { typed: '' },
    async submit({ typed }) {
      // Repeats the test that disables the button, so a submit that comes another way sends no
      // request.
      if (!isConfirmed(typed)) return undefined;
      const result = await serverData.call('DELETE /tenants/:tenantId', { params: { tenantId: tenantId() } });
      const refused = lang(
        'Failed to delete organization. Please try again.',
        'Imeshindwa kufuta shirika. Jaribu tena.',
      );
      return result.ok ? result : failureText(result, { ...messageOr(refused), unreachable: tryAgainText() });
    },
    onSaved: onDeleted,
  });

  return (
    <FormDialog
      danger
      id="delete-org-modal"
      form={form}
      columns={1}
      title={lang('Delete organization', 'Futa shirika')}
      submitLabel={lang('I understand, permanently delete this organization', 'Naelewa, futa shirika hili kabisa')}
      busyLabel={lang('Deleting...', 'Inafuta...')}
      submitDisabled={!isConfirmed(form.values.typed)}
    >
      <Notice tone="warning">
        {lang(
          'Every record, file, server backup and member is deleted. This cannot be undone.',
          'Kila rekodi, faili, nakala ya seva na mwanatimu vitafutwa. Hatua hii haiwezi kutenduliwa.',
        )}
      </Notice>
      <TextField
        id="delete-org-confirm-input"
        field={form.fields.typed}
        label={lang(`Type "${name}" to confirm`, `Andika "${name}" kuthibitisha`)}
      />
    </FormDialog>
  );
}

export async function openDeleteOrgModal(): Promise<void> {
  // Falls back to the id for a company without a name. With an empty name, the empty field would
  // match and the button would be enabled before anything was typed.
  const name = companyName().trim() || tenantId();
  // Closing the dialog without deleting gives no true, and the function ends with nothing changed.
  if (!(await openDialog<true>((close) => <DeleteDialog name={name} onDeleted={() => close(true)} />))) return;
  toast(lang('Organization deleted successfully. Redirecting...', 'Shirika limefutwa. Inakuelekeza...'));
  await leaveDeletedCompany();
}
