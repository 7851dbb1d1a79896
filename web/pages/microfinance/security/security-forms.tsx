/*
 * Provides the add and edit dialogs for guarantors and collateral, together with the message shown
 * after saving. The dialogs make no saving request themselves: they turn form values into an entry
 * of fields and files and pass it to the caller's save function. This lets the same form write to
 * the server or just fill a list in an application not yet created. For a stored record,
 * editedRecord is also given a way to read the matching rows and to turn a record into form
 * values.
 */
import type { CollateralInput, GuarantorInput } from '#contract/microfinance/applications/application-requests.ts';
import type { Collateral, Guarantor } from '#contract/microfinance/applications/application.ts';
import { tanzanianPhone } from '#contract/microfinance/clients/identity.ts';
import { lang } from '#core/language.ts';
import { identityKinds } from '#features/identity/identity-fields.tsx';
import { TanzanianPhoneField } from '#features/identity/phone-field.tsx';
import { propertyKinds, relationships } from '#features/microfinance/client-terms.ts';
import { clearableTexts, textsOf } from '#features/microfinance/form-values.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { SubmitOutcome } from '#ui/form/form-save.ts';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SupportingFilesField } from '../files/supporting-files.tsx';
import { fileError } from '../files/uploads.ts';
import { serverReason, lendingData } from '../lending-data.ts';
import type { LostFile, WithFiles } from './security-requests.ts';

/**
 * The outcome may come at once or as a promise, so a function that makes no request, such as
 * succeed, fits as well as one that calls the server.
 */
type Save<Body, Saved> = (entry: WithFiles<Body>) => SubmitOutcome<Saved> | Promise<SubmitOutcome<Saved>>;

/** After a save whose files may have failed. It says nothing when the form was cancelled. */
export function announceStored(lostFiles: LostFile[] | undefined, success: string): void {
  const opening = lang('Upload failed: ', 'Upakiaji umeshindwa: ');
  const describe = (lost: LostFile) => fileError(lost, `${opening}${lost.fileName}: `);
  // Three cases are told apart here. A list with entries gives one error toast with a line for
  // each lost file, and no success message. An empty list has length 0 and falls through to the
  // second test, where it is still truthy and shows the success. Undefined fails both tests.
  if (lostFiles?.length) toast(lostFiles.map(describe).join('\n'), 'error');
  else if (lostFiles) toast(success);
}

const GUARANTOR_TEXTS = [
  'firstName',
  'lastName',
  'nationalId',
  'phoneNumber',
  'occupation',
  'employer',
  'collateralDescription',
] as const;

/**
 * Gives every field a starting value, so an empty entry yields a blank form. The two select fields
 * use || because an empty string needs the default too, while the amounts use ?? so that a stored
 * 0 stays 0 and is not mistaken for an empty box.
 */
function guarantorValues({ body = {}, files = [] }: Partial<WithFiles<Partial<GuarantorInput>>>) {
  return {
    ...textsOf(GUARANTOR_TEXTS, body),
    nationalIdType: body.nationalIdType || 'nida',
    relationship: body.relationship || 'other',
    monthlyIncome: body.monthlyIncome ?? null,
    collateralValue: body.collateralValue ?? null,
    files,
  };
}

/** What is optional is sent only when filled. */
function guarantorInput(values: ReturnType<typeof guarantorValues>): GuarantorInput {
  // Texts are kept when they are not empty, but amounts are compared with null, so 0 counts as
  // filled. An empty employer with a monthly income of 0 gives a body with monthlyIncome 0 and no
  // employer key. An edit relies on the missing keys to know which stored values to clear.
  const { employer, collateralDescription } = clearableTexts(['employer', 'collateralDescription'], values);
  const { nationalIdType, relationship, monthlyIncome, collateralValue } = values;
  return {
    firstName: values.firstName.trim(),
    lastName: values.lastName.trim(),
    nationalId: values.nationalId.trim(),
    nationalIdType,
    phoneNumber: tanzanianPhone(values.phoneNumber),
    relationship,
    occupation: values.occupation.trim(),
    ...(employer && { employer }),
    ...(monthlyIncome !== null && { monthlyIncome }),
    ...(collateralDescription && { collateralDescription }),
    ...(collateralValue !== null && { collateralValue }),
  };
}

/**
 * The arguments set the mode. An empty entry opens a blank form for adding, a body alone edits an
 * entry that is not stored yet, and a body with stored edits a saved record. The title therefore
 * depends on the body and not on stored. The promise gives what save answered, or undefined when
 * the user cancels.
 */
export function openGuarantorForm<Saved>(
  entry: Partial<WithFiles<GuarantorInput>>,
  save: Save<GuarantorInput, Saved>,
  stored?: Guarantor,
) {
  // Narrows the rows read for the edited record to its own loan and application; both are
  // undefined when nothing is stored.
  const query = { loanId: stored?.loanId, applicationId: stored?.applicationId };
  const nameRequired = lang('Guarantor name required', 'Jina la mdhamini linahitajika');
  return openFormDialog({
    title: entry.body ? lang('Edit guarantor', 'Hariri mdhamini') : lang('Add guarantor', 'Ongeza mdhamini'),
    initial: guarantorValues(entry),
    record: editedRecord(
      () => lendingData.rows('GET /mf/guarantors', 'guarantors?', { query, bare: true }),
      'guarantorId',
      stored,
      (body) => guarantorValues({ body }),
    ),
    // The save function gets the trimmed and converted input and not the raw form values, with the
    // files kept outside the body.
    submit: (values) => save({ body: guarantorInput(values), files: values.files }),
    failure: serverReason(),
    // The required fields match the ones that guarantorInput sends without a condition. ID type
    // and relationship carry no such mark because guarantorValues already fills them in.
    body: ({ fields }) => (
      <>
        <TextField label={lang('First name', 'Jina la kwanza')} required={nameRequired} field={fields.firstName} />
        <TextField label={lang('Last name', 'Jina la mwisho')} required={nameRequired} field={fields.lastName} />
        <SelectField<string>
          label={lang('ID type', 'Aina ya kitambulisho')}
          options={identityKinds.options()}
          field={fields.nationalIdType}
        />
        <TextField
          label={lang('ID number', 'Namba ya kitambulisho')}
          required={lang('National ID required', 'Namba ya kitambulisho inahitajika')}
          field={fields.nationalId}
        />
        <TanzanianPhoneField
          label={WORDS.phone()}
          required={lang('Phone number required', 'Namba ya simu inahitajika')}
          field={fields.phoneNumber}
        />
        <SelectField<string>
          label={lang('Relationship', 'Uhusiano')}
          options={relationships.options()}
          field={fields.relationship}
        />
        <TextField
          label={lang('Occupation', 'Kazi')}
          required={lang('Occupation required', 'Kazi ya mdhamini inahitajika')}
          field={fields.occupation}
        />
        <TextField label={lang('Employer', 'Mwajiri')} field={fields.employer} />
        <MoneyField label={lang('Monthly income', 'Kipato cha mwezi')} nullable wide field={fields.monthlyIncome} />
        <TextField label={lang('What they pledge', 'Anachoweka dhamana')} field={fields.collateralDescription} />
        <MoneyField label={lang('Its value', 'Thamani yake')} nullable field={fields.collateralValue} />
        <SupportingFilesField prefix="guarantor" field={fields.files} />
      </>
    ),
  });
}

/**
 * Only the texts that may be left empty belong here, since submit passes this list to
 * clearableTexts. Type and description are required, so they are added just for reading the
 * starting values.
 */
const COLLATERAL_TEXTS = ['ownerName', 'registrationNumber', 'location'] as const;

/**
 * A new item starts with an estimate of 0, which is below the field's minimum of 1, so a real
 * amount has to be entered. The forced-sale value is optional and starts as null.
 */
const collateralValues = (stored?: CollateralInput) => ({
  ...textsOf([...COLLATERAL_TEXTS, 'description', 'type'], stored),
  estimatedValue: stored?.estimatedValue ?? 0,
  forcedSaleValue: stored?.forcedSaleValue ?? null,
});

/**
 * Unlike the guarantor form, this one keeps the key of an emptied field in the body, so an edit
 * needs no separate set of nulls.
 */
export function openCollateralForm<Saved>(
  { body, files = [] }: Partial<WithFiles<CollateralInput>>,
  save: Save<CollateralInput, Saved>,
  stored?: Collateral,
) {
  // Serves the same purpose as in the guarantor form: finding the current copy of the record being
  // edited.
  const query = { loanId: stored?.loanId, applicationId: stored?.applicationId };
  return openFormDialog({
    title: body ? lang('Edit collateral', 'Hariri dhamana') : lang('Add collateral', 'Ongeza dhamana'),
    initial: { ...collateralValues(body), files },
    record: editedRecord(
      () => lendingData.rows('GET /mf/collateral', 'collateral?', { query, bare: true }),
      'collateralId',
      stored,
      collateralValues,
    ),
    // Taking files out of the values keeps File objects out of the request body. The cleared texts
    // are spread last so that they replace the raw ones.
    submit: ({ files: chosen, ...values }) =>
      save({ body: { ...values, ...clearableTexts(COLLATERAL_TEXTS, values) }, files: chosen }),
    failure: serverReason(),
    body: ({ fields }) => (
      <>
        <SelectField<string> label={WORDS.type()} required options={propertyKinds.options()} field={fields.type} />
        <TextField label={WORDS.description()} required field={fields.description} />
        <MoneyField
          label={lang('Estimated value', 'Thamani iliyokadiriwa')}
          required
          min={1}
          field={fields.estimatedValue}
        />
        <MoneyField
          label={lang('Forced-sale value', 'Thamani ya mauzo ya haraka')}
          nullable
          field={fields.forcedSaleValue}
        />
        <TextField label={lang('Owner, if not the client', 'Mmiliki, kama si mteja')} field={fields.ownerName} />
        <TextField
          label={lang('Registration or title number', 'Namba ya usajili au hati')}
          field={fields.registrationNumber}
        />
        <TextField label={lang('Where it is', 'Mahali ilipo')} wide field={fields.location} />
        <SupportingFilesField prefix="collateral" field={fields.files} />
      </>
    ),
  });
}
