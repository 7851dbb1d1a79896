/*
 * Merges what is stored about a company into the flat set of texts a letterhead prints. Each field
 * goes through firstText, so missing values end as empty texts and layouts need no null checks.
 * The logo address and brand colour are also checked for form.
 */
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { hexColour } from './colours.ts';
import { safeImageUrl } from './safe-image-url.ts';

/**
 * Replaces a brand colour that is missing or not written in hex digits, such as 'pink'.
 */
const DEFAULT_BRAND_COLOUR = '#408dfb';

type Stored = Record<string, unknown>;

export interface LetterheadProfile {
  companyName: string;
  legalName: string;
  address: string;
  tin: string;
  vrn: string;
  phone: string;
  email: string;
  website: string;
  logoUrl: string;
  brandColor: string;
  paymentDetails: string;
}

export interface TenantContext {
  tenantId: string;
  /** Empty when they could not be read. */
  settings: TenantSettings;
  isUnread?: true;
  profile: LetterheadProfile;
}

export function firstText(...values: unknown[]): string {
  // Numbers are accepted, so a phone number stored as one still prints. Other types and mere
  // spaces count as missing: '  ' followed by 255 gives '255'.
  const texts = values.map((value) =>
    typeof value === 'string' || typeof value === 'number' ? `${value}`.trim() : '',
  );
  return texts.find(Boolean) ?? '';
}

/** The settings speak first; the session's own record of the tenant fills what they leave out. */
export function letterheadProfile(settings: Stored, tenant: Stored = {}, actor: Stored = {}): LetterheadProfile {
  const field = (name: string) => firstText(settings[name], tenant[name]);
  return {
    companyName: firstText(settings.companyName, tenant.displayName, tenant.name, actor.companyName, 'My Company'),
    legalName: firstText(settings.legalName),
    address: field('address'),
    tin: field('tin'),
    vrn: field('vrn'),
    phone: field('phone'),
    email: field('email'),
    website: field('website'),
    logoUrl: safeImageUrl(field('logoUrl')),
    brandColor: hexColour(settings.brandColor) ?? DEFAULT_BRAND_COLOUR,
    paymentDetails: firstText(settings.paymentDetails, settings.invoicePaymentDetails),
  };
}
