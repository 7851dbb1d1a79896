import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import type { Customer, PartyInput, Vendor } from '#contract/accounting/party.ts';
import { normalizePhone, typedPhone } from '#contract/phone-number.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { defineTextLookup } from '#server/platform/store/text-lookup.ts';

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

export const customersNamed = defineTextLookup(customers, 'displayName', 'customers_by_name');
export const vendorsNamed = defineTextLookup(vendors, 'displayName', 'vendors_by_name');

/** The id of a supplier who was typed, where the book has one of that name. */
export function supplierIdOf(context: TenantContext, typed: string): string {
  if (vendors.find(context, typed)) return typed;
  const [known, ...namesakes] = vendorsNamed(context, typed.trim());
  return known && namesakes.length === 0 ? known.vendorId : typed;
}

const PURCHASES = new Set<DocumentType>(['expense', 'bill', 'vendor_credit', 'grn']);

export const isPurchase = ({ documentType }: Pick<AccountingDocument, 'documentType'>) => PURCHASES.has(documentType);

function isNamed(party: PartyInput, name: string): boolean {
  return party.displayName.toLowerCase() === name.trim().toLowerCase();
}

/** An e-mail address or a phone number in the one form that is compared. */
export const contactKey = (typed = '') => (typed.includes('@') ? typed.trim().toLowerCase() : normalizePhone(typed));

export function reachedAt(contact: string | undefined, ...known: (string | null | undefined)[]): boolean {
  return Boolean(contact) && known.some((typed) => contactKey(typed ?? '') === contact);
}

type Contacts = Partial<Record<'phone' | 'email', string | undefined>>;

const isReachedAt = (known: Customer, { phone, email }: Contacts) =>
  [phone, email].some((typed) =>
    reachedAt(contactKey(typed), known.phone, known.email, known.contactPhone, known.contactEmail),
  );

/** Of a customer with the name that staff have typed. */
export function isWhomStaffMeant(namesake: Customer, typed: Contacts): boolean {
  const { phone, email, contactPhone, contactEmail } = namesake;
  const isUntold = !(typed.phone || typed.email) || !(phone || email || contactPhone || contactEmail);
  return isUntold || isReachedAt(namesake, typed);
}

export type TypedPerson = Partial<Record<'phone' | 'email' | 'address', string | undefined>> & { name: string };

/**
 * The customer of somebody who typed a name, as on a public page. A name alone is nobody's account: without that
 * customer's phone number or e-mail address it makes a new customer, whose name tells the two apart.
 */
export function customerWhoTyped(context: TenantContext, { name, phone, email, address }: TypedPerson): Customer {
  const ownName = `${name} (${typedPhone(phone) || email})`;
  const namesakes = [name, ownName].flatMap((known) => customersNamed(context, known.trim()));
  const same = namesakes.find((known) => isReachedAt(known, { phone, email }));
  if (same) return same;
  const customerId = nextNumber(context, 'cust-');
  const isFree = (wanted: string) => !namesakes.some((known) => isNamed(known, wanted));
  const displayName = [name, ownName].find(isFree) ?? `${name} (${customerId})`;
  return customers.insert(context, { customerId, displayName, phone, email, address, status: 'active' });
}

/**
 * The customer of somebody whom staff have named. They mean the one of that name, unless both have a phone number or an
 * e-mail address and these differ.
 */
export function customerWhomStaffNamed(context: TenantContext, person: TypedPerson): Customer {
  const [namesake] = customersNamed(context, person.name.trim());
  return namesake && isWhomStaffMeant(namesake, person) ? namesake : customerWhoTyped(context, person);
}

/** A writer may give only the id or only the name of a document's customer or supplier; the book supplies the other. */
export function partyOfDocument(context: TenantContext, stored: AccountingDocument, input: DocumentInput) {
  const id = input.customerId ?? input.vendorId;
  const name = input.customerName ?? input.vendorName;
  const isBought = isPurchase(stored);
  if (id && name) return { customerId: isBought ? supplierIdOf(context, id) : id, customerName: name };
  const isSame = name === undefined ? id === undefined : !id && stored.customerId && name === stored.customerName;
  if (isSame) return { customerId: stored.customerId, customerName: stored.customerName };

  if (id) {
    const party = isBought ? vendors.find(context, id) : customers.find(context, id);
    return { customerId: id, customerName: name || (party?.displayName ?? '') };
  }
  if (!name) return { customerId: '', customerName: '' };
  if (isBought) return { customerId: vendorsNamed(context, name.trim())[0]?.vendorId ?? '', customerName: name };
  const [party] = customersNamed(context, name.trim());
  if (!party) return { customerId: '', customerName: name };

  const { customerPhone: phone, customerEmail: email } = input;
  const { customerId, displayName } = customerWhomStaffNamed(context, { name, phone, email });
  return { customerId, customerName: customerId === party.customerId ? name : displayName };
}
