import { Paperclip } from 'lucide-preact';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { ContactFields, NextOfKinFields, PersonFields, WorkFields } from '#features/microfinance/kyc/kyc-fields.tsx';
import { workSectionOf } from '#features/microfinance/kyc/kyc-values.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { type FieldMode, FieldModes } from '#ui/form/use-control.ts';
import { openStoredFile } from '../files/stored-file.tsx';
import { PICTURES_AND_PDFS, takePhoto } from '../files/uploads.ts';
import { formModes } from '../form-field-modes.ts';
import { clients, lendingData } from '../lending-data.ts';
import { BranchField } from '../pickers/branch-field.tsx';
import { StaffField } from '../pickers/record-pickers.tsx';
import { identitySide } from './client-files.ts';
import { type ChosenPicture, type ClientValues } from './client-values.ts';
import { pictureLabels, PictureSlot } from './picture-slot.tsx';

interface SectionProps {
  fields: Fields<ClientValues>;
  /** The client being edited. */
  client?: Client | undefined;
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

const GROUP_KEYS = {
  business: 'businessFields',
  government: 'govFields',
  employer: 'employerFields',
  farm: 'farmerFields',
};

/** What says nothing without another field is hidden with it. */
const COMPANIONS = {
  nationalIdType: 'nationalId',
  spouseName: 'maritalStatus',
  nextOfKinRelationship: 'nextOfKinName',
  nextOfKinAddress: 'nextOfKinName',
  nextOfKinId: 'nextOfKinName',
};

function modesOfFields(): Partial<Record<string, FieldMode>> {
  const modes = formModes.value.clientKyc;
  const alone = Object.entries(COMPANIONS).filter(([, field]) => modes[field] === 'hidden');
  return { ...modes, ...Object.fromEntries(alone.map(([companion]) => [companion, 'hidden'])) };
}

export function ClientFields(props: SectionProps) {
  const { fields } = props;
  const modes = modesOfFields();
  const section = workSectionOf(fields.employmentStatus.value);
  const sections = section && modes[GROUP_KEYS[section]] !== 'hidden' ? [section] : [];
  return (
    <FieldModes.Provider value={modes}>
      <PersonFields fields={fields} />
      <ContactFields fields={fields} recorded={clients.data} />
      <WorkFields fields={fields} sections={sections} contract={<ContractField {...props} />} />
      <NextOfKinFields fields={fields} />
      {modes.photos !== 'hidden' && <PictureFields {...props} />}
      <FieldSet legend={lang('Looked after by', 'Anahudumiwa na')}>
        <BranchField field={fields.branchId} />
        <StaffField field={fields.loanOfficerUserId} />
      </FieldSet>
    </FieldModes.Provider>
  );
}
