/*
 * Opens a form dialog that registers a document with the AI CPA by its name and size. The dialog
 * holds the values in an Upload, register turns them into the request on submit, and the success
 * text is built from the same values. register answers with the result object when it succeeds and
 * with a translated message when it fails.
 */
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';

interface Upload {
  /**
   * A list because the file field is bound to it; register takes the first entry only.
   */
  files: File[];
  kind: string;
}

/** Only the file's name and size are sent: its content stays on the device. */
async function register({ files: [file] }: Upload) {
  // Nothing is sent without a file, even though the field is marked as required.
  if (!file) return undefined;
  const userId = actor.value?.userId ?? '';
  // Small files are raised to 0.01, so the size sent is never zero: 2048 bytes would be about
  // 0.002 and goes out as 0.01, as does an empty file.
  const fileSizeMb = Math.max(file.size / MEGABYTE, 0.01);
  const result = await companyData.call('POST /ai-cpa/documents', {
    body: { userId, filename: file.name, fileSizeMb },
  });
  return result.ok
    ? result
    : lang('Error: ', 'Hitilafu: ') + failureText(result, lang('Upload failed', 'Imeshindwa kupakia'));
}

export function cpaUploadDocument() {
  const initial: Upload = { files: [], kind: 'invoice' };
  return openFormDialog({
    id: 'cpaUploadOverlay',
    title: lang('Upload Document to AI CPA', 'Pakia Hati kwa AI CPA'),
    submitLabel: lang('Upload', 'Pakia'),
    columns: 1,
    initial,
    submit: register,
    // Uses the submitted values rather than the reply, so the name shown is that of the file on
    // the device.
    success: (_saved, { files, kind }) =>
      `${lang('Document registered: ', 'Hati imesajiliwa: ')}${files[0]?.name} (${kind})`,
    body: ({ fields }) => (
      <>
        <FileField
          required
          label={lang('Document File', 'Faili la Hati')}
          accept=".pdf,.csv,.xlsx,.xls,.jpg,.png"
          field={fields.files}
        />
        <SelectField
          label={lang('Document Type', 'Aina ya Hati')}
          field={fields.kind}
          options={[
            { value: 'invoice', label: WORDS.invoice() },
            { value: 'receipt', label: WORDS.receipt() },
            { value: 'bank_statement', label: lang('Bank Statement', 'Taarifa ya Benki') },
            { value: 'tax_return', label: lang('Tax Return', 'Ritani ya Kodi') },
            { value: 'other', label: lang('Other', 'Nyingine') },
          ]}
        />
      </>
    ),
  });
}
