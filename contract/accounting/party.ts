import * as v from 'valibot';

const text = v.optional(v.pipe(v.string(), v.trim()));

/** Customers and suppliers are kept in two books of the same shape. */
export const partyInput = v.object({
  displayName: v.pipe(v.string(), v.trim(), v.nonEmpty('Display name is required.')),
  companyName: text,
  contactPerson: text,
  email: text,
  phone: text,
  tin: text,
  vrn: text,
  address: text,
  city: text,
  country: text,
  notes: text,
  status: v.optional(v.picklist(['active', 'inactive'])),
});

export type PartyInput = v.InferOutput<typeof partyInput>;

export interface Customer extends PartyInput {
  customerId: string;
  /** Where another module wrote the customer, the contact may stand under these names. */
  contactEmail?: string;
  contactPhone?: string;
  createdAt?: string;
}

export interface Vendor extends PartyInput {
  vendorId: string;
  createdAt?: string;
}

export interface CustomerTrashEntry {
  trashId: string;
  customerId: string;
  displayName: string;
  customer: Customer;
  deletedAt: string;
}
