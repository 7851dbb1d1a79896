/*
 * Reads and changes the staff profiles held in the company's settings, and decides which members
 * must have a signature. Profiles are found by `userId`, whereas the printed signatory is matched
 * by name, since the settings hold only a name there.
 */
import { isAdminRole } from '#contract/company/role-modules.ts';
import { nameKey } from '#contract/name-key.ts';
import type { StaffProfile, TenantSettings } from '#contract/tenants/settings.ts';
import { recordOf } from '#documents/templates/template-settings.ts';

const SIGNING_ROLES = new Set(['cpa', 'accountant', 'hr_manager', 'branch_manager']);

export interface Signer {
  fullName: string;
  role: string;
}

/**
 * Anything but an array counts as no profiles, so the functions below can search and filter
 * without a check.
 */
const profilesOf = ({ mfStaffProfiles }: TenantSettings) => (Array.isArray(mfStaffProfiles) ? mfStaffProfiles : []);
const profileOf = (settings: TenantSettings, userId: string) =>
  profilesOf(settings).find((one) => one.userId === userId);

/**
 * `||` also passes over an empty `signatureUrl`, so `mfSignatureUrl` is used then too. The result
 * is empty when neither is set.
 */
export function signatureOf(settings: TenantSettings, userId: string): string {
  const profile = profileOf(settings, userId);
  return profile?.signatureUrl || profile?.mfSignatureUrl || '';
}

/** The whole list to store: everyone else as they were, then this member with the change. */
export function withStaffProfile(settings: TenantSettings, change: StaffProfile): TenantSettings {
  // Drops every entry of this member, so duplicates end up as one, at the end of the list.
  const others = profilesOf(settings).filter(({ userId }) => userId !== change.userId);
  // Fields that the change doesn't name keep their stored values. Only the list is returned, not
  // the other settings.
  return { mfStaffProfiles: [...others, { ...profileOf(settings, change.userId), ...change }] };
}

const comparable = (name: unknown) => (typeof name === 'string' ? nameKey(name) : '');

/** By their role, or because theirs is the name printed above the signature line. */
export function memberMustHaveSignature(settings: TenantSettings, { fullName, role }: Signer): boolean {
  if (isAdminRole(role) || SIGNING_ROLES.has(role)) return true;
  const templates = Object.values(recordOf(recordOf(settings.templateSettings).perDoc));
  // The company's own name comes first, then those of the single documents, and the first that
  // isn't empty is the only one compared. With none at all this is undefined, which equals no
  // member's name, not even an empty one.
  const signatory = [settings, ...templates].map((source) => comparable(recordOf(source).signatureName)).find(Boolean);
  return signatory === comparable(fullName);
}
