/*
 * Gathers the seller's details for printed papers from the tenant's profile, its settings and the
 * invoice template. Texts from the settings are offered ahead of those of the profile, and stored
 * pictures become addresses through `media`.
 */
import { firstText, type LetterheadProfile } from '#documents/letterhead/letterhead-profile.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { loadTenantContext } from '#documents/letterhead/tenant-context.ts';
import { resolveTemplateSettings } from '#documents/templates/template-settings.ts';

export interface Seller extends LetterheadProfile {
  signatureUrl: string;
  signatureName: string;
  sealUrl: string;
}

/** A picture stored as a bare path lies under the API. */
function media(stored: string): string {
  // Whole addresses and an empty text are left as they are. Both "seals/a.png" and "/seals/a.png"
  // become "/api/seals/a.png", since one leading slash is dropped.
  const isWhole = !stored || /^(data:|https?:\/\/|\/api\/)/i.test(stored);
  return safeImageUrl(isWhole ? stored : `/api/${stored.replace(/^\//, '')}`);
}

/** The letterhead, with the signature and the seal of the invoice template. */
export async function loadSeller(): Promise<Seller> {
  const { profile, ...context } = await loadTenantContext();
  const settings: Record<string, unknown> = context.settings;
  const template = resolveTemplateSettings(settings, 'invoice');
  // The profile is spread first so that the fields below replace its own.
  return {
    ...profile,
    companyName: firstText(settings.companyName, settings.businessName, profile.companyName),
    logoUrl: media(firstText(settings.logoUrl)) || profile.logoUrl,
    address: firstText(settings.companyAddress, profile.address),
    phone: firstText(settings.companyPhone, profile.phone),
    email: firstText(settings.companyEmail, profile.email),
    signatureUrl: media(template.signatureImageUrl),
    signatureName: template.signatureName,
    sealUrl: media(firstText(template.sealImageUrl, settings.sealUrl)),
  };
}
