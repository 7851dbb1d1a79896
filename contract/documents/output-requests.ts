import type { OfTenant } from '../requests.ts';
import type { DocumentData } from './document-data.ts';

/** Where the file can be fetched, and what to call it. */
interface ServedFile {
  downloadUrl?: string;
  fileName?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Renders a print model as a PDF. `documentType` is in the form of `apiDocumentType`.
     * Production: an invoice ends with the setting `invoiceFooter`, where its template has no footer or the usual one.
     */
    'POST /messaging/document-media/generate': {
      body: OfTenant & {
        documentType: string;
        documentData: Omit<DocumentData, 'documentType'> & { documentType: string };
      };
      reply: ServedFile;
    };
    /** Serves a finished page at a temporary public address, for the system's browser. */
    'POST /messaging/document-html': { body: OfTenant & { fileName: string; html: string }; reply: ServedFile };
    /** What the reply above leads to here. Production is free to serve it elsewhere. */
    'GET /messaging/document-html/:key': { reply: Blob; own: true };
    'GET /messaging/document-qr': { query: { payload: string; format: 'svg'; size: number }; reply: Blob };
  }
}
