/*
 * Works out the starting values of a quotation form, blank or copied from an existing quotation;
 * both ways end by setting the last day of the offer from its issue date.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays } from '#contract/calendar-day.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { type DocumentValues, documentValues } from '../documents/document-values.ts';

const DEFAULT_VALIDITY_DAYS = 30;

export function validUntil(issueDate: string, settings: TenantSettings | undefined): string {
  // The first setting name wins unless it is null or undefined. A value of '14.9' is cut to 14,
  // while a missing one becomes NaN, which fails `days >= 1` and gives 30, as do 0 and -5.
  const days = Math.trunc(Number(settings?.quoteValidityDays ?? settings?.['quo-validity-days']));
  // An empty issue date is handed back as it is, with no days added.
  return issueDate && addDays(issueDate, days >= 1 ? days : DEFAULT_VALIDITY_DAYS);
}

export function blankQuotation(from: Partial<AccountingDocument> = {}): DocumentValues {
  const values = documentValues(from);
  // Replaces any due date in `from`. No settings are passed, so the 30 days apply.
  return { ...values, dueDate: validUntil(values.issueDate, undefined) };
}

/** The same offer in the same currency, with a number, dates and a sales person of its own. */
export function copyOfQuotation(source: AccountingDocument): DocumentValues {
  // Picked by name: a field added to documents later is not copied until it is listed here.
  const { customerId, customerName, currencyCode, exchangeRate, notes, termsAndConditions, paymentDetails, lines } =
    source;
  return blankQuotation({
    customerId,
    customerName,
    currencyCode,
    exchangeRate,
    notes,
    termsAndConditions,
    paymentDetails,
    lines,
    subject: `${source.subject ?? ''} (Copy)`,
  });
}
