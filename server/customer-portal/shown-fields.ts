/*
 * Cuts stored records down to what a printed copy may say, by naming each field that passes. A
 * field that is added to an invoice, a customer or the settings therefore stays hidden until it is
 * listed here. The invoice goes through withVatApart before its fields are picked, and its
 * payments are replaced by an empty list while the paid total stays. The three functions share no
 * state and write nothing.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { withVatApart } from '#contract/accounting/old-debts.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { readSettings } from '#server/tenants/settings.ts';

/** What the company's own printed copy says, so that the customer's says the same. */
export function printable(stored: AccountingDocument): AccountingDocument {
  // Amounts and lines below must be read from this result, not from the stored document, or the
  // two would disagree wherever withVatApart changes something.
  const invoice = withVatApart(stored);
  return {
    ...only(invoice, 'invoiceId', 'documentType', 'referenceNumber', 'status', 'subject', 'createdAt', 'branchId'),
    ...only(invoice, 'customerId', 'customerName', 'customerEmail', 'customerPhone', 'customerTin', 'customerAddress'),
    ...only(
      invoice,
      'issueDate',
      'dueDate',
      'paymentTerms',
      'paymentDetails',
      'termsAndConditions',
      'notes',
      'salesPersonName',
      'fiscalReceiptNumber',
    ),
    ...only(invoice, 'currencyCode', 'exchangeRate', 'subtotalAmount', 'taxAmount', 'totalAmount'),
    ...only(invoice, 'paidAmount', 'creditedAmount', 'outstandingAmount'),
    payments: [],
    lines: invoice.lines.map((line) =>
      only(
        line,
        'itemName',
        'description',
        'note',
        'sku',
        'quantity',
        'unitOfMeasure',
        'unitPrice',
        'taxRate',
        'lineSubtotal',
        'lineTotal',
      ),
    ),
  };
}

/** What a printed document says of its customer. */
export function printedCustomer(context: TenantContext, { customerId }: AccountingDocument): Customer | undefined {
  // When no customer is found, the && below passes undefined on, so callers must cope with a
  // document whose customer is gone.
  const customer = customers.find(context, customerId);
  return (
    customer && {
      ...only(customer, 'customerId', 'displayName', 'companyName', 'contactPerson'),
      ...only(customer, 'email', 'phone', 'address', 'city', 'country', 'tin'),
    }
  );
}

/** What stands on the company's printed documents anyway. */
const LETTERHEAD = new Set([
  'companyName',
  'legalName',
  'address',
  'tin',
  'vrn',
  'phone',
  'email',
  'website',
  'logoUrl',
  'brandColor',
  'paymentDetails',
  'invoicePaymentDetails',
  'formerPaymentDetails',
  'invoiceFooter',
  'templateSettings',
]);

export function letterheadSettings(context: TenantContext): TenantSettings {
  // Filtering by name keeps each other setting of the company from reaching a customer.
  const printed = Object.entries(readSettings(context)).filter(([name]) => LETTERHEAD.has(name));
  // The order matters: the stored settings are spread last, so a companyName among them replaces
  // the display name, which only fills the gap.
  return { companyName: companyOf(context).displayName, ...Object.fromEntries(printed) };
}
