/*
 * Builds the customer block and the line entries that the print models share. A priced line is an
 * unpriced one with its amounts filled in, so texts, pictures and units are settled in one place.
 * Pictures and default units are looked up in the item catalogue in hand.
 */
import { toPercent } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { Counterparty, PrintLine } from '#contract/documents/document-data.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { isSameName } from '#contract/name-key.ts';
import { normalizeLineDescription } from '#documents/text/line-description.ts';
import { partyAddressLines } from '#documents/text/party-lines.ts';
import { formatCurrency } from '#documents/text/print-formats.ts';
import { itemPicture, knownItem, resolveDocumentLineUnit } from '../item-catalogue/catalogue.ts';

/** The document's own contact details come first; the customer book supplies the rest. */
export function customerCard(document: AccountingDocument, customer: Customer | undefined): Counterparty {
  // Names go the other way from contact details: the customer book wins over what the document
  // stored.
  const companyName = customer?.companyName || document.customerCompanyName || '';
  const contactName = customer?.displayName || customer?.contactPerson || document.customerName || '';
  const name = companyName || contactName || 'Customer';
  // The contact is dropped where it would only repeat the heading, as for a customer without a
  // company name.
  const lines = [
    isSameName(contactName, name) ? '' : contactName,
    document.customerEmail || customer?.email,
    document.customerPhone || customer?.phone,
    ...partyAddressLines(customer, document.customerAddress),
    vxTaxIdLine('TIN', document.customerTin || customer?.tin),
  ];
  return { label: 'Customer Details', name, companyName, contactName, lines: lines.flatMap((line) => line || []) };
}

export function lineWithoutAmounts(line: DocumentLine): PrintLine {
  // A missing or zero quantity prints as 1. The amounts are null and not 0, which would read as a
  // price.
  return {
    description: normalizeLineDescription(line.description || line.itemName) || 'Item',
    productId: line.productId ?? '',
    imageUrl: line.imageUrl || itemPicture(knownItem(line.productId)),
    sku: line.sku ?? '',
    note: line.note ?? '',
    quantity: line.quantity || 1,
    unitLabel: resolveDocumentLineUnit(line),
    unitPrice: null,
    taxRate: null,
    total: null,
  };
}

export function lineWithAmounts(line: DocumentLine, currencyCode: string): PrintLine {
  const unitPrice = line.unitPrice ?? 0;
  const taxRate = toPercent(line.taxRate ?? 0);
  // Stored sums win, even a stored 0. Only when both are missing is it worked out, without tax: 3
  // at 200 gives 600.
  const total = line.lineTotal ?? line.lineSubtotal ?? (line.quantity || 1) * unitPrice;
  // The spread must come first, or its nulls would overwrite the amounts.
  return {
    ...lineWithoutAmounts(line),
    unitPrice,
    unitPriceText: formatCurrency(unitPrice, currencyCode),
    taxRate,
    taxRateText: `${taxRate}%`,
    total,
    totalText: formatCurrency(total, currencyCode),
  };
}
