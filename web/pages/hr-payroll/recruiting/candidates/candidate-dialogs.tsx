/*
 * Opens the dialogs for adding and editing a candidate. Both share one path: candidateValues turns
 * a record, or nothing, into complete form values, CandidateFields edits them, and profileOf turns
 * them back into a request body. Adding also carries the job the candidate applies to, which
 * editing leaves untouched. A new profile field therefore has to be added in all three places.
 */
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { lang } from '#core/language.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CountryField } from '../countries.tsx';
import { JobField } from '../record-pickers.tsx';
import { findJob, candidates } from '../recruiting-records.ts';
import { editWording, GENDERS, SOURCES } from '../recruiting-terms.ts';

function candidateValues(candidate: Partial<ServedCandidate> = {}) {
  // The ?? keeps a real 0, so zero years of experience stays 0, while a missing number becomes
  // null, which the nullable number fields accept as blank.
  return {
    fullName: candidate.fullName ?? '',
    email: candidate.email ?? '',
    phone: candidate.phone ?? '',
    source: candidate.source ?? 'manual',
    gender: candidate.gender ?? '',
    experienceYears: candidate.experienceYears ?? null,
    nationality: candidate.nationality ?? '',
    candidateLocation: candidate.candidateLocation ?? '',
    locationCity: candidate.locationCity ?? '',
    expectedSalary: candidate.expectedSalary ?? null,
  };
}

/**
 * Derived from the function, so the form fields and profileOf are checked against the values it
 * really returns.
 */
type CandidateValues = ReturnType<typeof candidateValues>;

/**
 * On an edit the stored record goes along to filledIn together with gender, experience and salary;
 * for a new candidate there is none.
 */
function profileOf(
  { source, gender, experienceYears, expectedSalary, ...texts }: CandidateValues,
  stored?: ServedCandidate,
) {
  // The texts are sent even when blank after trimming, so clearing a phone number in the form
  // reaches the server as a cleared value.
  return {
    source,
    fullName: texts.fullName.trim(),
    email: texts.email.trim(),
    phone: texts.phone.trim(),
    nationality: texts.nationality.trim(),
    candidateLocation: texts.candidateLocation.trim(),
    locationCity: texts.locationCity.trim(),
    ...filledIn({ gender, experienceYears, expectedSalary }, stored),
  };
}

function CandidateFields({ fields }: { fields: Fields<CandidateValues> }) {
  return (
    <>
      <TextField label={lang('Full Name', 'Jina Kamili')} field={fields.fullName} required />
      <TextField label={WORDS.email()} type="email" field={fields.email} />
      <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
      <SelectField label={lang('Source', 'Chanzo')} options={SOURCES.options()} field={fields.source} />
      <SelectField label={lang('Gender', 'Jinsia')} options={GENDERS.options()} field={fields.gender} />
      <NumberField label={lang('Experience (yrs)', 'Uzoefu (miaka)')} nullable min={0} field={fields.experienceYears} />
      <CountryField
        label={lang('Nationality (ISO-2)', 'Uraia (ISO-2)')}
        placeholder={lang('e.g. TZ', 'mf. TZ')}
        field={fields.nationality}
      />
      <CountryField
        label={lang('Location country (ISO-2)', 'Nchi anayoishi (ISO-2)')}
        placeholder={lang('e.g. KE', 'mf. KE')}
        field={fields.candidateLocation}
      />
      <TextField
        label={lang('Location city', 'Mji anaoishi')}
        placeholder={lang('e.g. Nairobi', 'mf. Nairobi')}
        field={fields.locationCity}
      />
      <NumberField
        label={lang('Expected Salary (TZS)', 'Mshahara Anaotarajia (TZS)')}
        nullable
        min={0}
        field={fields.expectedSalary}
      />
    </>
  );
}

/**
 * Called with a job, the dialog names it and files the candidate there; called without one, it
 * shows a job picker as its first field.
 */
export function openNewCandidate(requisitionId = ''): void {
  void openFormDialog({
    title: lang('Add Candidate', 'Ongeza Mwombaji'),
    description: findJob(requisitionId)?.title,
    submitLabel: lang('Add Candidate', 'Ongeza Mwombaji'),
    busyLabel: lang('Adding…', 'Inaongeza…'),
    initial: { ...candidateValues(), requisitionId },
    // The job comes from the form values, since the picker may have set it. The new name keeps it
    // apart from the outer requisitionId, which is just the starting value.
    submit: ({ requisitionId: chosenId, ...values }) =>
      hrData.call('POST /hr-payroll/candidates', { body: { requisitionId: chosenId, ...profileOf(values) } }),
    failure: lang('Could not add.', 'Imeshindwa kuongeza.'),
    success: lang('Candidate added', 'Mwombaji ameongezwa'),
    // The test uses the outer argument and not the field, so the picker stays in place after a job
    // has been chosen.
    body: ({ fields }) => (
      <>
        {!requisitionId && <JobField wide field={fields.requisitionId} />}
        <CandidateFields fields={fields} />
      </>
    ),
  });
}

export function editCandidate(candidate: ServedCandidate): void {
  // The shared wording is spread first, so the title and the other keys below take precedence over
  // it. The same candidateValues serves the initial values and editedRecord, which keeps the two
  // in one shape.
  void openFormDialog({
    ...editWording(),
    title: lang('Edit Candidate', 'Hariri Mwombaji'),
    description: candidate.requisitionTitle,
    initial: candidateValues(candidate),
    record: editedRecord(candidates, 'candidateId', candidate, candidateValues),
    // The whole candidate is passed as params because its candidateId fills the placeholder in the
    // path.
    submit: (values) =>
      hrData.call('PATCH /hr-payroll/candidates/:candidateId', {
        params: candidate,
        body: profileOf(values, candidate),
      }),
    success: lang('Candidate updated', 'Mwombaji amesasishwa'),
    body: ({ fields }) => <CandidateFields fields={fields} />,
  });
}
