import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import type { Customer, PartyInput, Vendor } from '#contract/accounting/party.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const customers = defineCollection<Customer, 'customerId'>({
  name: 'customers',
  module: 'accounting',
  noun: 'customer',
  idField: 'customerId',
});

/** The one supplier book, which procurement and inventory share. */
export const vendors = defineCollection<Vendor, 'vendorId'>({
  name: 'vendors',
  module: 'accounting',
  noun: 'vendor',
  idField: 'vendorId',
});

const PURCHASES = new Set<DocumentType>(['expense', 'bill', 'vendor_credit', 'grn']);

export function isNamed(party: PartyInput, name: string): boolean {
  return party.displayName.toLowerCase() === name.trim().toLowerCase();
}

/** A writer may give only the id or only the name of a document's customer or supplier; the book supplies the other. */
export function partyOfDocument(context: TenantContext, stored: AccountingDocument, input: DocumentInput) {
  const id = input.customerId ?? input.vendorId;
  const name = input.customerName ?? input.vendorName;
  if (id && name) return { customerId: id, customerName: name };
  if (id === undefined && name === undefined)
    return { customerId: stored.customerId, customerName: stored.customerName };

  const book = PURCHASES.has(stored.documentType)
    ? vendors.list(context).map((vendor) => ({ ...vendor, customerId: vendor.vendorId }))
    : customers.list(context);
  const party = book.find((entry) => (id ? entry.customerId === id : isNamed(entry, name ?? '')));
  return { customerId: id || (party?.customerId ?? ''), customerName: name || (party?.displayName ?? '') };
}
