/*
 * Adds the routes for filings, tasks, uploads, documents, recipients and signatures to the shared
 * `Requests` interface, so that code typed against it knows what each route takes and returns. A
 * key joins the method and the path, with `:name` for a path parameter, and its value gives the
 * query, body and reply where the route has them. These are types alone, so they check no data at
 * run time.
 */
import type { OfTenant } from '../requests.ts';
import type {
  BusinessDocument,
  DocumentInput,
  NewSignatureEntry,
  Recipient,
  SendOutcome,
  SignatureEntry,
} from './business-document.ts';
import type { Filing, FilingSummary, FilingTask, NewFiling, NewFilingTask } from './filing.ts';
import type { UploadedDocument } from './uploaded-document.ts';

/**
 * Filings and tasks name their author `createdByUserId`, while documents use `createdBy` and
 * uploads use `uploadedByUserId`, so one body can't stand in for another.
 */
type Created = OfTenant & { createdByUserId: string };
type Look = { documentType: string; templateDesign: string };

/**
 * The name must resolve to the module that declares `Requests`, or the entries merge into nothing.
 * The imports above make this file a module, which such a merge needs too.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /filing-pro/summary': { query: OfTenant; reply: FilingSummary };
    'GET /filing-pro/overdue': { query: OfTenant; reply: { filings?: Filing[] } };
    'GET /filing-pro/filings': { query: OfTenant; reply: { filings: Filing[] }; own: true };
    'POST /filing-pro/filings': { body: Created & NewFiling; own: true };
    /** The day and the reference go only with `submitted`. */
    'PATCH /filing-pro/filings/:filingId/status': { body: { status: string; filedOn?: string; reference?: string } };
    'DELETE /filing-pro/filings/:filingId': {};

    'GET /filing-pro/tasks': { query: OfTenant; reply: { tasks: FilingTask[] }; own: true };
    'POST /filing-pro/tasks': { body: Created & NewFilingTask; reply: FilingTask; own: true };
    'PATCH /filing-pro/tasks/:taskId/assign': { body: { userId: string }; reply: FilingTask };
    'PATCH /filing-pro/tasks/:taskId/complete': { body: {} };
    'DELETE /filing-pro/tasks/:taskId': {};

    'GET /filing-pro/uploaded-docs': {
      query: OfTenant;
      /**
       * The whole reply is optional field by field, so a caller has to settle what a missing list
       * or usage means.
       */
      reply: { docs?: UploadedDocument[]; usage?: number; maxStorage?: number };
    };
    'POST /filing-pro/uploaded-docs': {
      /**
       * The file's content is a string in the body, unlike the PDF route, which replies with a
       * `Blob`.
       */
      body: OfTenant & Record<'fileName' | 'contentType' | 'fileData' | 'uploadedByUserId' | 'uploadedByName', string>;
    };
    'GET /filing-pro/uploaded-docs/:docId': { reply: { fileData: string; contentType?: string; fileName?: string } };
    'PATCH /filing-pro/uploaded-docs/:docId/rename': { body: { displayName: string } };
    'DELETE /filing-pro/uploaded-docs/:docId': {};

    'GET /filing-pro/documents': { query: OfTenant; reply: { documents: BusinessDocument[] }; own: true };
    'POST /filing-pro/documents': {
      body: OfTenant & Look & { createdBy: string; input: DocumentInput };
      /**
       * Only the id comes back; the full document takes a further GET by that id.
       */
      reply: { documentId: string };
    };
    'POST /filing-pro/documents/preview-text': { body: DocumentInput; reply: { text?: string } };
    'GET /filing-pro/documents/:documentId': { reply: BusinessDocument };
    /** Production: `documentType` and `templateDesign` are our own fields, since an edit may change both. */
    'PUT /filing-pro/documents/:documentId': { body: Look & { input: DocumentInput; regenerateText: boolean } };
    'PATCH /filing-pro/documents/:documentId/text': { body: { text: string } };
    'DELETE /filing-pro/documents/:documentId': {};
    'GET /filing-pro/documents/:documentId/pdf': { reply: Blob };
    'POST /filing-pro/documents/:documentId/send': {
      body: { recipientEmail: string; ccEmail?: string; recipientPhone?: string; sendSms: boolean };
      /**
       * The two channels report apart, so an email may have an outcome where the SMS has none. A
       * missing outcome is not a success.
       */
      reply: { results?: { email?: SendOutcome; sms?: SendOutcome | undefined } };
    };

    'GET /filing-pro/recipients': { query: OfTenant & { q: string }; reply: { recipients?: Recipient[] } };
    'POST /filing-pro/recipients': { body: OfTenant & Omit<Recipient, 'recipientId'>; reply: Recipient };
    'POST /filing-pro/recipients/:recipientId/touch': {};
    'GET /filing-pro/signatures': {
      query: OfTenant & { q: string; kind: SignatureEntry['kind'] };
      reply: { signatures?: SignatureEntry[] };
    };
    'POST /filing-pro/signatures': { body: OfTenant & NewSignatureEntry; reply: SignatureEntry };
    'POST /filing-pro/signatures/:signatureId/touch': {};
  }
}
