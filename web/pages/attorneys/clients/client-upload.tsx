/*
 * Opens a dialog that stores files for a client, either in the client's own file or under one of
 * the cases passed in. The form values go from the dialog to uploadClientFiles, which leaves out
 * files that are too big, sends the others through uploadInTurn and picks the route by whether a
 * case was chosen. The number of stored files then goes to savedText, which words the success
 * message by the chosen visibility.
 */
import type { CaseDocument } from '#contract/attorneys/case-records.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { lang } from '#core/language.ts';
import { memberName } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { caseLabel } from '../labels/record-names.ts';
import { documentCategories } from '../labels/terms.ts';
import { isTooBig, tooBigText, uploadInTurn } from '../stored-files.ts';

interface Upload {
  files: File[];
  /**
   * Empty stands for the client's own file, the value carried by the first option of placesOf.
   */
  matterId: string;
  visibility: 'firm' | 'portal';
  category: CaseDocument['category'];
  /**
   * Counts only when a single file is sent and the text is not blank; otherwise a document is
   * titled with its file name.
   */
  title: string;
}

function uploadClientFiles(clientId: string, { files, matterId, visibility, category, title }: Upload) {
  // With three files chosen and one too big, two are sent, and the title rule below goes by those
  // two.
  const fitting = files.filter((file) => !isTooBig(file));
  // Answers a text instead of an upload when nothing is left to send, so no request is made.
  if (fitting.length === 0) return tooBigText(files);
  return uploadInTurn(fitting, (file) => {
    const body = {
      ...file,
      matterId,
      clientId,
      title: (fitting.length === 1 && title.trim()) || file.fileName,
      category,
      clientVisible: visibility === 'portal',
      ...textsToSend({ uploadedByName: memberName() }),
    };
    // A chosen case goes into the path as well as the body; an empty matterId would leave the path
    // without its id, so it takes the route without a case.
    return matterId
      ? firm.call('POST /attorneys/matters/:matterId/documents/upload', { params: { matterId }, body })
      : firm.call('POST /attorneys/documents/upload', { body });
  });
}

function placesOf(cases: Matter[]): Option[] {
  return [
    { value: '', label: lang('Client file', 'Faili la mteja') },
    ...cases.map((matter) => ({ value: matter.matterId, label: `${lang('Case', 'Shauri')}: ${caseLabel(matter)}` })),
  ];
}

function savedText(count: number, { visibility }: Upload): string {
  const saved =
    visibility === 'portal'
      ? lang(
          'Files saved — the client can see them on their portal',
          'Mafaili yamehifadhiwa — mteja anaweza kuyaona kwenye portal yake',
        )
      : lang('Files saved to the client', 'Mafaili yamehifadhiwa kwa mteja');
  // The count shows when files were left out: two stored of three chosen ends in "(2)".
  return `${saved} (${count})`;
}

/** Resolves with the number of files stored. */
export function openClientUpload(clientId: string, cases: Matter[]) {
  return openFormDialog<Upload, number>({
    title: lang('Upload file', 'Pakia faili'),
    busyLabel: lang('Uploading…', 'Inapakia…'),
    initial: { files: [], matterId: '', visibility: 'firm', category: 'other', title: '' },
    submit: (upload) => uploadClientFiles(clientId, upload),
    success: savedText,
    failure: firmFailure(),
    // The body follows the chosen files: the hint shows as soon as one is too big, and the title
    // field goes away at the second file.
    body: ({ fields, values: { files } }) => (
      <>
        <FileField
          wide
          multiple
          required
          field={fields.files}
          label={lang('Files', 'Faili')}
          hint={files.some(isTooBig) && <Text tone="danger">{tooBigText(files)}</Text>}
        />
        <SelectField field={fields.matterId} label={lang('File under', 'Weka chini ya')} options={placesOf(cases)} />
        <SelectField field={fields.category} label={WORDS.category()} options={documentCategories.options()} />
        {files.length < 2 && <TextField wide field={fields.title} label={lang('Title', 'Kichwa')} />}
        <RadioField
          wide
          field={fields.visibility}
          label={lang('Who can see it', 'Nani anaweza kuona')}
          options={[
            { value: 'firm', label: lang('Firm only', 'Kampuni pekee') },
            { value: 'portal', label: lang('The client too, on their portal', 'Na mteja pia, kwenye portal yake') },
          ]}
        />
      </>
    ),
  });
}
