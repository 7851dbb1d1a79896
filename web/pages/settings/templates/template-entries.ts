import type { TenantSettings } from '#contract/tenants/settings.ts';
import { hexColour } from '#documents/letterhead/colours.ts';
import { type Design, getTemplateOptions } from '#documents/templates/design-library.ts';
import { currentFooter, type DisplayOptions, TPL_OPTION_DEFAULTS } from '#documents/templates/template-settings.ts';
import { DOCUMENT_TYPES, type TemplateType, TPL_DOC_TYPES } from './document-types.ts';

/** How one document type looks. */
export interface TemplateEntry {
  template: string;
  color: string;
  font: string;
  paperSize: string;
  logoPos: string;
  headerText: string;
  footerText: string;
  displayOptions: DisplayOptions;
  signatureName: string;
  signatureImageUrl: string;
  sealImageUrl: string;
  /** As "Mar 15, 2026"; absent until the entry itself has been saved. */
  updatedAt?: string;
}

export type Artwork = 'signatureImageUrl' | 'sealImageUrl';

/** The entries as stored or edited: any type, and any field, may be missing. */
export type PerDoc = Partial<Record<TemplateType, Partial<TemplateEntry>>>;

export interface Templates {
  perDoc: PerDoc;
  /** A company that has a seal prints it unless a template says otherwise. */
  hasCompanySeal: boolean;
  /** Of what has no colour of its own. */
  brandColor?: string | undefined;
}

export function templatesOf({ templateSettings, sealImageUrl, brandColor }: TenantSettings): Templates {
  return {
    perDoc: templateSettings?.perDoc ?? {},
    hasCompanySeal: Boolean(sealImageUrl),
    brandColor: hexColour(brandColor),
  };
}

const DEFAULT_COLOUR = '#408dfb';

/** Earlier releases named designs differently, but an id always ended in its family. */
export function designOf(type: TemplateType, id = ''): Design | undefined {
  const family = id === 'ledger' ? 'monochrome' : id.split('-').at(-1);
  const designs = getTemplateOptions(type);
  return designs.find((design) => design.family === family) ?? designs[0];
}

/** A signature or seal that was uploaded for one type serves the others. The first type that has one gives it. */
function defaultEntry({ perDoc, hasCompanySeal, brandColor }: Templates, type: TemplateType): TemplateEntry {
  const donor = DOCUMENT_TYPES.map((each) => perDoc[each]).find(
    (entry) => entry?.signatureImageUrl || entry?.sealImageUrl,
  );
  const design = designOf(type);
  return {
    template: design?.id ?? '',
    color: brandColor ?? design?.accent ?? DEFAULT_COLOUR,
    font: 'default',
    paperSize: 'A4',
    logoPos: 'left',
    headerText: '',
    footerText: TPL_DOC_TYPES[type].footerNote,
    displayOptions: {
      ...TPL_OPTION_DEFAULTS,
      showSignature: type === 'delivery-note' || donor?.displayOptions?.showSignature === true,
      showSeal: hasCompanySeal || donor?.displayOptions?.showSeal === true,
    },
    signatureName: donor?.signatureName ?? '',
    signatureImageUrl: donor?.signatureImageUrl ?? '',
    sealImageUrl: donor?.sealImageUrl ?? '',
  };
}

/** The type's entry with every default filled in. */
export function entryOf(templates: Templates, type: TemplateType): TemplateEntry {
  const defaults = defaultEntry(templates, type);
  const own = templates.perDoc[type] ?? {};
  return {
    ...defaults,
    ...own,
    template: designOf(type, own.template)?.id ?? defaults.template,
    color: own.color || defaults.color,
    footerText: currentFooter(own.footerText ?? defaults.footerText),
    displayOptions: own.displayOptions ? { ...TPL_OPTION_DEFAULTS, ...own.displayOptions } : defaults.displayOptions,
    signatureName: own.signatureName || defaults.signatureName,
    signatureImageUrl: own.signatureImageUrl || defaults.signatureImageUrl,
    sealImageUrl: own.sealImageUrl || defaults.sealImageUrl,
  };
}

/** Artwork on one type changes what the others would show by default, which does not make them customised. */
function lookOf({ displayOptions, updatedAt: _updatedAt, ...look }: TemplateEntry): string {
  return JSON.stringify([look, { ...displayOptions, showSignature: false, showSeal: false }]);
}

export function isTemplateCustomized(templates: Templates, type: TemplateType): boolean {
  const entry = entryOf(templates, type);
  return Boolean(entry.updatedAt) || lookOf(entry) !== lookOf(defaultEntry(templates, type));
}

/** A design brings its own colour, unless the colour was chosen by hand. */
export function withDesign(type: TemplateType, entry: TemplateEntry, design: Design): Partial<TemplateEntry> {
  const isOwnColour = entry.color.toLowerCase() !== designOf(type, entry.template)?.accent;
  return { template: design.id, color: isOwnColour ? entry.color : design.accent };
}

/** Takes a picture off every type that shares it: left on one, it would be handed straight back. */
export function withoutArtwork(perDoc: PerDoc, artwork: Artwork, picture: string): PerDoc {
  const cleared = (entry: Partial<TemplateEntry>) => (entry[artwork] === picture ? { ...entry, [artwork]: '' } : entry);
  return Object.fromEntries(Object.entries(perDoc).map(([type, entry]) => [type, cleared(entry)]));
}

/** The stored record: an entry for every type, of which only the open one is stamped, and that one's look on top. */
export function templateRecord(templates: Templates, docType: TemplateType, updatedAt: string) {
  const finished = (type: TemplateType): TemplateEntry => {
    const entry = entryOf(templates, type);
    const footerText = entry.footerText || TPL_DOC_TYPES[type].footerNote;
    return { ...entry, footerText, signatureName: entry.signatureName.trim(), ...(type === docType && { updatedAt }) };
  };
  const { template, color, font, paperSize, logoPos } = finished(docType);
  // What is in the brand's colour is stored without one, and so goes on following it.
  const stored = (type: TemplateType): Partial<TemplateEntry> => {
    const { color: shown, ...entry } = finished(type);
    return shown.toLowerCase() === templates.brandColor ? entry : { ...entry, color: shown };
  };
  const own: PerDoc = Object.fromEntries(DOCUMENT_TYPES.map((type) => [type, stored(type)]));
  // An entry of a type that is not edited here stays as it is, after the others.
  return { docType, template, color, font, paperSize, logoPos, perDoc: { ...own, ...templates.perDoc, ...own } };
}

/** Puts the invoice in another design, and leaves it the brand's colour where none was chosen. */
export function withInvoiceStyle(settings: TenantSettings, family: string): TenantSettings {
  const { perDoc } = templatesOf(settings);
  const invoice = { ...perDoc.invoice, template: designOf('invoice', family)?.id };
  return { templateSettings: { ...settings.templateSettings, perDoc: { ...perDoc, invoice } } };
}
