import type { ListedOrBare, OfTenant } from '../requests.ts';
import type { AccountingDocument, DocumentType } from './document.ts';
import type { Customer } from './party.ts';
import type { PortalLink } from './portal-link.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/customers': { query: OfTenant & { limit?: number }; reply: { customers: Customer[] } };
    'POST /accounting/customers/:customerId/portal-link': {
      body: OfTenant;
      reply: PortalLink;
      own: true;
    };
    'GET /accounting/invoices': {
      query: OfTenant & { documentType?: DocumentType };
      reply: ListedOrBare<'invoices', AccountingDocument>;
    };
    'GET /accounting/invoices/:invoiceId': {
      query: Partial<OfTenant>;
      reply: AccountingDocument | { invoice: AccountingDocument };
    };
    'PUT /accounting/invoices/:invoiceId': { body: { invoiceId: string; status: 'sent' } };
  }
}
