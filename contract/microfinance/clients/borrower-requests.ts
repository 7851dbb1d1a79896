/*
 * Types the requests that list a tenant's clients, products, applications and staff, merged into
 * the shared `Requests` interface. The list in a reply is optional, so callers need a fallback for
 * its absence.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { LoanApplication } from '../applications/application.ts';
import type { LoanProduct } from '../applications/product.ts';
import type { Client, StaffMember } from './client.ts';

/** What the pickers add to a list's query. */
export interface PickerQuery {
  /**
   * Of the lists below, the clients' one alone accepts these.
   */
  limit?: number;
  search?: string;
  q?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/clients': { query: OfTenant & PickerQuery; reply: { clients?: Client[] } };
    'GET /mf/products': { query: OfTenant; reply: { products?: LoanProduct[] } };
    'GET /mf/applications': { query: OfTenant & { status?: string }; reply: { applications?: LoanApplication[] } };
    'GET /mf/settings/staff': { query: OfTenant; reply: { staff?: StaffMember[] } };
  }
}
