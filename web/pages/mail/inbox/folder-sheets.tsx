/*
 * Holds two sheets that act on folders: one creates a folder, the other picks the target for a
 * move. Each opening function notes the mailbox or place first, waits for the sheet to close, and
 * then acts on its result. A sheet closed without a choice changes nothing.
 */
import { lang } from '#core/language.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { openSheet, worded } from '../frame/sheets.ts';
import { setNotice } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { folderModel } from './folder-model.ts';
import { activeFolder, currentPlace, isOnScreen } from './inbox-state.ts';
import { moveMessages } from './letter-actions.ts';
import { loadInbox } from './load-inbox.ts';

export const createFolderLabel = () => lang('Create folder', 'Unda folda');

function CreateFolderSheet({ mailbox, onSaved }: { mailbox: string; onSaved: () => void }) {
  const form = useForm({
    initial: { name: '' },
    // The name is trimmed on sending, while the field keeps what was typed.
    submit: ({ name }) => worded(mailCall('POST /mail/messenger/folders', { body: { mailbox, name: name.trim() } })),
    onSaved,
  });
  return (
    <FormDialog
      form={form}
      size="small"
      title={createFolderLabel()}
      description={mailbox}
      submitLabel={createFolderLabel()}
    >
      <TextField id="folderNameInput" label={lang('Folder name', 'Jina la folda')} field={form.fields.name} required />
    </FormDialog>
  );
}

export async function openCreateFolderSheet(): Promise<void> {
  // Read once before the sheet opens, so the folder goes to the mailbox named in the sheet even if
  // another is opened meanwhile.
  const mailbox = currentMailbox();
  if (!(await openSheet<true>((close) => <CreateFolderSheet mailbox={mailbox} onSaved={() => close(true)} />))) return;
  // The reload is awaited first, so the notice appears after the inbox has been asked for again.
  await loadInbox();
  setNotice(lang('Folder created.', 'Folda imeundwa.'));
}

export async function openMoveSheet(uids: number[]): Promise<void> {
  // The uids mean something only in the folder they came from, so that place is noted before the
  // wait.
  const place = currentPlace();
  // Compared without regard to case, so that "INBOX" and "Inbox" count as the same folder and the
  // current one isn't offered as a target.
  const others = folderModel.value.filter(({ name }) => name.toLowerCase() !== activeFolder.value.toLowerCase());
  const target = await openSheet<string>((close) => (
    <Dialog size="small" title={lang('Move to', 'Hamishia')}>
      {others.length === 0 && (
        <EmptyState compact>{lang('There is no other folder.', 'Hakuna folda nyingine.')}</EmptyState>
      )}
      <ItemList>
        {others.map(({ name, label, icon }) => (
          <Item key={name} title={label} leading={<IconBox icon={icon} />} onClick={() => close(name)} />
        ))}
      </ItemList>
    </Dialog>
  ));
  // If the person has moved to another folder or mailbox while the sheet was open, the choice is
  // dropped, since the same uids could there belong to other letters.
  if (target && isOnScreen(place)) await moveMessages(uids, target);
}
