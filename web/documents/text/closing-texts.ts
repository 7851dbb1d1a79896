import type { DocumentData } from '#contract/documents/document-data.ts';
import { normalizeDocType } from '#contract/documents/document-type.ts';
import { plainPrintText, TAG } from './plain-text.ts';

const MIRROR_LINE = /^[ \t]*\[WHMCS-[^\]\n]*\][ \t]*(?:Auto-imported from WHMCS.*)?(?:\r?\n|$)/gim;
const PAY_LINK_SIGN =
  /pay online via whmcs|whmcs invoice|pay-invoice\.php\?(?:\S*[&;])?t=|viewinvoice\.php\?(?:\S*[&;])?id=/i;
const PAYMENT_WORD = /\b(?:bank|account|a\/c|m-?pesa|crdb|nmb|stanbic|airtel|tigo|azampay|selcom|swift|iban)\b/i;
const QUOTATION_TERMS_KEYS = ['quoteTermsAndConditions', 'quotationTermsAndConditions', 'quo-terms'];
/** Enough of the tenant's instructions to recognise them inside a document's own. */
const RECOGNISABLE_LENGTH = 48;

const oneLine = (html: string) => plainPrintText(html).replaceAll(/\s+/g, ' ');

/** Notes without the lines that the billing connector adds to the invoices it mirrors. */
export function customerFacingNotes(notes: string | null | undefined): string {
  return (notes ?? '').replaceAll(MIRROR_LINE, '').trim();
}

function looksWhmcsPayLinkOnly(details: string, notes = ''): boolean {
  const isMirrored = notes.toUpperCase().includes('[WHMCS-') || PAY_LINK_SIGN.test(details);
  return isMirrored && !PAYMENT_WORD.test(oneLine(details));
}

function asBlocks(details: string): string {
  if (details.search(TAG) >= 0) return details;
  return details
    .split(/\r?\n/)
    .map((line) => `<div>${line}</div>`)
    .join('');
}

/**
 * Payment instructions, not yet sanitised, for the documents that ask for payment.
 * A mirrored invoice's bare pay link follows the tenant's own instructions instead of hiding them.
 */
export function resolveModelPaymentDetails(model: DocumentData, profile: { paymentDetails: string }): string {
  if (!['invoice', 'quotation'].includes(normalizeDocType(model.documentType))) return '';

  const stored = model.paymentDetails?.trim() ?? '';
  const tenant = profile.paymentDetails.trim();
  if (!stored || !tenant || !looksWhmcsPayLinkOnly(stored, model.notes)) return stored || tenant;
  return oneLine(stored).includes(oneLine(tenant).slice(0, RECOGNISABLE_LENGTH)) ? stored : tenant + asBlocks(stored);
}

export function resolveDocumentTermsText(model: DocumentData, settings: Record<string, unknown>): string {
  const isQuotation = normalizeDocType(model.documentType) === 'quotation';
  const tenantTerms = isQuotation ? QUOTATION_TERMS_KEYS.map((key) => settings[key]) : [];
  const candidates = [model.termsAndConditions, model.terms, ...tenantTerms];
  return candidates.map((terms) => (typeof terms === 'string' ? plainPrintText(terms) : '')).find(Boolean) ?? '';
}
