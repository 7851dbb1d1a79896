import { documentImportRequest, importRequest } from '#contract/accounting/book-import.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { importDocuments } from './import-documents.ts';
import { importParties } from './import-parties.ts';

export const importsArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  routes: [
    serve('POST /accounting/imports/customers', { body: importRequest }, (context) =>
      importParties(context, 'customers', context.body.records),
    ),
    serve('POST /accounting/imports/vendors', { body: importRequest }, (context) =>
      importParties(context, 'vendors', context.body.records),
    ),
    serve('POST /accounting/imports/documents', { body: documentImportRequest }, (context) =>
      importDocuments(context, context.body),
    ),
  ],
});
