/*
 * Adds to the shared `Requests` map how accounting documents are listed, read one at a time and
 * marked as sent; a single document may come bare or under `invoice`.
 */
import type { ListedOrBare, OfTenant } from '../requests.ts';
import type { AccountingDocument, DocumentType } from './document.ts';

declare module '#contract/requests.ts' {
  interface Requests {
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
