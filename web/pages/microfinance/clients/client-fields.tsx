import { Paperclip } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import type { Client } from '#contract/microfinance/client.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { branches } from '#core/session/locations.ts';
import { tenantId } from '#core/session/session-store.ts';
import { IdentityFields } from '#features/identity/identity-fields.tsx';
import { TanzanianPhoneField } from '#features/identity/phone-field.tsx';
import { employmentStatuses, genders, maritalStatuses, relationships } from '#features/microfinance/client-terms.ts';
import { PlaceFields } from '#features/place/place-fields.tsx';
import { Button } from '#ui/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FileField } from '#ui/form/file-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { runRequest } from '#ui/run-request.ts';
import { openStoredFile } from '../files/stored-file.tsx';
import { PICTURES_AND_PDFS, takePhoto } from '../files/uploads.ts';
import { clients, lendingData, serverReason } from '../lending-data.ts';
import { StaffField } from '../pickers/record-pickers.tsx';
import { identitySide } from './client-files.ts';
import { type ChosenPicture, type ClientValues, workSectionOf } from './client-values.ts';
import { pictureLabels, PictureSlot } from './picture-slot.tsx';

interface SectionProps {
  fields: Fields<ClientValues>;
  /** The client being edited. */
  client?: Client | undefined;
}

function PersonFields({ fields }: SectionProps) {
  return (
    <FieldSet legend={lang('Person', 'Mtu')} columns={3}>
      <TextField label={lang('First name', 'Jina la kwanza')} required field={fields.firstName} />
      <TextField label={lang('Middle name', 'Jina la kati')} field={fields.middleName} />
      <TextField label={lang('Last name', 'Jina la mwisho')} required field={fields.lastName} />
      <IdentityFields kind={fields.nationalIdType} number={fields.nationalId} birthDate={fields.dateOfBirth} />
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

function emailProblem(text: string): string | undefined {
  if (!text.trim() || isEmailAddress(text.trim())) return undefined;
  return lang('Please enter a valid email address.', 'Tafadhali weka barua pepe halali.');
}

function ContactFields({ fields }: SectionProps) {
  return (
    <FieldSet legend={lang('Contact and home', 'Mawasiliano na makazi')} columns={3}>
      <TanzanianPhoneField label={WORDS.phone()} required field={fields.phoneNumber} />
      <TanzanianPhoneField label={lang('Other phone', 'Simu nyingine')} field={fields.alternatePhone} />
      <TanzanianPhoneField
        label={lang('Mobile money number', 'Namba ya pesa kwa simu')}
        field={fields.mobileMoneyNumber}
      />
      <PlaceFields fields={fields} recorded={clients.data} />
      <TextField label={WORDS.email()} type="email" problem={emailProblem} field={fields.email} />
    </FieldSet>
  );
}

function ContractField({ fields, client }: SectionProps) {
  const label = lang('Employment Contract', 'Mkataba wa Ajira');
  const url = client?.employmentContractUrl;
  const onFile = url && (
    <Button variant="link" size="small" icon={Paperclip} onClick={() => openStoredFile(url, label)}>
      {lang('Contract on file — choose a file to replace it', 'Mkataba uliopo — chagua faili kuubadilisha')}
    </Button>
  );
  return <FileField label={label} hint={onFile} accept={PICTURES_AND_PDFS} field={fields.contract} />;
}

function WorkFields({ fields, client }: SectionProps) {
  const section = workSectionOf(fields.employmentStatus.value);
  const employer = <TextField label={lang('Employer', 'Mwajiri')} field={fields.employerName} />;
  return (
    <FieldSet legend={lang('Work and income', 'Kazi na kipato')} columns={3}>
      <SelectField<string>
        label={lang('Employment status', 'Hali ya ajira')}
        options={employmentStatuses.options()}
        field={fields.employmentStatus}
      />
      <TextField label={lang('Occupation', 'Kazi')} field={fields.occupation} />
      <MoneyField label={lang('Monthly income', 'Kipato cha mwezi')} nullable field={fields.monthlyIncome} />
      {section === 'business' && (
        <>
          <TextField label={lang('Business name', 'Jina la biashara')} field={fields.businessName} />
          <TextField label={lang('Business sector', 'Sekta ya biashara')} field={fields.businessType} />
          <TextField label={lang('Licence number', 'Namba ya leseni')} field={fields.businessLicenseNumber} />
          <DateField label={lang('Licence expires', 'Leseni inaisha')} field={fields.businessLicenseExpiry} />
        </>
      )}
      {section === 'government' && (
        <>
          {employer}
          <TextField label={lang('Check number', 'Namba ya hundi (check number)')} field={fields.checkNumber} />
        </>
      )}
      {section === 'employer' && (
        <>
          {employer}
          <TextField label={lang('Employee number', 'Namba ya mfanyakazi')} field={fields.employeeNumber} />
          <TanzanianPhoneField label={lang("Employer's phone", 'Simu ya mwajiri')} field={fields.employerPhone} />
          <ContractField fields={fields} client={client} />
        </>
      )}
      {section === 'farm' && (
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

function NextOfKinFields({ fields }: SectionProps) {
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

function PictureFields({ fields, client }: SectionProps) {
  const onFile = useResource(async () =>
    client ? lendingData.call('GET /mf/clients/:clientId/photos', { bare: true, params: client }) : succeed({}),
  ).data;

  const slot = (field: Field<ChosenPicture | null>, stored: string | null | undefined) => ({
    url: field.value?.dataUrl ?? stored,
    onFile: async (file: File) => (field.value = { file, dataUrl: (await readDataUrl(file)) ?? '' }),
  });

  async function capture() {
    const dataUrl = await takePhoto(pictureLabels.photo());
    if (dataUrl) fields.photo.value = { dataUrl };
  }

  return (
    <FieldSet legend={lang('Photos', 'Picha')} columns={3}>
      <PictureSlot label={pictureLabels.photo()} {...slot(fields.photo, client?.photoUrl)} onCamera={capture} />
      <PictureSlot label={pictureLabels.front()} {...slot(fields.idFront, identitySide(onFile, 'front')?.fileUrl)} />
      <PictureSlot label={pictureLabels.back()} {...slot(fields.idBack, identitySide(onFile, 'back')?.fileUrl)} />
    </FieldSet>
  );
}

async function createBranch(name: string) {
  const input = {
    bare: true,
    query: { tenantId: tenantId() },
    body: { name, location: '', managerEmail: '' },
  } as const;
  const isCreated = await runRequest({
    request: () => lendingData.call('POST /tenants/branches', input),
    success: lang(`Branch created: ${name}`, `Tawi limetengenezwa: ${name}`),
    failure: serverReason(lang('Failed to create branch: ', 'Imeshindwa kutengeneza tawi: ')),
  });
  if (isCreated) await branches.reload();
  const branch = branches.data?.find((one) => one.name.toLowerCase() === name.toLowerCase());
  return branch && { value: branch.branchId, label: branch.name };
}

export function ClientFields(props: SectionProps) {
  return (
    <>
      <PersonFields {...props} />
      <ContactFields {...props} />
      <WorkFields {...props} />
      <NextOfKinFields {...props} />
      <PictureFields {...props} />
      <FieldSet legend={lang('Looked after by', 'Anahudumiwa na')}>
        <PickerField
          label={WORDS.branch()}
          options={branches.data?.map(({ branchId, name }) => ({ value: branchId, label: name }))}
          madeFrom={branches}
          create={createBranch}
          field={props.fields.branchId}
        />
        <StaffField field={props.fields.loanOfficerUserId} />
      </FieldSet>
    </>
  );
}
