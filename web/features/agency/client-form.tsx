/*
 * Builds the dialog in which a client brand is added or edited, while the caller decides where the
 * values are saved. One function, valuesOf, shapes the starting values, the record being edited
 * and what is submitted, so that all three have the same fields and defaults. The logo and billing
 * parts are separate components that write straight into the dialog's shared fields. On submit the
 * values are tidied once more before they reach the caller's save.
 */
import { ImagePlus } from 'lucide-preact';
import { type AgencyClient, type AgencyPackage, isSubscriber } from '#contract/agency/agency.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import type { FailureWording, Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { toDataUrl } from '#widgets/photo-capture/downscale.ts';
import { billingModels, clientStatuses, packagePrice } from './agency-words.ts';

/**
 * The longest side, in pixels, to which a chosen logo is shrunk before it is put into the form as
 * a data URL.
 */
const LOGO_EDGE_PX = 256;
/**
 * 3 × 1024 × 1024 = 3,145,728 bytes. It applies to the chosen file, not to the shrunk picture, and
 * a file of exactly this size still passes.
 */
const MAX_LOGO_BYTES = 3 * 1024 * 1024;

/** Every field of the form, with its texts trimmed and what is missing filled in. */
function valuesOf(client: Partial<AgencyClient>) {
  // Missing, null and blank texts all become an empty string, so '  ' and null give the same
  // value. That is why country can fall back with a plain ||.
  const text = (value: string | null | undefined) => value?.trim() ?? '';
  return {
    name: text(client.name),
    companyName: text(client.companyName),
    contactPerson: text(client.contactPerson),
    email: text(client.email),
    phone: text(client.phone),
    tin: text(client.tin),
    vrn: text(client.vrn),
    address: text(client.address),
    city: text(client.city),
    country: text(client.country) || 'Tanzania',
    notes: text(client.notes),
    logoUrl: text(client.logoUrl),
    billingModel: client.billingModel || 'subscription',
    status: client.status || 'active',
    feePercent: client.feePercent ?? null,
    monthlyFeeTzs: client.monthlyFeeTzs ?? null,
    packageId: text(client.packageId),
  };
}

/**
 * Derived from valuesOf, so a field added there reaches the form, the save callback and the
 * success text without a second list to maintain.
 */
export type ClientValues = ReturnType<typeof valuesOf>;

function LogoPicker({ fields: { logoUrl, name } }: { fields: Fields<ClientValues> }) {
  // Only the first chosen file counts. An empty choice leaves the logo as it is.
  async function pick([file]: File[]) {
    if (!file) return;
    // Checked before the file is read, so an oversized picture is never turned into a long data
    // URL in memory.
    if (file.size > MAX_LOGO_BYTES) {
      toast(lang('Image too large (max 3MB)', 'Picha ni kubwa mno (mwisho 3MB)'), 'error');
      return;
    }
    const original = await readDataUrl(file);
    const picture = await loadPicture(original);
    const options = { longestSide: LOGO_EDGE_PX, type: 'image/png' };
    const small = picture && toDataUrl(picture, picture.naturalWidth, picture.naturalHeight, options);
    // Falls back step by step: the shrunk picture, else the file as it was read if it could not be
    // drawn, else the logo that was there before. A failed pick therefore does not wipe an
    // existing logo.
    logoUrl.value = small ?? original ?? logoUrl.value;
  }

  return (
    <Row>
      <Avatar size="large" name={name.value} src={logoUrl.value} />
      <ChooseFiles accept="image/*" onFiles={pick}>
        {(open) => (
          <Button icon={ImagePlus} onClick={open}>
            {lang('Choose logo', 'Chagua nembo')}
          </Button>
        )}
      </ChooseFiles>
      {logoUrl.value && (
        <Button id="cliLogoClear" variant="ghost" onClick={() => (logoUrl.value = '')}>
          {WORDS.remove()}
        </Button>
      )}
    </Row>
  );
}

interface BillingProps {
  packages: readonly AgencyPackage[];
  /** Only a subscriber has a package: with a fee, it is left out. */
  packageOrFee?: boolean | undefined;
}

function BillingFields({ fields, packages, packageOrFee }: BillingProps & { fields: Fields<ClientValues> }) {
  // Without packageOrFee the package is offered under every billing model. With it, the choice
  // shows only while the model picked in the form is a subscriber's, so it comes and goes as the
  // user changes the model.
  const takesPackage = !packageOrFee || isSubscriber({ billingModel: fields.billingModel.value });
  // A package without a status counts as active. The one now selected stays in the list even when
  // it is no longer active; otherwise the select would hold a value that has no option, and
  // editing another field could hide which package the client has.
  const offered = packages.filter(
    ({ status = 'active', packageId }) => status === 'active' || packageId === fields.packageId.value,
  );
  return (
    <FieldSet legend={lang('Billing', 'Malipo')}>
      <SelectField<string>
        field={fields.billingModel}
        label={lang('Billing model', 'Aina ya malipo')}
        options={billingModels.options()}
      />
      {takesPackage && (
        <SelectField
          field={fields.packageId}
          label={lang('Package', 'Kifurushi')}
          options={[
            { value: '', label: lang('No package', 'Hakuna kifurushi') },
            ...offered.map((plan) => ({ value: plan.packageId, label: `${plan.name} — ${packagePrice(plan)}` })),
          ]}
        />
      )}
      <MoneyField nullable field={fields.monthlyFeeTzs} label={lang('Monthly fee', 'Ada ya mwezi')} />
      <NumberField
        nullable
        min={0}
        max={100}
        suffix="%"
        field={fields.feePercent}
        label={lang('Share of spend', 'Sehemu ya matumizi')}
      />
    </FieldSet>
  );
}

/**
 * Saved is whatever the caller's save returns; it is passed on to success untouched.
 */
interface ClientFormOptions<Saved> extends BillingProps {
  /**
   * Present when editing, absent when adding. It decides the title and the starting values.
   */
  client?: AgencyClient | undefined;
  /** The list that the client stands in. */
  clients: Pick<Resource<AgencyClient[]>, 'reload'>;
  /**
   * Shows the notes field. Even when it is hidden, notes are part of the values, so stored notes
   * are handed to save rather than dropped.
   */
  withNotes?: boolean;
  /**
   * The message shown when the name is left empty, not a flag.
   */
  nameRequired: string;
  /**
   * Gets the tidied values first, then the stored ones that the dialog supplies, so that a module
   * can compare the two.
   */
  save: (values: ClientValues, stored: ClientValues) => Promise<Result<Saved>>;
  success: (saved: Saved, values: ClientValues) => string;
  failure?: FailureWording;
}

/** Adds or edits a client brand. Each module sends the values to its own list. */
export function openClientForm<Saved>({
  client,
  clients,
  packages,
  packageOrFee,
  withNotes,
  nameRequired,
  save,
  success,
  failure,
}: ClientFormOptions<Saved>) {
  // The starting values and the record both go through valuesOf. A null phone and an empty phone
  // field thus count as the same.
  return openFormDialog<ClientValues, Saved>({
    title: client ? lang('Edit client', 'Hariri mteja') : lang('Add client', 'Ongeza mteja'),
    size: 'large',
    initial: valuesOf(client ?? {}),
    record: editedRecord(clients, 'clientId', client, valuesOf),
    // The hidden package select keeps its last value. If a user picks a package and then changes
    // to a fee model, packageId still holds that package, so with packageOrFee it is emptied here.
    // This has to happen at submit: clearing it earlier would lose the choice when the user
    // switches back to a subscription.
    submit: (values, stored) =>
      save(valuesOf(packageOrFee && !isSubscriber(values) ? { ...values, packageId: '' } : values), stored),
    // Tidied again, because the dialog passes the values as typed: a name entered as ' Acme '
    // appears in the message as 'Acme'.
    success: (saved, values) => success(saved, valuesOf(values)),
    failure,
    body: ({ fields }) => (
      <>
        <FieldSet legend={lang('Brand', 'Chapa')}>
          <TextField
            autoFocus
            required={nameRequired}
            field={fields.name}
            label={lang('Client name', 'Jina la mteja')}
          />
          <TextField field={fields.companyName} label={lang('Registered company', 'Kampuni iliyosajiliwa')} />
          <SelectField<string> field={fields.status} label={WORDS.status()} options={clientStatuses.options()} />
          <LogoPicker fields={fields} />
        </FieldSet>
        <BillingFields fields={fields} packages={packages} packageOrFee={packageOrFee} />
        <FieldSet legend={lang('Contact and tax', 'Mawasiliano na kodi')}>
          <TextField field={fields.contactPerson} label={lang('Contact person', 'Mtu wa mawasiliano')} />
          <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
          <TextField type="email" field={fields.email} label={WORDS.email()} />
          <TextField field={fields.address} label={WORDS.address()} />
          <TextField field={fields.city} label={lang('City', 'Mji')} />
          <TextField field={fields.country} label={lang('Country', 'Nchi')} />
          <TextField field={fields.tin} label="TIN" />
          <TextField field={fields.vrn} label="VRN" />
          {withNotes && <TextAreaField field={fields.notes} label={WORDS.notes()} />}
        </FieldSet>
      </>
    ),
  });
}
