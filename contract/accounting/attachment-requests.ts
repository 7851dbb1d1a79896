import type { OfTenant } from '../requests.ts';

/** The document that a file hangs on: an invoice's id, or `po-` and an order's. */
type OfDocument = OfTenant & { invoiceId: string };

/** A file of a document. Its address is a path under `/api/`. */
export interface ServedAttachment {
  url: string;
  fileName?: string;
  name?: string;
  size?: number;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/attachments': { query: OfDocument; reply: { attachments?: ServedAttachment[] } };
    'POST /accounting/attachments/upload': {
      query: OfDocument;
      form: { file: Blob };
      reply: { url?: string; fileId?: string; fileName?: string };
    };
    'DELETE /accounting/attachments': { query: OfDocument & { fileName: string } };
    /** The address that our own server gives its files. The pages take a file's address as it comes. */
    'GET /accounting/attachments/file': { query: OfDocument & { fileName: string }; reply: Blob; own: true };
  }
}
