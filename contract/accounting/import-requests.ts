import type { OfTenant } from '../requests.ts';
import type { BookImport, ImportResult } from './book-import.ts';

interface PartyImport {
  body: OfTenant & Pick<BookImport, 'records'>;
  reply: ImportResult;
  own: true;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /accounting/imports/customers': PartyImport;
    'POST /accounting/imports/vendors': PartyImport;
    'POST /accounting/imports/documents': {
      body: OfTenant & BookImport;
      reply: ImportResult;
      own: true;
    };
  }
}
