import { documentImportRequest, importRequest } from '#contract/accounting/book-import.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { importDocuments } from './import-documents.ts';
import { importParties } from './import-parties.ts';

export const importsArea = defineArea({
  prefix: '/api/accounting/imports',
  modules: ['accounting'],
  routes: [
    route('POST /customers', { body: importRequest }, (context) =>
      importParties(context, 'customers', context.body.records),
    ),
    route('POST /vendors', { body: importRequest }, (context) =>
      importParties(context, 'vendors', context.body.records),
    ),
    route('POST /documents', { body: documentImportRequest }, (context) =>
      importDocuments(context, context.body.documentType, context.body.records),
    ),
  ],
});
