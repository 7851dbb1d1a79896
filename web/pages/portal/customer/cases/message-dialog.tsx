/*
 * Opens the dialog in which a client writes to the firm, with files if wanted, about the record
 * named by a target. The form checks the message with messageProblem, then turns the chosen files
 * into base64 and sends everything in one request. Unsent text is kept as a draft under a name
 * made from the target.
 */
import { type MessageTarget, MOST_MESSAGE_BYTES, MOST_MESSAGE_FILES } from '#contract/customer-portal/case-requests.ts';
import { sumBy } from '#contract/money.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { fail } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { portalByQuery } from '../session/visit.ts';

interface Message {
  body: string;
  files: File[];
}

/**
 * Returns the first problem found, or false when the message may go. The size limit counts the
 * files as chosen, before base64 makes them about a third larger.
 */
function messageProblem({ body, files }: Message): string | false {
  if (files.length > MOST_MESSAGE_FILES) return lang('Up to 3 files per message.', 'Hadi mafaili 3 kwa ujumbe.');
  if (sumBy(files, ({ size }) => size) > MOST_MESSAGE_BYTES)
    return lang('Files are too big — together up to 7 MB.', 'Mafaili ni makubwa mno — jumla hadi MB 7.');
  // Blank text alone is refused, but files alone are enough: two spaces and one file pass, and the
  // body is then sent empty.
  return (
    !body.trim() && files.length === 0 && lang('Write a message or attach a file.', 'Andika ujumbe au ambatisha faili.')
  );
}

/**
 * The browser leaves type empty for files it does not recognise, so the general binary type is put
 * in.
 */
const inline = async (file: File) => ({
  fileName: file.name,
  contentType: file.type || 'application/octet-stream',
  fileData: await blobToBase64(file),
});

export function writeToFirm(target: MessageTarget, title: string): void {
  const initial: Message = { body: '', files: [] };
  void openFormDialog({
    title,
    initial,
    columns: 1,
    discardMessage: draftIsKept(),
    submitLabel: WORDS.send(),
    validate: messageProblem,
    submit: createMessageSave(async ({ body, files: chosen }: Message) => {
      // One unreadable file rejects the whole Promise.all, and nothing is sent rather than a
      // message lacking a file. Without files the result is an empty array, which is truthy and
      // passes the next check.
      const files = await Promise.all(chosen.map(inline)).catch(() => undefined);
      if (!files) return fail(lang('A file could not be read.', 'Faili halikuweza kusomwa.'));
      return portalByQuery.call('POST /portals/customer/messages', { body: { ...target, body: body.trim(), files } });
    }),
    success: lang('Sent to your advocate.', 'Umetumwa kwa wakili wako.'),
    // The draft's name joins the target's values, as in case-message:matter:17, so text begun for
    // one case does not turn up in another. The order of the target's properties is part of that
    // name.
    body: (form) => (
      <>
        <FormDraft form={form} name={`case-message:${Object.values(target).join(':')}`} />
        <TextAreaField label={lang('Message', 'Ujumbe')} field={form.fields.body} rows={5} maxLength={4000} />
        <FileField label={lang('Files', 'Faili')} field={form.fields.files} multiple />
      </>
    ),
  });
}
