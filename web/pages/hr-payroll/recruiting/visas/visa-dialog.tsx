/*
 * Holds the visa records and the form that adds or edits one. The visas resource loads the list. A
 * dialog turns a record, or nothing, into form values with visaValues, shows them through
 * VisaFields, and turns them back into a request body with visaBody when the user submits. Adding
 * and editing share these three steps and differ in their starting values, request and wording.
 * Neither refreshes the list itself; that is left to the follow wrapper around visas.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { ServedVisa } from '#contract/recruiting/follow-up-requests.ts';
import type { Visa } from '#contract/recruiting/visa.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { CountryField } from '../countries.tsx';
import { CandidateField } from '../record-pickers.tsx';
import { editWording } from '../recruiting-terms.ts';

/**
 * Each entry holds the English and the Swahili label. The keys are typed by Visa['visaType'], and
 * the same vocabulary fills the select here and labels the Type column of the visa list.
 */
export const VISA_TYPES = vocabulary<Visa['visaType']>({
  work_permit: ['Work Permit', 'Kibali cha Kazi'],
  residence_permit: ['Residence Permit', 'Kibali cha Ukaazi'],
  business: ['Business', 'Biashara'],
  student: ['Student', 'Mwanafunzi'],
  dependent: ['Dependent', 'Mtegemezi'],
  other: ['Other', 'Nyingine'],
});

/**
 * The third member is the tone of the status badge in the list. The order here is also the order
 * in which the row menu offers the statuses.
 */
export const VISA_STATUSES = vocabulary<Visa['status']>({
  not_started: ['Not started', 'Haijaanza', 'neutral'],
  in_progress: ['In progress', 'Inaendelea', 'warning'],
  submitted: ['Submitted', 'Imewasilishwa', 'info'],
  approved: ['Approved', 'Imeidhinishwa', 'success'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  expired: ['Expired', 'Imeisha muda', 'danger'],
});

/**
 * Gives a value to every control, so that a missing member becomes an empty string, or the first
 * choice for type and status. Called without a visa it yields a blank form: work_permit,
 * not_started and empty texts. It is also handed to editedRecord, so a stored visa is put in the
 * same shape as the form before the two are used together.
 */
function visaValues(visa: Partial<ServedVisa> = {}) {
  return {
    personName: visa.personName ?? '',
    candidateId: visa.candidateId ?? '',
    nationality: visa.nationality ?? '',
    country: visa.country ?? '',
    visaType: visa.visaType ?? 'work_permit',
    status: visa.status ?? 'not_started',
    permitNumber: visa.permitNumber ?? '',
    issueDate: calendarDay(visa.issueDate),
    expiryDate: calendarDay(visa.expiryDate),
    note: visa.note ?? '',
  };
}

type VisaValues = ReturnType<typeof visaValues>;

/**
 * The four named members are sent on every save, with the texts trimmed, so "  TZ " goes out as
 * "TZ". The rest pass through filledIn together with the stored visa, which exists only when
 * editing; without it filledIn cannot know that a field was emptied.
 */
function visaBody({ personName, country, visaType, status, ...optional }: VisaValues, stored?: ServedVisa) {
  return {
    personName: personName.trim(),
    country: country.trim(),
    visaType,
    status,
    ...filledIn(optional, stored),
  };
}

/**
 * The person is one control over two fields: a picked candidate sets candidateId, while personName
 * also allows a typed name. The expiry date takes the issue date now in the form as its minimum,
 * so that limit follows each change of the issue date.
 */
function VisaFields({ fields }: { fields: Fields<VisaValues> }) {
  return (
    <>
      <CandidateField
        wide
        label={lang('Person', 'Mtu')}
        placeholder={lang('Pick candidate or type name…', 'Chagua mwombaji au andika jina…')}
        required={lang('Enter a person name.', 'Andika jina la mtu.')}
        field={fields.candidateId}
        nameField={fields.personName}
      />
      <CountryField
        label={lang('Nationality (ISO-2)', 'Uraia (ISO-2)')}
        placeholder={lang('e.g. IN', 'mf. IN')}
        field={fields.nationality}
      />
      <CountryField
        label={lang('Destination country (ISO-2)', 'Nchi anayokwenda (ISO-2)')}
        placeholder={lang('e.g. TZ', 'mf. TZ')}
        required={lang('Destination country is required.', 'Nchi anayokwenda inahitajika.')}
        field={fields.country}
      />
      <SelectField label={lang('Visa Type', 'Aina ya Viza')} options={VISA_TYPES.options()} field={fields.visaType} />
      <SelectField label={WORDS.status()} options={VISA_STATUSES.options()} field={fields.status} />
      <TextField wide label={lang('Permit #', 'Namba ya Kibali')} field={fields.permitNumber} />
      <DateField label={lang('Issue Date', 'Tarehe ya Kutolewa')} field={fields.issueDate} />
      <DateField
        label={lang('Expiry Date', 'Tarehe ya Kuisha')}
        field={fields.expiryDate}
        min={fields.issueDate.value}
      />
      <TextAreaField label={lang('Note', 'Maelezo')} field={fields.note} />
    </>
  );
}

/**
 * The reply may carry the list as visas or as items; with neither, the list is empty. The followed
 * path is the one that the create, update and delete calls start with, so it must change together
 * with them.
 */
export const visas = follow(
  createResource(async () =>
    mapResult(await hrData.call('GET /hr-payroll/visas'), (reply) => reply.visas ?? reply.items ?? []),
  ),
  '/hr-payroll/visas',
);

export function openNewVisa(): void {
  void openFormDialog({
    title: lang('Add Visa', 'Ongeza Viza'),
    submitLabel: lang('Add Visa', 'Ongeza Viza'),
    busyLabel: WORDS.saving(),
    initial: visaValues(),
    // createdByUserId is added when the user submits, not when the dialog opens, and sits after
    // the spread so that nothing in the body can replace it.
    submit: (values) =>
      hrData.call('POST /hr-payroll/visas', { body: { ...visaBody(values), createdByUserId: actingUserId() } }),
    failure: lang('Could not add.', 'Imeshindwa kuongeza.'),
    success: lang('Visa added', 'Viza imeongezwa'),
    body: ({ fields }) => <VisaFields fields={fields} />,
  });
}

export function editVisa(visa: ServedVisa): void {
  void openFormDialog({
    ...editWording(),
    title: lang('Edit Visa', 'Hariri Viza'),
    initial: visaValues(visa),
    record: editedRecord(visas, 'visaId', visa, visaValues),
    // The visa itself serves as params and supplies visaId for the path. It is passed to visaBody
    // as well, as the stored record to compare with.
    submit: (values) => hrData.call('PATCH /hr-payroll/visas/:visaId', { params: visa, body: visaBody(values, visa) }),
    success: lang('Visa updated', 'Viza imesasishwa'),
    body: ({ fields }) => <VisaFields fields={fields} />,
  });
}
