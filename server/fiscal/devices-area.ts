/*
 * Manages the fiscal devices a company files receipts with: setting up, changing, registering and
 * disabling them, plus the Z-report and the TIN check. Credentials are merged and encrypted by
 * sealCredentials, and profiles leave through shown, which drops the encrypted text. Changes go
 * through audited, which records the action and returns the shown form. A direct device also needs
 * the register step before it is ready, and a change of identity makes it necessary again.
 * Deleting a profile only disables it.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import {
  type DeviceProfile,
  DIRECT_PROVIDER,
  newProfile,
  type ProfileChanges,
  profileChanges,
} from '#contract/fiscal/device.ts';
import { isRequired, type Words } from '#contract/wording.ts';
import { deviceObjection, deviceSerial, FISCAL_PROVIDERS, lookUpTin } from '#server/outside/fiscal-device.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { deviceProfiles, isReady, providerOf, requireReady, type StoredProfile } from './devices.ts';

/**
 * The mask has the same length for every secret, so it does not give away how long the real value
 * is.
 */
const MASK = '••••••••';

const ofDevice = v.object({ profileId: v.string() });
const storedCredentials = v.record(v.string(), v.string());

/**
 * Readiness is worked out at each reading and not stored, so it cannot fall behind the status or
 * serial it depends on.
 */
function shown(profile: StoredProfile): DeviceProfile {
  const { sealed: _sealed, ...open } = profile;
  return { ...open, configuredForSubmission: isReady(profile) };
}

function audited(context: TenantContext, action: string, profile: StoredProfile): DeviceProfile {
  const summary = profile.displayName;
  recordAudit(context, { entityType: 'fiscal_device', entityId: profile.profileId, action, summary });
  return shown(profile);
}

/**
 * Lays the typed values over the stored ones, then returns the new encrypted text together with
 * the fields that may be displayed. With a user and a password stored, typing only a new password
 * keeps the user. Typed keys that the provider does not define are ignored.
 */
function sealCredentials({ secrets }: TenantContext, provider: string, typed: Record<string, string>, sealed?: string) {
  // A new profile has nothing sealed yet, so it starts empty and every required field must be
  // typed.
  const credentials = sealed ? v.parse(storedCredentials, JSON.parse(secrets.open(sealed))) : {};
  const maskedFields: Record<string, string> = {};
  for (const { key, label, secret, required } of providerOf(provider).credentialFields) {
    // An empty typed value means unchanged. A form can therefore leave a secret blank, but
    // blanking a field does not erase it.
    const value = typed[key] || credentials[key];
    if (!value && required) refuse(400, 'credential_required', isRequired([label, label]));
    // An optional field with no value is left out of both results, so it is not shown as if it had
    // been filled in.
    if (!value) continue;
    credentials[key] = value;
    maskedFields[key] = secret ? MASK : value;
  }
  return { sealed: secrets.seal(JSON.stringify(credentials)), maskedFields };
}

const NO_CERTIFICATE: Words = ['The device has no certificate key.', 'Kifaa hakina ufunguo wa cheti.'];

/** A vendor checks the account as it is saved; TRA does so when the device is registered. */
function requireAccepted(profile: StoredProfile): StoredProfile {
  // Direct devices skip this check and meet the same objections in the register route.
  const objection = profile.provider !== DIRECT_PROVIDER && deviceObjection(profile);
  return objection ? refuse(422, 'tra_vfd_device_refused', objection) : profile;
}

/**
 * Works from the stored profile because the provider and the old credentials come from there, not
 * from the request.
 */
function changeProfile(context: TenantContext, profileId: string, { credentials = {}, ...changes }: ProfileChanges) {
  const stored = deviceProfiles.get(context, profileId);
  const identity = ['tin', 'certKey', 'environment'] as const;
  // Counts only fields that were sent and differ from what is stored. Saving the form again with
  // the same TIN keeps the registration.
  const isAnotherDevice = identity.some((field) => field in changes && changes[field] !== stored[field]);
  // The serial belongs to the old identity, so it is dropped. For a direct device isReady then
  // gives false until it is registered again.
  return deviceProfiles.update(context, profileId, {
    ...changes,
    ...sealCredentials(context, stored.provider, credentials, stored.sealed),
    ...(isAnotherDevice && { efdSerial: undefined }),
  });
}

export const fiscalDevicesArea = defineArea({
  modules: ['tra_vfd'],
  routes: [
    serve('GET /tra-vfd/providers', () => ({ providers: FISCAL_PROVIDERS })),

    serve('GET /tra-vfd/profiles', (context) => ({ profiles: deviceProfiles.list(context).map(shown) })),

    serve('GET /tra-vfd/profiles/:profileId', (context) =>
      shown(deviceProfiles.get(context, context.params.profileId)),
    ),

    serve('POST /tra-vfd/profiles', { body: newProfile }, (context) => {
      const { credentials = {}, ...details } = context.body;
      const { provider, displayName } = providerOf(details.provider);
      // One profile per provider. A disabled profile still counts, since the search does not look
      // at the status.
      if (deviceProfiles.findBy(context, { provider })) {
        refuse(409, 'tra_vfd_profile_exists', [`${displayName} is set up already.`, `${displayName} imeshawekwa.`]);
      }
      // The order of the spreads matters: environment comes before the details so that a chosen
      // one replaces the sandbox default, while status comes after them so that a new profile
      // starts active.
      const profile = deviceProfiles.insert(context, {
        environment: 'sandbox',
        ...details,
        displayName: details.displayName || displayName,
        status: 'active',
        ...sealCredentials(context, provider, credentials),
      });
      return reply(201, audited(context, 'created', requireAccepted(profile)));
    }),

    serve('PUT /tra-vfd/profiles/:profileId', { body: profileChanges }, (context) =>
      audited(context, 'updated', requireAccepted(changeProfile(context, context.params.profileId, context.body))),
    ),

    serve('DELETE /tra-vfd/profiles/:profileId', (context) =>
      audited(context, 'deactivated', deviceProfiles.update(context, context.params.profileId, { status: 'disabled' })),
    ),

    serve('POST /tra-vfd/profiles/:profileId/register', (context) => {
      const profile = deviceProfiles.get(context, context.params.profileId);
      // Without a certificate key the vendor's check is not run at all, and the member gets the
      // plainer reason.
      const objection = profile.certKey ? deviceObjection(profile) : NO_CERTIFICATE;
      if (objection) refuse(422, 'tra_vfd_registration_refused', objection, { ackMessage: say(objection) });
      // The serial is derived from the profile id. Storing it is what makes a direct device ready.
      const efdSerial = deviceSerial(profile.profileId);
      return audited(context, 'registered', deviceProfiles.update(context, profile.profileId, { efdSerial }));
    }),

    serve('POST /tra-vfd/zreport', { body: ofDevice }, (context) => {
      const profile = requireReady(context, context.body.profileId);
      if (!providerOf(profile.provider).supportsZReport) {
        refuse(409, 'tra_vfd_zreport_not_supported', [
          'This vendor sends the Z-report itself.',
          'Mtoa huduma huyu hutuma Ripoti ya Z mwenyewe.',
        ]);
      }
      audited(context, 'z-report sent', profile);
      // The number is today's day without its dashes, so two reports on the same day carry the
      // same number.
      return { ackCode: '0', znumber: today().replaceAll('-', ''), sandbox: true };
    }),

    serve(
      'POST /tra-vfd/totalvfd/verify-tin',
      { body: v.object({ ...ofDevice.entries, tin: v.string() }) },
      (context) => {
        // Only the provider is checked here, not readiness, so the lookup does not ask for a
        // connected device.
        if (deviceProfiles.get(context, context.body.profileId).provider !== 'totalvfd') {
          refuse(409, 'tra_vfd_provider_not_totalvfd', [
            'Only a TotalVFD device can check a TIN.',
            'Ni kifaa cha TotalVFD pekee kinachoweza kukagua TIN.',
          ]);
        }
        return lookUpTin(context.body.tin);
      },
    ),
  ],
});
