/*
 * Types the requests of the document shop, for the firm's staff and for buyers on the public site.
 * A buyer's order replies with a `PublicJob`, whose `jobId` then leads to its status, checkout,
 * WhatsApp handoff and download. Those public job requests carry the tenant through `OfTenant`;
 * the staff's do not.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { PublicSite } from '../website/site.ts';
import type { Answers, DocJob, DocTemplate, JobMove, PublicJob } from './shop.ts';

/**
 * `templateId` is taken out and put back as optional, because an intersection alone would leave it
 * required. `samples` are left out since they have a request of their own.
 */
export type TemplateBody = Omit<DocTemplate, 'templateId' | 'samples'> & { templateId?: string | undefined };

/**
 * Shared by staff and buyers. The e-mail is optional here, but the public request intersects this
 * with a required `submitterEmail`, so a buyer cannot order without one.
 */
interface NewJob {
  templateId: string;
  mode: DocJob['mode'];
  submitterName: string;
  submitterEmail?: string | undefined;
  answers: Answers;
  disclaimerAck: boolean;
}

/**
 * A buyer's later calls repeat the e-mail next to the `jobId`. Checkout is the exception: there it
 * is optional.
 */
type Buyer = OfTenant & { email: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/doc-templates': { reply: { templates?: DocTemplate[] } };
    /** With a `templateId` it changes that template. */
    'POST /attorneys/doc-templates': { body: TemplateBody; reply: DocTemplate; updates: boolean };
    'POST /attorneys/doc-templates/:templateId/samples': {
      /**
       * Base64 writes three bytes as four characters, so a file of 3 MB makes a body of about 4
       * MB.
       */
      body: { name: string; mimeType: string; dataBase64: string };
    };
    'GET /attorneys/doc-jobs': { reply: { jobs?: DocJob[] } };
    'POST /attorneys/doc-jobs': { body: NewJob };
    'PATCH /attorneys/doc-jobs/:jobId': { body: { draftText: string }; own: true };
    /** A payment that is taken back in Accounting leaves the request unpaid again. */
    'POST /attorneys/doc-jobs/:jobId/transition': { body: { move: JobMove }; own: true };
    'GET /attorneys/doc-jobs/:jobId/download': { query: { format: string }; reply: Blob; own: true };

    'GET /attorneys/public/site': {
      /**
       * The type insists on none of the three, so an empty query compiles as well.
       */
      query: { slug?: string; tenantId?: string; domain?: string };
      reply: { site?: PublicSite & { legalInquiryWhatsapp?: string | undefined }; templates?: DocTemplate[] };
    };
    'GET /attorneys/public/doc-templates': { query: OfTenant; reply: { templates?: DocTemplate[] } };
    'POST /attorneys/public/doc-jobs': {
      body: OfTenant & NewJob & { submitterEmail: string; submitterPhone: string };
      reply: PublicJob;
    };
    'GET /attorneys/public/doc-jobs/:jobId': { query: Buyer; reply: PublicJob };
    /** Production: a request that was cancelled while its buyer paid is sold all the same. */
    'POST /attorneys/public/doc-jobs/:jobId/checkout': {
      body: OfTenant & { redirectUrl: string; email?: string };
      reply: {
        job?: PublicJob;
        /**
         * The address to pay at may come here or under one of three names in `paymentLink`. All of
         * them are optional, so a caller has to try them in turn and be ready for none.
         */
        checkoutUrl?: string | undefined;
        paymentLink?: { providerCheckoutUrl?: string; checkoutUrl?: string; paymentLinkUrl?: string };
      };
    };
    'POST /attorneys/public/doc-jobs/:jobId/whatsapp-handoff': {
      body: Buyer;
      /**
       * May be missing even when the request succeeds, so check it before opening a window.
       */
      reply: { job?: PublicJob; whatsappUrl?: string | undefined };
    };
    'GET /attorneys/public/doc-jobs/:jobId/download': { query: Buyer & { format: string }; reply: Blob };
  }
}
