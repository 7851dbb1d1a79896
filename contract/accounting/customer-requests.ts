import type { PerBranch, OfTenant } from '../requests.ts';
import type { Customer, CustomerTrashEntry, LeftDocuments, PartyInput } from './party.ts';
import type { PortalLink } from './portal-link.ts';

/** A new customer, also under other names. */
export type ServedCustomer = Partial<Customer> & { id?: string; name?: string; customerName?: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/customers': {
      query: OfTenant & PerBranch & { limit?: number };
      reply: { customers?: Customer[]; items?: Customer[] } | Customer[];
    };
    /**
     * Production: documents of selling that give only this customer's name become theirs, unless both have a phone number or
     * an e-mail address and these differ.
     */
    'POST /accounting/customers': {
      body: OfTenant & PartyInput & { name?: string };
      reply: ServedCustomer & { customer?: ServedCustomer };
    };
    /**
     * An empty text clears its field.
     * Production: refuse a new `phone` or `email` from a member to whom part of the customer's account is closed. Documents
     * that became theirs by a former name alone go back to that name, unless they had others under it in two months, or the
     * name was only completed. `leftTo` tells the page how many did, or with `isKept` how many others stay theirs. Those that
     * stay take the new name, and are still found by the old one.
     */
    'PUT /accounting/customers/:customerId': {
      body: OfTenant & PartyInput;
      reply: { leftTo?: LeftDocuments | undefined };
    };
    /** To the trash. */
    'DELETE /accounting/customers/:customerId': {};
    'GET /accounting/customer-trash': { query: OfTenant; reply: { customers?: CustomerTrashEntry[] } };
    /** A name that someone has taken since is refused as `customer_name_taken`. */
    'POST /accounting/customer-trash/:trashId/restore': { query: OfTenant; body: {} };
    'DELETE /accounting/customer-trash/:trashId': { query: OfTenant };
    'POST /accounting/customers/:customerId/portal-link': {
      body: OfTenant;
      reply: PortalLink;
      own: true;
    };
  }
}
