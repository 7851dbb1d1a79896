import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import type { Customer, PartyInput, Vendor } from '#contract/accounting/party.ts';
import { normalizePhone, typedPhone } from '#contract/phone-number.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';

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

/** An e-mail address or a phone number in the one form that is compared. */
export const contactKey = (typed = '') => (typed.includes('@') ? typed.trim().toLowerCase() : normalizePhone(typed));

export function reachedAt(contact: string | undefined, ...known: (string | null | undefined)[]): boolean {
  return Boolean(contact) && known.some((typed) => contactKey(typed ?? '') === contact);
}

/**
 * The customer of somebody who typed a name, as on a public page. A name alone is nobody's account: without that
 * customer's phone number or e-mail address it makes a new customer, whose name tells the two apart.
 */
export function customerWhoTyped(
  context: TenantContext,
  {
    name,
    phone,
    email,
    address,
  }: Partial<Record<'phone' | 'email' | 'address', string | undefined>> & { name: string },
): Customer {
  const ownName = `${name} (${typedPhone(phone) || email})`;
  const namesakes = customers.list(context).filter((known) => isNamed(known, name) || isNamed(known, ownName));
  const same = namesakes.find((known) =>
    [phone, email].some((typed) =>
      reachedAt(contactKey(typed), known.phone, known.email, known.contactPhone, known.contactEmail),
    ),
  );
  if (same) return same;
  const customerId = nextNumber(context, 'cust-');
  const isFree = (wanted: string) => !namesakes.some((known) => isNamed(known, wanted));
  const displayName = [name, ownName].find(isFree) ?? `${name} (${customerId})`;
  return customers.insert(context, { customerId, displayName, phone, email, address, status: 'active' });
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
