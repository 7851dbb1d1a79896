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
    /**
     * A document whose number is in the books is left out. Production: not one with another customer and another sum, which
     * gets the number with -2 behind it, and one of the same customer but another day is refused by name. One whose number is
     * missing, or only counts the rows of its list, is left out when an earlier import brought the same day, name,
     * descriptions and total; `copy` is our own. So is `areNew`: invoices and bills that came without it are debts from
     * earlier books. They are owed at once, with their whole amount on account 3050 and without VAT, and get no fiscal
     * receipt. One without a day is the same on any day, and `paidBefore` is a part of its total. An expense that came without
     * a description is the one that now has it, and gets it.
     */
    'POST /accounting/imports/documents': {
      body: OfTenant & BookImport;
      reply: ImportResult;
      own: true;
    };
  }
}
