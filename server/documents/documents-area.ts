/*
 * Gathers the document routes under all module keys: QR codes, published pages, and a PDF route
 * that answers as not configured so that the pages fall back to their own layout.
 */
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { publishedDocumentRoutes } from './published-documents.ts';
import { qrCodeRoute } from './qr-code.ts';

export const documentsArea = defineArea({
  modules: MODULE_KEYS,
  routes: [
    // The pages then lay the document out themselves.
    serve('POST /messaging/document-media/generate', () => refuseAsNotConfigured('The PDF generator')),
    qrCodeRoute,
    publishedDocumentRoutes,
  ],
});
