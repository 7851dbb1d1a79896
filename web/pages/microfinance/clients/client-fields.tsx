/*
 * Lays out the form for registering or editing a client and decides which of its inputs are
 * required, optional or hidden. The settings in `formModes.value.clientKyc` go through
 * `placeModes` and `modesOfFields`, which settle the dependencies between fields, and the result
 * reaches the field components through the `FieldModes` context. The chosen employment status
 * picks the work section, so changing it changes both the modes and the section shown. Pictures
 * and the contract are just held in the form's values here; what is already stored is shown beside
 * them. `missingPhoto` applies the photo setting when the form is validated.
 */
import { Paperclip } from 'lucide-preact';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { isRequired } from '#contract/wording.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { ContactFields, NextOfKinFields, PersonFields, WorkFields } from '#features/microfinance/kyc/kyc-fields.tsx';
import { type WorkSection, workSectionOf } from '#features/microfinance/kyc/kyc-values.ts';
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

/**
 * The stored contract is offered as a link in the hint, while a newly chosen file goes to
 * `fields.contract` and leaves the stored one untouched until the form is saved.
 */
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
  // A new client has no stored photos to ask for, so an empty success stands in for the request
  // and both identity sides start without a picture.
  const onFile = useResource(async () =>
    client ? lendingData.call('GET /mf/clients/:clientId/photos', { bare: true, params: client }) : succeed({}),
  ).data;

  // A picture chosen in this form takes precedence over the stored one. Clearing the field to null
  // would bring the stored one back.
  const slot = (field: Field<ChosenPicture | null>, stored: string | null | undefined) => ({
    url: field.value?.dataUrl ?? stored,
    onFile: async (file: File) => (field.value = { file, dataUrl: (await readDataUrl(file)) ?? '' }),
  });

  async function capture() {
    const dataUrl = await takePhoto(pictureLabels.photo());
    // An empty answer from the camera leaves the earlier choice in place. A captured photo carries
    // no `file`, which is how `savePhoto` later tells it from an uploaded one.
    if (dataUrl) fields.photo.value = { dataUrl };
  }

  return (
    <FieldSet legend={lang('Photos', 'Picha')} columns={3}>
      <PictureSlot
        label={pictureLabels.photo()}
        required={formModes.value.clientKyc.photos === 'required'}
        {...slot(fields.photo, client?.photoUrl)}
        onCamera={capture}
      />
      <PictureSlot label={pictureLabels.front()} {...slot(fields.idFront, identitySide(onFile, 'front')?.fileUrl)} />
      <PictureSlot label={pictureLabels.back()} {...slot(fields.idBack, identitySide(onFile, 'back')?.fileUrl)} />
    </FieldSet>
  );
}

/** Each group's key, and its first field, which a required group must have. */
const WORK_GROUPS = {
  business: ['businessFields', 'businessName'],
  government: ['govFields', 'employerName'],
  employer: ['employerFields', 'employerName'],
  farm: ['farmerFields', 'farmProduce'],
} as const;

/** What says nothing without another field is hidden with it. */
const COMPANIONS = {
  nationalIdType: 'nationalId',
  spouseName: 'maritalStatus',
  postcode: 'ward',
  nextOfKinRelationship: 'nextOfKinName',
  nextOfKinAddress: 'nextOfKinName',
  nextOfKinId: 'nextOfKinName',
};

/**
 * Ordered from the widest place to the narrowest. `placeModes` uses the index as the depth, so the
 * order matters.
 */
const PLACE_LEVELS = ['region', 'district', 'ward', 'village', 'kitongoji'];

/** A place is chosen within the one above it: a required one needs all above it, and none opens below a hidden one. */
function placeModes(modes: Record<string, FieldMode>): Record<string, FieldMode> {
  // The deepest required level, or -1 when none is required, in which case no depth passes the
  // `required` test below.
  const lowest = PLACE_LEVELS.findLastIndex((level) => modes[level] === 'required');
  // Looks just below the deepest required level, since a hidden level above it is made required
  // anyway. With district hidden, ward required and village hidden, `lowest` is 2 and
  // `firstHidden` is 3: region, district and ward become required, and kitongoji is hidden along
  // with village.
  const firstHidden = PLACE_LEVELS.findIndex((level, depth) => depth > lowest && modes[level] === 'hidden');
  const modeAt = (depth: number) => {
    if (depth <= lowest) return 'required';
    return firstHidden >= 0 && depth >= firstHidden ? 'hidden' : 'optional';
  };
  return Object.fromEntries(PLACE_LEVELS.map((level, depth) => [level, modeAt(depth)]));
}

/**
 * Later spreads win: place rules override the raw settings, then companions are hidden, then the
 * work group's first field gets its mode. Companions are looked up after the place rules, so a
 * ward hidden because of its district hides the postcode too.
 */
function modesOfFields(section: WorkSection | undefined): Partial<Record<string, FieldMode>> {
  const chosen = formModes.value.clientKyc;
  const modes = { ...chosen, ...placeModes(chosen) };
  const alone = Object.entries(COMPANIONS).filter(([, field]) => modes[field] === 'hidden');
  // With status in the `employer` section and `employerFields` required, `employerName` becomes
  // required. Without a section both names are undefined and nothing is added.
  const [group, first] = section ? WORK_GROUPS[section] : [];
  return {
    ...modes,
    ...Object.fromEntries(alone.map(([companion]) => [companion, 'hidden'])),
    ...(group && { [first]: modes[group] }),
  };
}

/** What `validate` says of a required photo, for which the stored one counts. */
export function missingPhoto({ photo }: ClientValues, stored?: Client): string | undefined {
  if (photo || stored?.photoUrl || formModes.value.clientKyc.photos !== 'required') return undefined;
  // The label is already in the current language, so the same text fills both places of the pair
  // that `isRequired` takes.
  return lang(...isRequired([pictureLabels.photo(), pictureLabels.photo()]));
}

export function ClientFields(props: SectionProps) {
  const { fields } = props;
  const section = workSectionOf(fields.employmentStatus.value);
  const modes = modesOfFields(section);
  // A section whose group is hidden is dropped even when the status calls for it, which leaves an
  // empty list.
  const sections = section && modes[WORK_GROUPS[section][0]] !== 'hidden' ? [section] : [];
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
