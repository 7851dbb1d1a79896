/*
 * Edits the sender name of a mailbox in one form that serves two occasions: a plain edit, and a
 * letter held back until the name is settled. Each opener wraps the same sheet in a promise, and
 * the sheet answers by calling close with true. Saving goes through the profiles, which also
 * supply the name shown at the start.
 */
import { LONGEST_SENDER_NAME } from '#contract/mail/account.ts';
import { formatMailboxAddress } from '#contract/mail/addresses.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openSheet, worded } from '../frame/sheets.ts';
import { setNotice } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { saveSenderName, senderNameFor } from './profiles.ts';

export const senderNameLabel = (email: string) =>
  senderNameFor(email)
    ? lang('Edit sender name', 'Hariri jina la mtumaji')
    : lang('Set sender name', 'Weka jina la mtumaji');

interface SenderNameProps {
  email: string;
  onSaved: () => void;
  /** Given while a letter waits on the name. */
  onSkipped?: () => void;
}

function SenderNameSheet({ email, onSaved, onSkipped }: SenderNameProps) {
  const form = useForm({
    initial: { name: senderNameFor(email) },
    // The name is trimmed only here, so the person can type spaces freely while the form is open.
    submit: ({ name }) => worded(saveSenderName(email, name.trim())),
    onSaved,
  });
  // Worked out again on each render from the typed value, so the hint below previews the sender
  // line before anything is saved.
  const from = formatMailboxAddress(form.values.name, email);
  // Without onSkipped this is undefined, and spreading it into the dialog adds nothing. The submit
  // label and footer are then left to the dialog itself.
  const forWaitingLetter = onSkipped && {
    submitLabel: lang('Save and send', 'Hifadhi na utume'),
    footer: (
      <Button id="sendWithoutName" disabled={form.busy.value} onClick={onSkipped}>
        {lang('Send without a name', 'Tuma bila jina')}
      </Button>
    ),
  };
  return (
    <FormDialog
      form={form}
      size={onSkipped ? 'medium' : 'small'}
      columns={1}
      title={senderNameLabel(email)}
      description={email}
      {...forWaitingLetter}
    >
      <TextField
        id="senderNameInput"
        label={lang('Sender name', 'Jina la mtumaji')}
        hint={lang(`Your mail will come from ${from}`, `Barua zako zitatoka kwa ${from}`)}
        autoComplete="name"
        maxLength={LONGEST_SENDER_NAME}
        field={form.fields.name}
        required={friendlyError('sender_name_required')}
      />
    </FormDialog>
  );
}

/** Answers whether a name was saved. */
export async function openSenderNameSheet(email: string): Promise<boolean> {
  // Saving is the one path here that closes with true. A sheet closed without a value counts as
  // not saved and brings no notice.
  const isSaved = await openSheet<true>((close) => <SenderNameSheet email={email} onSaved={() => close(true)} />);
  if (isSaved) setNotice(lang('Sender name saved.', 'Jina la mtumaji limehifadhiwa.'));
  return isSaved ?? false;
}

/** Answers whether the waiting letter may go, with a name or without. */
export async function askForSenderName(email: string): Promise<boolean> {
  // Saving and skipping both close with true, so the caller learns that the letter may go but not
  // whether a name was set.
  const mayGo = await openSheet<true>((close) => (
    <SenderNameSheet email={email} onSaved={() => close(true)} onSkipped={() => close(true)} />
  ));
  return mayGo ?? false;
}
