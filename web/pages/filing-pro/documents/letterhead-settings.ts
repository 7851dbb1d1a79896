/*
 * Turns a company's loosely shaped settings into what a letterhead needs: field values, seal and
 * signature images, address parts, saved defaults and a starting design. Nested settings are read
 * through recordIn and textIn, so each lookup has a fallback when an entry is absent.
 * startingDesign looks through the templates first and turns to savedDefault when they name no
 * known design.
 */
import type { CompanyField } from '#contract/filing-pro/business-document.ts';
import { categoryOf } from '#contract/filing-pro/document-types.ts';
import { designForType } from '#contract/filing-pro/letterhead-designs.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { isRecord, textIn } from './ai-replies.ts';

/**
 * The keys are the last dash-separated part of a template's name, so 'invoice-compact' leads to
 * 'minimal'.
 */
const DESIGN_OF_FAMILY = new Map([
  ['modern', 'modern'],
  ['executive', 'executive'],
  ['classic', 'classic'],
  ['minimal', 'minimal'],
  ['compact', 'minimal'],
  ['monochrome', 'formal'],
]);

/**
 * Kept in lower case, because splitAddress lowers a part before looking it up.
 */
const TOWNS = new Set(
  'arusha,babati,bagamoyo,bukoba,dar es salaam,dodoma,geita,iringa,kahama,kibaha,kigoma,lindi,mbeya,morogoro,moshi,mtwara,musoma,mwanza,njombe,shinyanga,singida,songea,sumbawanga,tabora,tanga,zanzibar'.split(
    ',',
  ),
);

/**
 * The match takes in a comma and spaces before the phrase, so cutting it out leaves no stray
 * separator. The group holds the box number, which may contain dashes.
 */
const BOX_PHRASE = /,?\s*\bP\.?\s*O\.?\s*Box\s*([\d-]+)/iu;

export const recordIn = (value: unknown) => (isRecord(value) ? value : {});
export const poBoxIn = (text: string) => BOX_PHRASE.exec(text)?.[1] ?? '';

const templateEntry = (settings: TenantSettings, kind: string) =>
  recordIn(recordIn(settings.templateSettings?.perDoc)[kind]);

/** The settings' own value, else the invoice template's. */
export const artworkOf = (settings: TenantSettings, key: 'sealImageUrl' | 'signatureImageUrl' | 'signatureName') =>
  textIn(settings[key]) || textIn(templateEntry(settings, 'invoice')[key]);

export const sealOf = (settings: TenantSettings) =>
  artworkOf(settings, 'sealImageUrl') || textIn(settings.companySealUrl);

export function companyFields(settings: TenantSettings): Record<CompanyField, string> {
  const { address = '' } = settings;
  return {
    companyName: settings.companyName || settings.legalName || '',
    companyRegNo: settings.brn ?? '',
    companyTin: settings.tin ?? '',
    companyAddress: address,
    companyEmail: settings.email ?? '',
    companyPhone: settings.phone ?? '',
    companyLogoUrl: settings.logoUrl ?? '',
    companySealUrl: artworkOf(settings, 'sealImageUrl'),
    companyWebsite: settings.website ?? '',
    companyPoBox: poBoxIn(address),
    companyCity: /,\s*([A-Z][a-z]+(?:\s+[A-Z][a-z]+)?)$/u.exec(address)?.[1] ?? '',
    companySignatureUrl: artworkOf(settings, 'signatureImageUrl'),
  };
}

export function splitAddress(text = ''): { address: string; poBox: string; city: string } {
  const parts = text
    .replace(BOX_PHRASE, '')
    .split(',')
    .map((part) => part.trim());
  // A lone town stays in the address: 'Moshi' gives the address 'Moshi' and no city. pop also
  // removes the town from parts, so this must run before the address is joined.
  const city = parts.length > 1 && TOWNS.has(parts.at(-1)?.toLowerCase() ?? '') ? (parts.pop() ?? '') : '';
  return { address: parts.filter(Boolean).join(', '), poBox: poBoxIn(text), city };
}

/** Older data keeps one entry for a whole category, and sometimes only a design's key. */
export function savedDefault(settings: TenantSettings, typeKey: string) {
  const defaults = recordIn(settings.filingProDefaults);
  // An entry for the exact type comes before its category's, and the category counts only if the
  // first is null or undefined.
  const stored = defaults[typeKey] ?? defaults[categoryOf(typeKey).key];
  // A stored value that is not a record is taken as the template alone, which leaves the texts and
  // the signatory's name without a value.
  const { template, headerText, footerText, signatureName } = isRecord(stored)
    ? stored
    : recordIn({ template: stored });
  return {
    template: textIn(template),
    headerText: textIn(headerText),
    footerText: textIn(footerText),
    signatureName: textIn(signatureName),
  };
}

/** A new document follows the company's invoice template; a saved default counts only without one. */
export function startingDesign(settings: TenantSettings, typeKey: string): string {
  // The order is the priority: the first entry with a template decides, even if a later one names
  // a better known family.
  const candidates = [
    templateEntry(settings, 'invoice'),
    recordIn(settings.templateSettings),
    templateEntry(settings, 'quotation'),
    templateEntry(settings, 'receipt'),
  ];
  const primary = candidates.map(({ template }) => textIn(template)).find(Boolean) ?? '';
  // Has to come before the split below, which would see just 'balance' and find no design.
  if (primary.endsWith('executive-balance')) return 'executive_balance';
  // 'receipt-modern' gives 'modern'. An unknown last part gives undefined, and the saved default
  // is used instead of the next candidate.
  const design = DESIGN_OF_FAMILY.get(primary.split('-').at(-1) ?? '');
  return designForType(design ?? savedDefault(settings, typeKey).template, typeKey);
}
