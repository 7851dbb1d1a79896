/*
 * Opens the forms that write a device profile: a full one to connect a vendor or edit its profile,
 * and a small one for the credentials alone. Both need the provider's definition, because it
 * decides which credential fields appear, so the functions that start from a profile load the
 * provider catalogue first. Edits from either form go through `changeProfile`, and both forms are
 * tied to the stored record in `deviceProfiles` by its `profileId`.
 */
import type { DeviceProfile, FiscalProvider, ProfileChanges } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { CredentialFields, shownCredentials } from './credential-fields.tsx';
import { environmentOptions, profileParams, providerCatalogue, providerOf, deviceProfiles } from './device-data.ts';

/**
 * A function and not a constant, so the language is chosen when a form opens and not once when the
 * module loads.
 */
const keptSafely = () =>
  lang('Secrets are stored encrypted and never shown again.', 'Siri huhifadhiwa kwa usimbaji na hazionyeshwi tena.');

/**
 * Gives the full form its starting values, for a new profile as well as a stored one. A new one
 * starts with the provider's name, the company's own details and the sandbox environment.
 */
function firstValues(provider: FiscalProvider, profile: DeviceProfile | undefined) {
  // The TIN and VRN come from one source, not from a mix of the two. A stored profile with a TIN
  // but no VRN therefore shows an empty VRN, even when the company has one; the company's values
  // are used only when there is no profile yet.
  const company = profile ?? tenant.peek();
  return {
    displayName: profile?.displayName ?? provider.displayName,
    businessName: profile?.businessName ?? companyName(),
    tin: company?.tin ?? '',
    vrn: company?.vrn ?? '',
    mobileNumber: profile?.mobileNumber ?? '',
    certKey: profile?.certKey ?? '',
    environment: profile?.environment ?? 'sandbox',
    credentials: shownCredentials(provider.credentialFields, profile),
  };
}

/**
 * The body may be partial: the full form sends its whole set of values, the credentials form only
 * `credentials`.
 */
function changeProfile(profile: DeviceProfile, body: ProfileChanges) {
  return companyData.call('PUT /tra-vfd/profiles/:profileId', { params: profileParams(profile), body, bare: true });
}

/**
 * The hint to register appears only for a device that is neither ready nor disabled. A disabled
 * one gets the plain text, since the device list does not offer Register for it.
 */
function savedText({ configuredForSubmission, status }: DeviceProfile): string {
  return configuredForSubmission || status === 'disabled'
    ? lang('Device saved', 'Kifaa kimehifadhiwa')
    : lang('Device saved. Register it with TRA to start filing.', 'Kifaa kimehifadhiwa. Kisajili TRA ili kuanza.');
}

/** Connects a vendor, or changes the profile that the company has with it. */
export function openProfileEditor(provider: FiscalProvider, profile: DeviceProfile | undefined) {
  const name = provider.displayName;
  return openFormDialog<ReturnType<typeof firstValues>, DeviceProfile>({
    title: profile ? lang(`Edit ${name}`, `Hariri ${name}`) : lang(`Connect ${name}`, `Unganisha ${name}`),
    description: provider.shortDescription,
    initial: firstValues(provider, profile),
    record: editedRecord(deviceProfiles, 'profileId', profile, (stored) => firstValues(provider, stored)),
    // The provider's key is sent only when a profile is created. An edit leaves it out, so this
    // form cannot move a profile to another vendor.
    submit: (values) =>
      profile
        ? changeProfile(profile, values)
        : companyData.call('POST /tra-vfd/profiles', { body: { ...values, provider: provider.provider } }),
    success: savedText,
    // The cert key is asked for, and required, only where the provider needs no external account.
    // The credential fields below it come from the provider's own definitions, so they differ from
    // vendor to vendor.
    body: ({ fields }) => (
      <>
        <TextField field={fields.displayName} label={lang('Display Name', 'Jina la Kuonyesha')} required />
        <TextField field={fields.businessName} label={lang('Business', 'Biashara')} required />
        <TextField field={fields.tin} label="TIN" placeholder="123-456-789" required />
        <TextField field={fields.vrn} label="VRN" />
        <TextField field={fields.mobileNumber} label={lang('Mobile', 'Simu')} type="tel" />
        <SelectField
          field={fields.environment}
          label={lang('Environment', 'Mazingira')}
          options={environmentOptions()}
        />
        <FieldSet legend={lang('Credentials', 'Vitambulisho')} description={keptSafely()}>
          {!provider.requiresExternalAccount && (
            <TextField wide field={fields.certKey} label={lang('Cert Key', 'Ufunguo wa Cheti')} required />
          )}
          <CredentialFields definitions={provider.credentialFields} field={fields.credentials} profile={profile} />
        </FieldSet>
      </>
    ),
  });
}

/**
 * The result of the load is not looked at; what counts is whether the provider can be found
 * afterwards. A profile with an unknown provider therefore ends in the same message as a catalogue
 * that could not be read.
 */
async function loadProvider(profile: DeviceProfile): Promise<FiscalProvider | undefined> {
  // `providerOf` is given only the profile and looks its provider up in shared data, so the load
  // has to finish before it is called.
  await providerCatalogue.load();
  const provider = providerOf(profile);
  if (!provider) toast(lang('Could not load profile', 'Imeshindwa kupakia wasifu'), 'error');
  return provider;
}

export async function editProfile(profile: DeviceProfile): Promise<void> {
  const provider = await forDialog(loadProvider(profile));
  // Without a provider no form opens, and `loadProvider` has already shown the message if the
  // lookup failed.
  if (provider) await openProfileEditor(provider, profile);
}

export async function openCredentialsModal(profile: DeviceProfile): Promise<void> {
  const provider = await forDialog(loadProvider(profile));
  if (!provider) return;
  // Used for the starting values and again for reading a stored record, so both have the same
  // shape.
  const valuesOf = (stored: DeviceProfile) => ({ credentials: shownCredentials(provider.credentialFields, stored) });
  await openFormDialog({
    title: lang(`${provider.displayName} Credentials`, `Vitambulisho vya ${provider.displayName}`),
    description: keptSafely(),
    columns: 1,
    initial: valuesOf(profile),
    record: editedRecord(deviceProfiles, 'profileId', profile, valuesOf),
    // Only the credentials travel in this request; the name, TIN and other details of the profile
    // are not part of it.
    submit: (values) => changeProfile(profile, values),
    success: lang('Credentials saved', 'Vitambulisho vimehifadhiwa'),
    body: ({ fields }) => (
      <CredentialFields definitions={provider.credentialFields} field={fields.credentials} profile={profile} />
    ),
  });
}
