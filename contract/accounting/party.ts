import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, requiredName } from '../field-shapes.ts';

/** Documents that a corrected name no longer ties to a party: they carry the former name, as they were typed. */
export interface LeftDocuments {
  name: string;
  count: number;
  /** They are the party's all the same, who was dealt with under that name for months. */
  isKept?: boolean;
}

/** Customers and suppliers are kept in two books of the same shape. */
export const partyInput = v.object({
  displayName: requiredName(inBoth(['Display name is required.', 'Jina la kuonyesha linahitajika.'])),
  companyName: optionalText,
  contactPerson: optionalText,
  email: optionalText,
  phone: optionalText,
  tin: optionalText,
  vrn: optionalText,
  address: optionalText,
  city: optionalText,
  country: optionalText,
  notes: optionalText,
  status: v.optional(v.picklist(['active', 'inactive'])),
});

export type PartyInput = v.InferOutput<typeof partyInput>;

export interface Customer extends PartyInput {
  customerId: string;
  /** Where another module wrote the customer, the contact may stand under these names. */
  contactEmail?: string;
  contactPhone?: string;
  leftTo?: LeftDocuments | undefined;
  createdAt?: string;
}

export interface Vendor extends PartyInput {
  vendorId: string;
  leftTo?: LeftDocuments | undefined;
  createdAt?: string;
}

export interface CustomerTrashEntry {
  trashId: string;
  customerId: string;
  displayName: string;
  customer: Customer;
  deletedAt: string;
}
