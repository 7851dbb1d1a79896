/*
 * Opens the dialogs that file a document, correct its details or reject it. Filing gathers an
 * owner, a document type and either a file or a link; a chosen file is uploaded first, and the
 * register entry is then made from what the upload returns. The owner fields depend on one
 * another, so changing an outer choice clears the id picked under it. The kinds last filed stay in
 * module state and seed the next upload form.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { FiledDocument, FileOwner } from '#contract/microfinance/office/filed-document.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { saveChanges, withEditReason } from '../ask-reason.tsx';
import { uploadMedia } from '../files/uploads.ts';
import { applications, errorAndReason, lendingData } from '../lending-data.ts';
import { clientName } from '../names.ts';
import { ClientField } from '../pickers/record-pickers.tsx';
import { documentKinds, ownerKinds } from './document-words.ts';

/**
 * Values of the upload form. `entityId` is the owner that gets registered; `applicationId` only
 * narrows the search for a guarantor or collateral item and is not sent with the document.
 */
interface Filing extends FileOwner {
  /** Where a guarantor or an item of collateral is looked for. */
  applicationId: string;
  documentType: string;
  /**
   * Only the first entry is uploaded and registered.
   */
  files: File[];
  fileName: string;
  fileUrl: string;
}

/** The next form opens on these, since documents come in batches of a kind. */
let lastKinds = { entityType: 'client', documentType: 'national_id' };

const ownerRequired = () => lang('Entity type and entity ID are required', 'Jaza aina ya kitu na kitambulisho chake');

/**
 * Plays two parts: it picks the owner itself when the document belongs to an application, and it
 * picks the application in which a guarantor or collateral item is then looked for. The caller
 * decides which by the field it passes. The options stay undefined until the applications have
 * data.
 */
function ApplicationField(props: { field: Field<string>; onChange?: () => void }) {
  const options = applications.data?.map((one) => ({
    value: one.applicationId,
    label: one.applicationNumber,
    sub: clientName(one),
  }));
  return (
    <PickerField
      label={ownerKinds.label('application')}
      required={ownerRequired()}
      options={options}
      madeFrom={applications}
      {...props}
    />
  );
}

/**
 * Treats whatever is not a guarantor as collateral, so it must be reached only for those two
 * kinds; OwnerFields sees to that by rendering SecurityField for nothing else. Both branches keep
 * the Result shape, so the picker is given the state of the read as well as its rows.
 */
async function securityOptions({ entityType, applicationId }: Filing): Promise<Result<Option[]>> {
  const input = { bare: true, query: { applicationId } } as const;
  if (entityType === 'guarantor') {
    const found = await lendingData.rows('GET /mf/guarantors', 'guarantors?', input);
    return mapResult(found, (rows) =>
      rows.map((one) => ({ value: one.guarantorId, label: `${one.firstName} ${one.lastName}` })),
    );
  }
  const found = await lendingData.rows('GET /mf/collateral', 'collateral?', input);
  return mapResult(found, (rows) => rows.map((one) => ({ value: one.collateralId, label: one.description })));
}

function SecurityField({ values, field }: { values: Filing; field: Field<string> }) {
  // The kind and the application together decide the query, so these two are the dependencies;
  // typing a name or choosing a file does not call for a new read.
  const options = useResource(() => securityOptions(values), [values.entityType, values.applicationId]);
  return (
    <PickerField
      label={ownerKinds.label(values.entityType)}
      required={ownerRequired()}
      options={options.data}
      madeFrom={options}
      ofPeople
      field={field}
    />
  );
}

function OwnerFields({ fields, values }: { fields: Fields<Filing>; values: Filing }) {
  // An id means something only for its own kind of owner, and for a guarantor or collateral item
  // only within its application. Without this reset, switching from a client to a guarantor would
  // leave the client's id in `entityId`, and the document would be filed against it.
  const forget = () => (fields.entityId.value = '');
  // These two kinds take two steps: first the application, then the guarantor or item found in it.
  // The second picker appears only once `applicationId` is filled.
  const isSecurity = values.entityType === 'guarantor' || values.entityType === 'collateral';
  return (
    <>
      <SelectField<string>
        label={lang('Belongs to', 'Ni ya')}
        options={ownerKinds.options()}
        field={fields.entityType}
        onChange={forget}
      />
      {values.entityType === 'client' && <ClientField required={ownerRequired()} field={fields.entityId} />}
      {values.entityType === 'application' && <ApplicationField field={fields.entityId} />}
      {isSecurity && <ApplicationField field={fields.applicationId} onChange={forget} />}
      {isSecurity && values.applicationId && <SecurityField values={values} field={fields.entityId} />}
    </>
  );
}

/**
 * With no file, `upload` is undefined and the typed link is registered. With one, a failed upload
 * is returned as the form's own failure and the register is not called, so no entry is made for a
 * file that was not stored.
 */
async function fileInRegister({ entityType, entityId, documentType, files: [file], fileName, fileUrl }: Filing) {
  const upload = file && (await uploadMedia(file, { entityType, entityId }));
  if (upload && !upload.ok) return upload;
  // The order of the spread decides who wins: a `fileUrl` returned by the upload replaces the
  // typed link, and `fileName` comes last so that it overrides any name in the upload's data. A
  // blank name with scan.pdf chosen is registered as "scan.pdf"; a typed "Lease" stays "Lease".
  const stored = { fileUrl: fileUrl.trim(), ...upload?.data, fileName: fileName.trim() || (file?.name ?? '') };
  return lendingData.call('POST /mf/documents', {
    body: { ...stored, entityType, entityId, documentType, uploadedByUserId: actingUserId() },
  });
}

/**
 * The kinds carry over from the last filing but the owner's id starts empty, so the owner has to
 * be picked afresh for each document.
 */
export function uploadDocument() {
  const initial: Filing = { ...lastKinds, entityId: '', applicationId: '', files: [], fileName: '', fileUrl: '' };
  return openFormDialog({
    title: lang('Upload document', 'Pakia hati'),
    busyLabel: lang('Uploading file...', 'Inapakia faili...'),
    initial,
    // A chosen file supplies both name and address, so nothing is checked then. Without one, name
    // and link are both needed, and trimming makes a value of spaces count as empty.
    validate: ({ files, fileName, fileUrl }) =>
      files.length === 0 && {
        fileName: !fileName.trim() && lang('File name is required', 'Jina la faili linahitajika'),
        fileUrl:
          !fileUrl.trim() && lang('Select a file or provide a file URL', 'Chagua faili au weka kiungo cha faili'),
      },
    submit: fileInRegister,
    success: lang('Document uploaded!', 'Hati imepakiwa!'),
    // Tied to the save, so a form that is cancelled or fails leaves the remembered kinds as they
    // were.
    onSaved: (_saved, { entityType, documentType }) => (lastKinds = { entityType, documentType }),
    failure: errorAndReason(),
    // The placeholder shows the name that fileInRegister falls back to. Choosing a file hides the
    // link field, but a link typed earlier stays in the form's values.
    body: ({ fields, values }) => (
      <>
        <OwnerFields fields={fields} values={values} />
        <SelectField<string>
          label={lang('Document type', 'Aina ya hati')}
          options={documentKinds.options()}
          field={fields.documentType}
        />
        <TextField
          label={WORDS.name()}
          placeholder={values.files[0]?.name}
          field={fields.fileName}
          required={values.files.length === 0}
        />
        <FileField label={lang('File', 'Faili')} wide field={fields.files} />
        {values.files.length === 0 && (
          <TextField
            label={lang('Or a link to it', 'Au kiungo chake')}
            placeholder="https://"
            wide
            field={fields.fileUrl}
          />
        )}
      </>
    ),
  });
}

/**
 * Cuts a document down to the fields this form can change. The same function makes the initial
 * values and is handed to editedRecord, so a record read again takes the same shape as the one the
 * form opened with.
 */
const detailsOf = ({ documentType, fileName, description = '', expiryDate }: FiledDocument) => ({
  documentType,
  fileName,
  description,
  expiryDate: calendarDay(expiryDate),
});

const readDocument = (documentId: string) =>
  lendingData.call('GET /mf/documents/:documentId', { bare: true, params: { documentId } });

export function editDocumentDetails(document: FiledDocument) {
  const { documentType } = document;
  const usual: Option[] = documentKinds.options();
  // A stored type that the vocabulary lacks is put in front as an extra option, labelled from its
  // own code. Without it the select would have no option for the document's present value. A
  // stored "land_lease", say, comes ahead of the usual types.
  const kinds = usual.some(({ value }) => value === documentType)
    ? usual
    : [{ value: documentType, label: asWords(documentType) }, ...usual];
  // The whole document is passed as `params`, and the path's documentId comes from it. The body
  // holds the form's values plus the reason that withEditReason hands to the callback.
  return openFormDialog({
    title: lang('Edit document', 'Hariri hati'),
    submitLabel: saveChanges(),
    initial: detailsOf(document),
    record: editedRecord(readDocument, 'documentId', document, detailsOf),
    submit: withEditReason(lang('this document', 'hati hii'), (values, editReason) =>
      lendingData.call('PUT /mf/documents/:documentId', {
        bare: true,
        params: document,
        body: { ...values, editReason },
      }),
    ),
    success: lang('Document updated.', 'Hati imesasishwa.'),
    failure: errorAndReason(),
    body: ({ fields }) => (
      <>
        <TextField label={WORDS.name()} required wide field={fields.fileName} />
        <SelectField<string>
          label={lang('Document type', 'Aina ya hati')}
          options={kinds}
          field={fields.documentType}
        />
        <DateField label={lang('Expiry date', 'Tarehe ya kuisha')} field={fields.expiryDate} />
        <TextAreaField
          label={WORDS.description()}
          hint={lang('To replace the file itself, upload the new one.', 'Kubadilisha faili lenyewe, pakia jipya.')}
          rows={2}
          wide
          field={fields.description}
        />
      </>
    ),
  });
}

export function rejectDocument(document: FiledDocument) {
  return openFormDialog({
    title: lang('Reject Document', 'Kataa Nyaraka'),
    description: document.fileName,
    size: 'small',
    danger: true,
    submitLabel: WORDS.reject(),
    initial: { rejectionReason: '' },
    // The form's values are the request body as they stand, so the key in `initial` is also the
    // name of the field that is sent.
    submit: (body) =>
      lendingData.call('PATCH /mf/documents/:documentId/reject', { bare: true, params: document, body }),
    success: lang('Document rejected.', 'Hati imekataliwa.'),
    failure: errorAndReason(),
    body: ({ fields }) => (
      <TextAreaField
        label={lang('Rejection Reason', 'Sababu ya Kukataa')}
        required
        rows={4}
        field={fields.rejectionReason}
      />
    ),
  });
}
