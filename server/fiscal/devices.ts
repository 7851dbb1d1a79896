/*
 * Holds the stored device profiles and decides which of them can file receipts. isReady is the
 * single test of that, and both readyDevice and requireReady rest on it. They differ when a device
 * is not ready: readyDevice looks for another, while requireReady refuses.
 */
import { type DeviceProfile, DIRECT_PROVIDER, type FiscalProvider } from '#contract/fiscal/device.ts';
import { FISCAL_PROVIDERS } from '#server/outside/fiscal-device.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * Leaves out configuredForSubmission because it is computed from isReady whenever a profile is
 * shown.
 */
export interface StoredProfile extends Omit<DeviceProfile, 'configuredForSubmission'> {
  provider: string;
  /** The credentials, encrypted. */
  sealed: string;
}

export const deviceProfiles = defineCollection<StoredProfile, 'profileId'>({
  name: 'fiscal-device-profiles',
  module: 'tra_vfd',
  noun: 'device profile',
  idField: 'profileId',
  idPrefix: 'vfd',
  inBackups: false,
});

/**
 * Never returns undefined: an unknown key is refused with 400, so callers can use the result
 * directly.
 */
export function providerOf(key: string): FiscalProvider {
  return (
    FISCAL_PROVIDERS.find(({ provider }) => provider === key) ??
    refuse(400, 'tra_vfd_unknown_provider', [
      'This fiscal vendor is not known.',
      'Mtoa huduma huyu wa risiti hajulikani.',
    ])
  );
}

/** A vendor's device is ready once it has its credentials; a direct one must also be registered. */
export function isReady({ status, provider, efdSerial }: StoredProfile): boolean {
  return status !== 'disabled' && (provider !== DIRECT_PROVIDER || Boolean(efdSerial));
}

/** The device asked for while it is ready, else any that is. */
export function readyDevice(context: TenantContext, preferredId?: string): StoredProfile | undefined {
  const ready = deviceProfiles.list(context).filter(isReady);
  // If the preferred device is disabled but another is ready, that other one is returned. With no
  // preference the first ready device is taken, and with none ready the result is undefined.
  return ready.find(({ profileId }) => profileId === preferredId) ?? ready[0];
}

/**
 * For actions on one particular device, where using another in its place would be wrong.
 */
export function requireReady(context: TenantContext, profileId: string): StoredProfile {
  const profile = deviceProfiles.get(context, profileId);
  return isReady(profile)
    ? profile
    : refuse(409, 'tra_vfd_device_not_ready', ['This device is not connected.', 'Kifaa hiki hakijaunganishwa.']);
}
