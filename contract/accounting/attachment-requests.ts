import type { OfTenant } from '../requests.ts';

/** The document that a file hangs on: an invoice's id, or `po-` and an order's. */
type OfDocument = OfTenant & { invoiceId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/attachments': {
      query: OfDocument;
      reply: { attachments?: { url: string; fileName?: string; name?: string }[] };
    };
    'POST /accounting/attachments/upload': {
      query: OfDocument;
      form: { file: Blob };
      reply: { url?: string; fileId?: string; fileName?: string };
    };
  }
}
