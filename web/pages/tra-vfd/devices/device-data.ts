/*
 * Loads the device profiles and the provider catalogue, and derives from them what the pages show:
 * names, serials, badges and environments. The two are joined by `providerKey`, which every
 * provider lookup goes through. The catalogue may still be loading when a profile is drawn, so the
 * lookups have fallbacks.
 */
import { type DeviceProfile, DIRECT_PROVIDER, type FiscalProvider } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

export const deviceProfiles = companyData.list('GET /tra-vfd/profiles', 'profiles');

/** For the paths of one profile. */
export const profileParams = ({ profileId }: DeviceProfile) => ({ profileId });

/**
 * Built on each call, so its description is in the language current at that time.
 */
const directProvider = (): FiscalProvider => ({
  provider: DIRECT_PROVIDER,
  displayName: 'TRA Direct (EFDMS)',
  shortDescription: lang(
    'Issue receipts directly to TRA using your VFD certificate.',
    'Toa risiti moja kwa moja TRA kwa cheti chako cha VFD.',
  ),
  requiresExternalAccount: false,
  managesCountersExternally: false,
  supportsZReport: true,
  credentialFields: [],
});

/** Without a catalogue, filing directly can still be set up. */
export const providerCatalogue = createResource(async () => {
  const result = await companyData.call('GET /tra-vfd/providers', { bare: true });
  // The resource succeeds even when the call fails or brings no `providers`; the list then holds
  // the direct provider alone. An empty list from the server is kept as it is.
  return succeed((result.ok && result.data.providers) || [directProvider()]);
});

/**
 * A profile without a provider counts as direct, so `isDirect` is true for it.
 */
export const providerKey = (profile: DeviceProfile) => profile.provider ?? DIRECT_PROVIDER;

export const isDirect = (profile: DeviceProfile) => providerKey(profile) === DIRECT_PROVIDER;

/**
 * Gives `undefined` while the catalogue is not loaded or does not list the provider;
 * `providerName` then shows the bare key.
 */
export function providerOf(profile: DeviceProfile): FiscalProvider | undefined {
  return providerCatalogue.data?.find(({ provider }) => provider === providerKey(profile));
}

export const providerName = (profile: DeviceProfile) => providerOf(profile)?.displayName ?? providerKey(profile);

export const connectedProfiles = (profiles: readonly DeviceProfile[]) =>
  profiles.filter((profile) => profile.configuredForSubmission);

/**
 * A direct device has its own serial, which may be absent. For other providers the masked field is
 * used, or words saying that the vendor manages it.
 */
export function serialOf(profile: DeviceProfile): string | undefined {
  if (isDirect(profile)) return profile.efdSerial;
  return profile.maskedFields?.serial || lang('vendor-managed', 'inasimamiwa na mtoa huduma');
}

export function deviceLook({ status, configuredForSubmission }: DeviceProfile): BadgeLook {
  // Tested first, so a disabled device that is fully set up is not shown as connected.
  if (status === 'disabled') return { label: lang('Disabled', 'Kimezimwa') };
  return configuredForSubmission
    ? { label: lang('Connected', 'Kimeunganishwa'), tone: 'success' }
    : { label: lang('Needs setup', 'Kinahitaji kusanidiwa'), tone: 'warning' };
}

export const environmentOptions = () =>
  [
    { value: 'sandbox', label: lang('Sandbox (Testing)', 'Majaribio (Sandbox)') },
    { value: 'production', label: lang('Production (Live)', 'Matumizi halisi (Live)') },
  ] as const;

/**
 * An environment outside the two options is shown as stored.
 */
export const environmentLabel = ({ environment }: DeviceProfile) =>
  environmentOptions().find(({ value }) => value === environment)?.label ?? environment;
