/*
 * Draws the form for a client's details in four groups: person, contact, work and next of kin. The
 * groups keep no state of their own; their boxes write into the one set of fields that the caller
 * passes in. Some boxes appear only for certain answers, such as the spouse's name or the
 * employer's details. Hiding a box is only a matter of display here: kycInput is what empties the
 * answers that no longer apply when the form is sent.
 */
import type { ComponentChildren } from 'preact';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { IdentityFields, type IdentityWords } from '../../identity/identity-fields.tsx';
import { TanzanianPhoneField } from '../../identity/phone-field.tsx';
import { PlaceFields } from '../../place/place-fields.tsx';
import type { RecordedPlace } from '../../place/place-lists.ts';
import { employmentStatuses, genders, maritalStatuses, relationships } from '../client-terms.ts';
import { EmailField } from './email-field.tsx';
import type { KycValues, WorkSection } from './kyc-values.ts';

/**
 * The caller owns the fields and hands the same set to each group, so groups can be placed apart
 * and still fill in one record.
 */
interface SectionProps {
  fields: Fields<KycValues>;
}

/**
 * The date of birth goes to two places as the same field: IdentityFields receives it beside the ID
 * number, and the date box below edits it, so both work on one value. That box takes no day after
 * today. The spouse box shows only for 'married', yet a name already typed is still sent while the
 * marital status is blank, because kycInput drops it only for another chosen status.
 */
export function PersonFields({ fields, identityWords }: SectionProps & { identityWords?: IdentityWords }) {
  return (
    <FieldSet legend={lang('Person', 'Mtu')} columns={3}>
      <TextField label={lang('First name', 'Jina la kwanza')} required field={fields.firstName} />
      <TextField label={lang('Middle name', 'Jina la kati')} field={fields.middleName} />
      <TextField label={lang('Last name', 'Jina la mwisho')} required field={fields.lastName} />
      <IdentityFields
        kind={fields.nationalIdType}
        number={fields.nationalId}
        birthDate={fields.dateOfBirth}
        words={identityWords}
      />
      <DateField label={lang('ID expires', 'Kitambulisho kinaisha')} field={fields.nationalIdExpiry} />
      <DateField label={lang('Date of birth', 'Tarehe ya kuzaliwa')} max={today()} field={fields.dateOfBirth} />
      <SelectField<string> label={lang('Gender', 'Jinsia')} options={genders.options()} field={fields.gender} />
      <SelectField<string>
        label={lang('Marital status', 'Hali ya ndoa')}
        options={maritalStatuses.options()}
        field={fields.maritalStatus}
      />
      {fields.maritalStatus.value === 'married' && (
        <TextField label={lang("Spouse's name", 'Jina la mwenza')} field={fields.spouseName} />
      )}
    </FieldSet>
  );
}

/**
 * PlaceFields receives the whole set and not a single field, and the recorded places are passed on
 * to it untouched. Of the boxes drawn directly here, only the main phone is required.
 */
export function ContactFields({
  fields,
  recorded,
}: SectionProps & { recorded?: readonly RecordedPlace[] | undefined }) {
  return (
    <FieldSet legend={lang('Contact and home', 'Mawasiliano na makazi')} columns={3}>
      <TanzanianPhoneField label={WORDS.phone()} required field={fields.phoneNumber} />
      <TanzanianPhoneField label={lang('Other phone', 'Simu nyingine')} field={fields.alternatePhone} />
      <TanzanianPhoneField
        label={lang('Mobile money number', 'Namba ya pesa kwa simu')}
        field={fields.mobileMoneyNumber}
      />
      <PlaceFields fields={fields} recorded={recorded} />
      <EmailField field={fields.email} />
    </FieldSet>
  );
}

/**
 * What the work group needs beyond the fields themselves: which parts to open, and what to add
 * among the employer's details.
 */
interface WorkProps extends SectionProps {
  /**
   * A list, because several parts can be open together. It should match the sections given to
   * kycInput, which empties the answers of any section left out, even if its boxes were on screen.
   * The default there is workSectionsOf.
   */
  sections: readonly WorkSection[];
  /** Shown with the employer's details. */
  contract?: ComponentChildren;
}

/**
 * The boxes under each section mirror WORK_FIELDS in kyc-values.ts, so a box added here needs its
 * name added there, or a former answer would still be sent after the status changes. For a farmer,
 * workSectionsOf gives 'business' and 'farm', which opens the business boxes and then the crops
 * and farm size. The contract slot shows only with the 'employer' section, not with 'government'
 * alone.
 */
export function WorkFields({ fields, sections, contract }: WorkProps) {
  // The employer's name belongs to two sections. Deciding it once keeps a civil servant, who may
  // have both, from seeing the box twice.
  const isEmployed = sections.includes('government') || sections.includes('employer');
  return (
    <FieldSet legend={lang('Work and income', 'Kazi na kipato')} columns={3}>
      <SelectField<string>
        label={lang('Employment status', 'Hali ya ajira')}
        options={employmentStatuses.options()}
        field={fields.employmentStatus}
      />
      <TextField label={lang('Occupation', 'Kazi')} field={fields.occupation} />
      <MoneyField label={lang('Monthly income', 'Kipato cha mwezi')} nullable field={fields.monthlyIncome} />
      {sections.includes('business') && (
        <>
          <TextField label={lang('Business name', 'Jina la biashara')} field={fields.businessName} />
          <TextField label={lang('Business sector', 'Sekta ya biashara')} field={fields.businessType} />
          <TextField label={lang('Licence number', 'Namba ya leseni')} field={fields.businessLicenseNumber} />
          <DateField label={lang('Licence expires', 'Leseni inaisha')} field={fields.businessLicenseExpiry} />
        </>
      )}
      {isEmployed && <TextField label={lang('Employer', 'Mwajiri')} field={fields.employerName} />}
      {sections.includes('government') && (
        <TextField label={lang('Check number', 'Cheki namba (mtumishi wa umma)')} field={fields.checkNumber} />
      )}
      {sections.includes('employer') && (
        <>
          <TextField label={lang('Employee number', 'Namba ya mfanyakazi')} field={fields.employeeNumber} />
          <TanzanianPhoneField label={lang("Employer's phone", 'Simu ya mwajiri')} field={fields.employerPhone} />
          {contract}
        </>
      )}
      {sections.includes('farm') && (
        <>
          <TextField label={lang('Crops or livestock', 'Mazao au mifugo')} field={fields.farmProduce} />
          <NumberField
            label={lang('Farm size (acres)', 'Ukubwa wa shamba (ekari)')}
            nullable
            min={0}
            field={fields.farmSizeAcres}
          />
        </>
      )}
    </FieldSet>
  );
}

/**
 * Nothing here is required: kycInput sends null for each box left blank. Relationship codes come
 * from the relationships vocabulary.
 */
export function NextOfKinFields({ fields }: SectionProps) {
  return (
    <FieldSet legend={lang('Next of kin', 'Ndugu wa karibu')} columns={3}>
      <TextField label={lang('Full name', 'Jina kamili')} field={fields.nextOfKinName} />
      <SelectField<string>
        label={lang('Relationship', 'Uhusiano')}
        options={relationships.options()}
        field={fields.nextOfKinRelationship}
      />
      <TanzanianPhoneField label={lang('Their phone', 'Simu yake')} field={fields.nextOfKinPhone} />
      <TextField label={lang('Their address', 'Anwani yake')} field={fields.nextOfKinAddress} />
      <TextField label={lang('Their ID number', 'Namba yake ya kitambulisho')} field={fields.nextOfKinId} />
    </FieldSet>
  );
}
