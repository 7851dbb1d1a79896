/*
 * Types the requests for uploading a file and for filing, listing, editing, verifying and
 * rejecting documents. Uploading and filing are two separate requests. The upload's reply is
 * `Partial`, so a caller must allow for each of its fields being absent.
 */
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { FiledDocument, FileOwner, MediaUpload, NewDocument } from './filed-document.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /mf/media/upload': { form: OfTenant & FileOwner & { file: Blob }; reply: Partial<MediaUpload> };
    /** Where the local server's `fileUrl` points. */
    'GET /mf/media/:fileName': { reply: Blob; own: true };
    'GET /mf/documents': { query: Partial<OfTenant & FileOwner>; reply: ListedOrBare<'documents?', FiledDocument> };
    'POST /mf/documents': { body: OfTenant & NewDocument };
    'GET /mf/documents/:documentId': { reply: FiledDocument };
    'PUT /mf/documents/:documentId': {
      /**
       * An edit sends all four details along with its reason, not just the changed ones.
       */
      body: { documentType: string; fileName: string; expiryDate: string; description: string; editReason: string };
    };
    'PATCH /mf/documents/:documentId/verify': { body: { verifiedByUserId: string } };
    'PATCH /mf/documents/:documentId/reject': { body: { rejectionReason: string } };
  }
}
