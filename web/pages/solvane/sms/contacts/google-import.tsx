/*
 * Brings in contacts from a Google account and tells the user how an import went. The Google path
 * first asks the server whether an account is connected: a failed answer ends in a toast, a
 * missing connection leads to connecting, and a connected account gets a form with an optional
 * group. The tally that form resolves to goes to the same reporting function that the file import
 * uses.
 */
import type { ImportTally } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { connectGoogle } from '#features/google-contacts/connection.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { bulkData, groupOptions, signed } from '../bulk-data.ts';

export const everyoneInGroup = () => lang('Put everyone in a group (optional)', 'Weka wote kwenye kundi (si lazima)');

/**
 * A missing tally ends here without a toast or a change of section, so a form that closes without
 * a result leaves the user where they were.
 */
export function tellImport(tally: ImportTally | undefined): void {
  if (!tally) return;
  const { created, updated, nameConflicts, skipped = 0 } = tally;
  const parts = [
    lang(`New ${created}, updated ${updated}`, `Mpya ${created}, zimesasishwa ${updated}`),
    nameConflicts > 0 && lang(`name clashes ${nameConflicts}`, `migongano ya majina ${nameConflicts}`),
    skipped > 0 && lang(`without a valid number ${skipped}`, `bila namba sahihi ${skipped}`),
  ];
  // Any name clash makes the toast an error. Skipped numbers do so when nothing was saved: 0 new,
  // 0 updated and 3 skipped is an error, while 5 new and 3 skipped is a success.
  toast(
    parts.filter(Boolean).join(', '),
    nameConflicts > 0 || (skipped > 0 && created + updated === 0) ? 'error' : 'success',
  );
  showSection('contacts');
}

export async function openGoogleImport(): Promise<void> {
  const status = await forDialog(bulkData.call('GET /solvane/bulk/contacts/google'));
  if (!status) return;
  if (!status.ok) return toast(failureText(status), 'error');
  if (!status.data.connected) return connectGoogle('/solvane/sms/?google=1');
  return void openFormDialog({
    title: lang('Google contacts', 'Anwani za Google'),
    description: lang(
      "Each person is imported with their own name and all of their numbers. One person's number is never attached to someone else's name.",
      'Kila mtu ataingia na jina lake na namba zake zote. Namba ya mtu mmoja haiwekwi kwa jina la mtu mwingine.',
    ),
    columns: 1,
    submitLabel: WORDS.import(),
    initial: { groupId: '' },
    // The empty choice becomes an empty list, so no blank group id is sent.
    submit: ({ groupId }) =>
      bulkData.call('POST /solvane/bulk/contacts/google', { body: signed({ groupIds: groupId ? [groupId] : [] }) }),
    body: ({ fields }) => (
      <>
        <strong>{status.data.accounts?.map(({ googleEmail }) => googleEmail).join(', ')}</strong>
        <SelectField
          field={fields.groupId}
          label={everyoneInGroup()}
          options={[{ value: '', label: '—' }, ...groupOptions()]}
        />
      </>
    ),
  }).then(tellImport);
}
