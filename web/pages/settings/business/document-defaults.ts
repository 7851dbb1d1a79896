/*
 * Converts stored settings into form values and back, for invoices and for quotations. The readers
 * look at the newer key before its twins and fill in defaults, so the forms start with usable
 * values. The writers send one value to all its keys through under, which keeps the twins equal.
 * The invoice writer also needs the values as they were when the form opened, to tell whether the
 * counter was touched.
 */
import { invoiceNumbering } from '#contract/accounting/invoice-numbering.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { settingText } from '#core/tenant-settings.ts';

// Each value is saved under its own key and under an older twin, which earlier readers still look for.

export const DUE_ON_RECEIPT = 'Due on Receipt';
/**
 * Used on both reading and writing, whenever the days are missing, zero or not a number.
 */
const DEFAULT_VALIDITY_DAYS = 30;

/** Reads the leading digits, so "12abc" is 12. */
const wholeNumber = (typed: string) => Number.parseInt(typed, 10);

/**
 * Blank passes because both writers have an answer for it. "12abc" passes as 12, while "abc" gives
 * NaN and fails.
 */
export const isBlankOrPositive = (typed: string) => !typed.trim() || wholeNumber(typed) >= 1;

export function readInvoiceDefaults(settings: TenantSettings) {
  const { prefix, nextNumber, autoIncrement } = invoiceNumbering(settings);
  // A switch is on unless false itself is stored, so a company that never chose has it on. The
  // twin counts just when the newer key is null or undefined.
  const isOn = (key: string, twin: string) => (settings[key] ?? settings[twin]) !== false;
  return {
    prefix,
    nextNumber: String(nextNumber ?? ''),
    autoIncrement,
    terms:
      settingText(settings, 'invoicePaymentTerms', 'invoiceDefaultPaymentTerms', 'inv-payment-terms') || DUE_ON_RECEIPT,
    notes: settingText(settings, 'invoiceDefaultNotes', 'inv-default-notes'),
    attachPdf: isOn('invoiceAttachPdfToEmail', 'inv-attach-pdf'),
    eInvoicing: isOn('invoiceEInvoicingEnabled', 'inv-enable-e-invoicing'),
    attachFiscalReceipt: isOn('invoiceFiscalReceiptAutoAttach', 'inv-tra-fiscal-auto-attach'),
  };
}

type InvoiceDefaults = ReturnType<typeof readInvoiceDefaults>;

/**
 * Repeats one value under several keys: under(['a', 'b'], 5) gives { a: 5, b: 5 }.
 */
const under = (keys: string[], value: unknown): TenantSettings => Object.fromEntries(keys.map((key) => [key, value]));

export function writeInvoiceDefaults(values: InvoiceDefaults, before: InvoiceDefaults): TenantSettings {
  // A blank field stays '' and does not become NaN, so clearing a counter of 41 saves '' under
  // both keys.
  const counter = values.nextNumber.trim() && wholeNumber(values.nextNumber);
  return {
    // Invoices issued since the form opened have moved the counter on: an untouched field must not wind it back.
    ...(values.nextNumber !== before.nextNumber && under(['invoiceNextNumber', 'inv-next-number'], counter)),
    ...under(['invoiceNumberPrefix', 'inv-prefix'], values.prefix.trim() || 'INV-'),
    ...under(['invoiceAutoIncrement', 'inv-auto-increment'], values.autoIncrement),
    ...under(['invoicePaymentTerms', 'invoiceDefaultPaymentTerms', 'inv-payment-terms'], values.terms),
    ...under(['invoiceDefaultNotes', 'inv-default-notes'], values.notes),
    ...under(['invoiceAttachPdfToEmail', 'inv-attach-pdf'], values.attachPdf),
    ...under(['invoiceEInvoicingEnabled', 'inv-enable-e-invoicing'], values.eInvoicing),
    ...under(['invoiceFiscalReceiptAutoAttach', 'inv-tra-fiscal-auto-attach'], values.attachFiscalReceipt),
  };
}

/**
 * The || after Number turns a missing, zero or unreadable validity into 30, and String makes it
 * fit the text field.
 */
export function readQuotationDefaults(settings: TenantSettings) {
  return {
    prefix: settingText(settings, 'quoteNumberPrefix', 'quo-prefix') || 'QUO-',
    validityDays: String(Number(settings.quoteValidityDays ?? settings['quo-validity-days']) || DEFAULT_VALIDITY_DAYS),
    terms: settingText(settings, 'quoteTermsAndConditions', 'quotationTermsAndConditions', 'quo-terms'),
  };
}

/**
 * A cleared validity field parses to NaN and is saved as 30, and "14 days" is saved as 14.
 */
export function writeQuotationDefaults(values: ReturnType<typeof readQuotationDefaults>): TenantSettings {
  return {
    ...under(['quoteNumberPrefix', 'quo-prefix'], values.prefix.trim() || 'QUO-'),
    ...under(['quoteValidityDays', 'quo-validity-days'], wholeNumber(values.validityDays) || DEFAULT_VALIDITY_DAYS),
    ...under(['quoteTermsAndConditions', 'quotationTermsAndConditions', 'quo-terms'], values.terms),
  };
}
