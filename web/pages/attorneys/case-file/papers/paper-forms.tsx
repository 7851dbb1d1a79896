/*
 * Opens the dialogs that write a case's papers: recording, editing and completing a filing, and
 * adding a document. A plain function or object gives each dialog its starting values, and submit
 * turns the edited values into a request to the firm's API, or into an upload run when files were
 * chosen. Days live in the form as text from dayAndTimeOf and go back through instantOf on the way
 * out. The two dialogs that change an existing filing also give editedRecord a loader that reads
 * the case again.
 */
import {
  type CaseDocument,
  type Filing,
  type MatterPack,
  MAX_FILE_MEGABYTES,
} from '#contract/attorneys/case-records.ts';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { uploadName } from '#contract/filing-pro/uploaded-document.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { firm, readCase } from '../../firm-data.ts';
import { firmFailure, titleNeeded } from '../../firm-failures.ts';
import { textsToSend } from '../../form-values.ts';
import { shownName } from '../../labels/human-label.ts';
import { documentCategories } from '../../labels/terms.ts';
import { uploadInTurn } from '../../stored-files.ts';
import { filingTypes } from '../case-terms.ts';

/**
 * Turns a filing into form values, with a fallback for each optional part. It takes a Partial so
 * that an empty object gives the blank form for a new filing, typed as a pleading. The edit dialog
 * uses it twice, for its starting values and inside editedRecord, so both see the stored filing in
 * the same shape.
 */
const filingValues = (filing: Partial<Filing>) => ({
  title: filing.title ?? '',
  type: filing.type ?? ('pleading' as const),
  notes: filing.notes ?? '',
  due: dayAndTimeOf(filing.dueAt),
  filed: dayAndTimeOf(filing.filedAt),
  served: dayAndTimeOf(filing.servedAt),
});

/**
 * Shared by the record and edit dialogs. The field names come from the return type of
 * filingValues, so a field added or renamed there is checked here by the compiler.
 */
const FilingFields = ({ fields }: { fields: Fields<ReturnType<typeof filingValues>> }) => (
  <>
    <TextField wide required={titleNeeded()} field={fields.title} label={lang('Title', 'Kichwa')} />
    <SelectField field={fields.type} label={WORDS.type()} options={filingTypes.options()} />
    <DateTimeField field={fields.due} label={lang('Due', 'Mwisho')} />
    <DateTimeField field={fields.filed} label={lang('Filed', 'Limewasilishwa')} />
    <DateTimeField field={fields.served} label={lang('Served', 'Limekabidhiwa')} />
    <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
  </>
);

export function openFilingForm({ detail }: MatterPack) {
  return openFormDialog({
    title: lang('Record filing', 'Rekodi wasilisho'),
    size: 'large',
    initial: filingValues({}),
    submit({ title, type, notes, due, filed, served }) {
      // The form's short names become the API's names here: filed turns into filedAt, served into
      // servedAt and due into dueAt. These four may be left blank, so they pass through
      // textsToSend, while title and type are put in the body directly.
      const optional = textsToSend({
        notes,
        filedAt: instantOf(filed),
        servedAt: instantOf(served),
        dueAt: instantOf(due),
      });
      return firm.call('POST /attorneys/matters/:matterId/filings', {
        params: { matterId: detail.matterId },
        body: { title: title.trim(), type, ...optional },
      });
    },
    success: lang('Filing recorded', 'Wasilisho limerekodiwa'),
    failure: firmFailure(),
    body: ({ fields }) => <FilingFields fields={fields} />,
  });
}

/**
 * Gives back a loader, not a list: nothing is read until the returned function is called, and each
 * call reads the case anew instead of using the filings already in the pack. A case without
 * filings counts as an empty list.
 */
const filingsOf =
  ({ detail }: MatterPack) =>
  async () =>
    mapResult(await readCase(detail.matterId), ({ filings = [] }) => filings);

export function openFilingChanges(pack: MatterPack, filing: Filing) {
  return openFormDialog({
    title: lang('Edit filing', 'Hariri wasilisho'),
    size: 'large',
    initial: filingValues(filing),
    record: editedRecord(filingsOf(pack), 'filingId', filing, filingValues),
    // Unlike the record dialog, this sends the fields without textsToSend. Trimmed notes are in
    // the body even when the user has emptied them, so clearing the box reaches the server as a
    // change.
    submit: ({ title, type, notes, due, filed, served }) =>
      firm.call('PATCH /attorneys/filings/:filingId', {
        params: { filingId: filing.filingId },
        body: {
          title: title.trim(),
          type,
          notes: notes.trim(),
          dueAt: instantOf(due),
          filedAt: instantOf(filed),
          servedAt: instantOf(served),
        },
      }),
    success: lang('Filing updated', 'Wasilisho limesasishwa'),
    failure: firmFailure(),
    body: ({ fields }) => <FilingFields fields={fields} />,
  });
}

/** The same filing is sent again with its day, which completes it. */
export function openFiledForm(pack: MatterPack, filing: Filing) {
  // Read once, when the dialog opens. valuesOf runs for the starting values and is also handed to
  // editedRecord, and a clock read inside it could give two different days for the same unfiled
  // filing.
  const proposed = dayAndTimeOf(now());
  // Keeps the filing's other facts in their stored form and turns just the filing day into field
  // text. A filing with no filedAt starts at the proposed moment; one that has a day keeps it.
  const valuesOf = ({ title, type, dueAt, servedAt, notes, filedAt }: Filing) => ({
    title,
    type,
    dueAt,
    servedAt,
    notes,
    filed: dayAndTimeOf(filedAt) || proposed,
  });
  return openFormDialog({
    title: lang('Mark as filed', 'Weka kuwa limewasilishwa'),
    description: shownName(filing.title),
    initial: valuesOf(filing),
    record: editedRecord(filingsOf(pack), 'filingId', filing, valuesOf),
    // The dialog shows one field, but its values hold title, type, dueAt, servedAt and notes too,
    // and unchanged carries them back as they were stored. The filingId in the body is what ties
    // this POST to the existing filing, as the path names just the matter.
    submit: ({ filed, ...unchanged }) =>
      firm.call('POST /attorneys/matters/:matterId/filings', {
        params: { matterId: pack.detail.matterId },
        body: { ...unchanged, filedAt: instantOf(filed), filingId: filing.filingId },
      }),
    success: lang('Marked as filed', 'Limewekwa kuwa limewasilishwa'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <DateTimeField
        wide
        field={fields.filed}
        label={lang('Filed', 'Limewasilishwa')}
        required={lang('Pick the date of filing.', 'Chagua tarehe ya kuwasilisha.')}
      />
    ),
  });
}

/**
 * What the document dialog holds while it is open. The last three members are the rival sources of
 * the document: chosen files, a stored file's id, or a link.
 */
type DocumentValues = Pick<CaseDocument, 'title' | 'category' | 'clientVisible'> & {
  notes: string;
  files: File[];
  filingProFileId: string;
  externalUrl: string;
};

/**
 * Options for the stored-file picker. The value is the docId that is later sent as
 * filingProFileId, and the label is the text the dialog offers as a title when the option is
 * picked.
 */
async function storedFileOptions() {
  const uploads = await companyData.rows('GET /filing-pro/uploaded-docs', 'docs?');
  return mapResult(uploads, (rows) => rows.map((upload) => ({ value: upload.docId, label: uploadName(upload) })));
}

/** A chosen file goes before a stored one and a link. */
function saveDocument(
  matterId: string,
  { title, notes, files, filingProFileId, externalUrl, ...rest }: DocumentValues,
): Promise<Result> {
  const params = { matterId };
  // Built once and shared by both routes below. The title is set last and falls back to the first
  // file's name: a title of spaces with deed.pdf chosen first gives "deed.pdf". The stored file
  // and the link are taken out of rest, so they can't slip into an upload.
  const facts = { ...rest, ...textsToSend({ notes }), title: title.trim() || (files[0]?.name ?? '') };
  // With no file chosen, the document is a record that points at a stored file or a link, and one
  // request is enough.
  if (files.length === 0)
    return firm.call('POST /attorneys/matters/:matterId/documents', {
      params,
      body: { ...facts, ...textsToSend({ filingProFileId, externalUrl }) },
    });
  // The file's own parts are spread after the shared facts, so they win wherever both have the
  // same key.
  return uploadInTurn(files, (file) =>
    firm.call('POST /attorneys/matters/:matterId/documents/upload', { params, body: { ...facts, ...file } }),
  );
}

export function openDocumentForm({ detail }: MatterPack) {
  // Made once per dialog and shared by the file field and the stored-file picker, so both fill the
  // title through the same helper.
  const fillTitle = createFillIn<string>();
  const initial: DocumentValues = {
    title: '',
    category: 'other',
    clientVisible: false,
    notes: '',
    files: [],
    filingProFileId: '',
    externalUrl: '',
  };
  return openFormDialog({
    title: lang('Add document', 'Ongeza waraka'),
    initial,
    submit: (values) => saveDocument(detail.matterId, values),
    success: lang('Document linked', 'Waraka umeunganishwa'),
    failure: firmFailure(),
    body({ fields, values }) {
      // A chosen file hides the other two sources and makes the title optional. This matches
      // saveDocument, which ignores a stored file or link picked earlier once there is a file, and
      // takes the title from the file's name if none was typed. The title's placeholder shows that
      // name beforehand.
      const hasFile = values.files.length > 0;
      return (
        <>
          <FileField
            wide
            field={fields.files}
            label={lang('File', 'Faili')}
            maxMegabytes={MAX_FILE_MEGABYTES}
            onChange={() => fillTitle(fields.title, '')}
          />
          {!hasFile && (
            <PickerField
              wide
              field={fields.filingProFileId}
              label={lang('Or a stored file', 'Au faili lililohifadhiwa')}
              load={storedFileOptions}
              onSelect={({ label }) => fillTitle(fields.title, label)}
            />
          )}
          {!hasFile && (
            <TextField
              wide
              type="url"
              field={fields.externalUrl}
              label={lang('Or a link', 'Au kiungo')}
              placeholder="https://"
            />
          )}
          <TextField
            field={fields.title}
            required={!hasFile && titleNeeded()}
            label={lang('Title', 'Kichwa')}
            placeholder={values.files[0]?.name}
          />
          <SelectField field={fields.category} label={WORDS.category()} options={documentCategories.options()} />
          <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
          <CheckboxField
            wide
            field={fields.clientVisible}
            label={lang('The client can see it on the portal', 'Mteja anaweza kuuona kwenye portal')}
          />
        </>
      );
    },
  });
}
