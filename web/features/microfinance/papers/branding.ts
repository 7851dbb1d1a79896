/*
 * Gathers the lender's name, numbers, contacts, images and colour for the head of a printed paper.
 * Each detail is looked for in the settings first and then in the company record, and some have a
 * last fallback of their own. brandingOf does this merging from what it is given, while
 * loadBranding fetches the settings for staff and adds the branch.
 */
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { cachedBranches, getActiveBranchId } from '#core/session/active-location.ts';
import { tenant } from '#core/session/session-store.ts';
import { companyTextCopy } from '#core/storage/tenant-storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { hexColour } from '#documents/letterhead/colours.ts';
import { firstText } from '#documents/letterhead/letterhead-profile.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';

/**
 * Used when neither source yields a usable colour.
 */
const USUAL_COLOUR = '#1b2e5a';
const SETTINGS_LIFETIME_MS = 300_000;

/** What the settings last held on this device, for when they cannot be read. */
export const rememberedInstitution = {
  name: companyTextCopy('mf_inst_name:'),
  license: companyTextCopy('mf_license:'),
  address: companyTextCopy('mf_address:'),
};

/**
 * Every field is a string, so a detail nobody knows is blank and not missing. The name and the
 * colour have final fallbacks.
 */
export interface Branding {
  name: string;
  licenseNo: string;
  tin: string;
  logoUrl: string;
  sealUrl: string;
  address: string;
  phone: string;
  email: string;
  website: string;
  brandColor: string;
  branchName: string;
}

/** The settings speak first; the session's record of the company fills what they leave out. */
export function brandingOf(settings: TenantSettings, company: Record<string, unknown> = {}): Branding {
  // The order of the keys is the order of preference, so mfInstitutionName wins over companyName.
  const stored = (...keys: string[]) => firstText(...keys.map((key) => settings[key]));
  const known = (...keys: string[]) => firstText(...keys.map((key) => company[key]));
  // Read ahead of the rest because it also stands in for the licence number when neither source
  // has one.
  const tin = stored('mfInstitutionTin') || known('tin');
  return {
    name:
      stored('mfInstitutionName', 'companyName', 'businessName') ||
      known('displayName', 'companyName') ||
      rememberedInstitution.name.read() ||
      'Microfinance',
    licenseNo: stored('mfBotLicenseNumber', 'mfLicenseNumber') || known('licenseNumber', 'mfiLicenseNumber') || tin,
    tin,
    logoUrl: safeImageUrl(stored('logoUrl', 'mfLogoUrl') || known('logoUrl', 'logo')),
    sealUrl: safeImageUrl(stored('sealImageUrl', 'sealUrl', 'mfCompanySeal', 'mfSealUrl') || known('sealUrl')),
    address: stored('mfOfficeAddress', 'companyAddress') || known('companyAddress', 'address'),
    phone: stored('mfInstitutionPhone', 'companyPhone') || known('companyPhone'),
    email: stored('mfInstitutionEmail', 'companyEmail') || known('companyEmail'),
    website: stored('companyWebsite') || known('website'),
    brandColor: hexColour(stored('mfPrimaryColor') || known('brandColor')) ?? USUAL_COLOUR,
    branchName: '',
  };
}

/** For staff. Without the settings, the letterhead holds what the session knows. */
export async function loadBranding(reportedBranchId?: string): Promise<Branding> {
  tenantSettings.renew(SETTINGS_LIFETIME_MS);
  const settings = await tenantSettings.load();
  // The branch a report is about goes before the one the user is working in.
  const namedId = reportedBranchId || getActiveBranchId();
  // Looked up only in the cached list, so a branch not found there leaves the name blank.
  const branchName = cachedBranches.read()?.find(({ branchId }) => branchId === namedId)?.name ?? '';
  // The branch name comes last in order to replace the blank one from brandingOf.
  return { ...brandingOf(settings.ok ? settings.data : {}, { ...tenant.peek() }), branchName };
}
