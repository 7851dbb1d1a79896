import type { OfTenant } from '../requests.ts';
import type { LeftDocuments, Vendor } from './party.ts';

/** A supplier as some servers spell it. */
export interface ServedVendor extends Partial<Vendor> {
  id?: string;
  supplierId?: string;
  supplierCode?: string;
  name?: string;
  emailAddress?: string;
  phoneNumber?: string;
}

type SupplierTexts = Partial<Omit<Vendor, 'vendorId' | 'createdAt' | 'displayName'>>;

export type NewVendor = OfTenant & SupplierTexts & { displayName: string; createdByUserId: string };
export type SavedVendor = ServedVendor & { vendor?: ServedVendor };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/vendors': { query: OfTenant; reply: { vendors?: ServedVendor[]; items?: ServedVendor[] } };
    /** Production: orders, and documents of buying such as a transporter's bills, that give only this name become theirs. */
    'POST /accounting/vendors': { body: NewVendor; reply: SavedVendor };
    /** An empty text clears its field. Production: a corrected name leaves documents behind as a customer's does. */
    'PUT /accounting/vendors/:vendorId': {
      body: OfTenant & SupplierTexts & { displayName: string; vendorId?: string; createdByUserId?: string };
      reply: { leftTo?: LeftDocuments | undefined };
    };
    'DELETE /accounting/vendors/:vendorId': {};
  }
}
