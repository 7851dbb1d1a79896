import { normalizeDocType } from '#contract/documents/document-type.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { hexColour } from '../letterhead/colours.ts';

/** Font keys that a template may name. */
export const TEMPLATE_FONTS = {
  default: "'Inter Print', 'Segoe UI', Roboto, Arial, sans-serif",
  serif: "Georgia, 'Times New Roman', 'Noto Serif', serif",
  sans: "Arial, Helvetica, 'Liberation Sans', sans-serif",
  mono: "'Courier New', 'Liberation Mono', monospace",
};
export const PAPER_SIZES = ['A4', 'A5', 'Letter', 'Legal'] as const;
export const LOGO_POSITIONS = ['left', 'center', 'right'] as const;

export const TPL_OPTION_DEFAULTS = {
  showLogo: true,
  showTin: true,
  showVrn: true,
  showQr: true,
  showItemDescription: true,
  showPaymentDetails: true,
  showSignature: false,
  showSeal: false,
};
export type DisplayOptions = typeof TPL_OPTION_DEFAULTS;

/** How one document type looks, with every choice made. */
export interface DocumentTemplate {
  template: string;
  /** Nothing while the tenant has chosen none: the brand colour then serves. */
  color: string | undefined;
  fontFamily: string;
  paperSize: (typeof PAPER_SIZES)[number];
  logoPos: (typeof LOGO_POSITIONS)[number];
  headerText: string;
  footerText: string;
  includeLogo: boolean;
  includeTin: boolean;
  includeVrn: boolean;
  includeQr: boolean;
  includeItemDescription: boolean;
  includePaymentDetails: boolean;
  includeSignature: boolean;
  includeSeal: boolean;
  signatureName: string;
  signatureImageUrl: string;
  sealImageUrl: string;
}

/** What an invoice says while nobody has written another footer. */
export const USUAL_INVOICE_FOOTER = 'Thank you for your business.';

/** What saved templates still hold of former default footers, which said otherwise than the document above them. */
const FORMER_FOOTERS = new Map([
  ['Thank you for your business. Payment due within 14 days.', USUAL_INVOICE_FOOTER],
  ['This quotation remains valid for 30 days from the issue date.', 'We look forward to working with you.'],
  [
    'Payment received in full. Keep this receipt for your records.',
    'Thank you for your payment. Keep this receipt for your records.',
  ],
]);

export const currentFooter = (text: string) => FORMER_FOOTERS.get(text) ?? text;

type Stored = Record<string, unknown>;

/** A stored object's members; none when it is anything else. */
export const recordOf = (value: unknown): Stored => (typeof value === 'object' ? { ...value } : {});
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** The template's own, else on invoices the one of the company's profile. */
function footerOf(settings: Stored, entry: Stored, type: string): string {
  const own = currentFooter(textOf(entry.footerText));
  const isUsual = type === 'invoice' && (own === '' || own === USUAL_INVOICE_FOOTER);
  return (isUsual && textOf(settings.invoiceFooter)) || own;
}

export function resolveTemplateSettings(settings: Stored, documentType: string): DocumentTemplate {
  const type = normalizeDocType(documentType);
  const perDoc = recordOf(recordOf(settings.templateSettings).perDoc);
  const entry = recordOf(perDoc[type]);
  // A type with no entry of its own, a goods received note say, wears the invoice's look.
  const look = recordOf(perDoc[type] ?? perDoc.invoice);

  const companySeal = textOf(settings.sealImageUrl);
  const defaults = { ...TPL_OPTION_DEFAULTS, showSignature: type === 'delivery-note', showSeal: companySeal !== '' };
  const saved = recordOf(entry.displayOptions);
  const shows = (option: keyof DisplayOptions) => Boolean(saved[option] ?? defaults[option]);

  return {
    template: textOf(look.template) || `${type}-modern`,
    color: hexColour(look.color),
    fontFamily: Object.entries(TEMPLATE_FONTS).find(([key]) => key === look.font)?.[1] ?? TEMPLATE_FONTS.default,
    paperSize: PAPER_SIZES.find((size) => size === look.paperSize) ?? 'A4',
    logoPos: LOGO_POSITIONS.find((position) => position === look.logoPos) ?? 'left',
    headerText: textOf(entry.headerText),
    footerText: footerOf(settings, entry, type),
    includeLogo: shows('showLogo'),
    includeTin: shows('showTin'),
    includeVrn: shows('showVrn'),
    includeQr: shows('showQr'),
    includeItemDescription: shows('showItemDescription'),
    includePaymentDetails: shows('showPaymentDetails'),
    includeSignature: shows('showSignature'),
    includeSeal: shows('showSeal'),
    signatureName: textOf(entry.signatureName) || textOf(settings.signatureName),
    signatureImageUrl: textOf(entry.signatureImageUrl),
    sealImageUrl: textOf(entry.sealImageUrl) || companySeal,
  };
}

/** A template that was saved while there was no seal holds it switched off, though there was nothing to choose. */
export function withSealShown({ templateSettings }: TenantSettings): TenantSettings {
  const entries = Object.entries(recordOf(templateSettings?.perDoc)).map(([type, stored]) => {
    const entry = recordOf(stored);
    const displayOptions = { ...recordOf(entry.displayOptions), showSeal: true };
    return [type, entry.sealImageUrl || !entry.displayOptions ? stored : { ...entry, displayOptions }];
  });
  return { templateSettings: { ...templateSettings, perDoc: Object.fromEntries(entries) } };
}
