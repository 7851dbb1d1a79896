import type { PerBranch, OfTenant } from '../requests.ts';
import type { CatalogSettings, WholesaleBook, WholesaleCustomer, WholesalePrice } from './catalog.ts';
import type { ImportOutcome, ItemChanges, NewItem } from './item.ts';
import type { ServedItem } from './served-records.ts';

/** The quarry and the import of the settings page name no maker. */
interface Made {
  createdByUserId?: string;
}

/** Some servers page the list, whether asked to or not. */
type ItemPage = { items?: ServedItem[]; data?: ServedItem[]; total?: number } | ServedItem[];

type ServedSettings = Partial<Record<keyof CatalogSettings, unknown>>;

declare module '#contract/requests.ts' {
  interface Requests {
    /** Without a `limit` it is the whole catalogue. With one, no more than 200 items come. As `csv` it is a file. */
    'GET /inventory/items': {
      query: OfTenant & PerBranch & { limit?: number; offset?: number; search?: string; format?: 'csv' };
      reply: ItemPage;
    };
    'GET /inventory/items/:itemId': { reply: ServedItem };
    'POST /inventory/items': {
      body: OfTenant & Made & NewItem;
      reply: ServedItem & { item?: ServedItem };
    };
    /**
     * Changes only the fields that it names. A document that writes back a description sends that alone. Production: a
     * cost price that was missing is also what the opening stock cost that has no cost yet, from its day on, and what was
     * sold before any stock was known. A later price leaves those sales as they are, also when one of them is corrected,
     * unless `openingRate` says that the goods had cost that all along.
     */
    'PUT /inventory/items/:itemId': { body: Partial<OfTenant> & Made & ItemChanges };
    'DELETE /inventory/items/:itemId': {};

    /** No more than 500 ids. */
    'POST /inventory/items/bulk-delete': {
      body: OfTenant & { itemIds: string[] };
      reply: { deleted?: number; failed?: number };
    };
    'POST /inventory/items/bulk-category': {
      body: OfTenant & { itemIds: string[]; category: string };
      reply: { updated?: number; failed?: number };
    };
    /**
     * Production: the `taxCode` and `taxRate` of a row are those of the item that it makes. A known item keeps its own,
     * but if it has no cost price or selling price yet, it gets the row's, as though a member had typed it. A barcode that
     * another item has is refused elsewhere; here the item comes in without it. Where anything of a row was left out,
     * `errors` names it, but `failed` doesn't count it.
     */
    'POST /inventory/items/bulk': {
      body: OfTenant & Made & { items: (NewItem & { row?: number })[] };
      reply: Partial<ImportOutcome>;
    };
    'POST /inventory/item-images/upload': { query: OfTenant; form: { file: Blob }; reply: { url?: string } };
    'GET /inventory/item-images/:fileName': { reply: Blob };

    'GET /inventory/categories': { query: OfTenant; reply: { categories: { name: string }[] } };
    'POST /inventory/categories': { body: OfTenant & { name: string } };

    'GET /inventory/catalog-settings': { query: OfTenant; reply: ServedSettings };
    'PUT /inventory/catalog-settings': { query: OfTenant; body: OfTenant & CatalogSettings; reply: ServedSettings };

    'GET /inventory/wholesale': { query: OfTenant; reply: WholesaleBook };
    'GET /inventory/wholesale/document-pricing': {
      query: OfTenant;
      reply: { enabled?: boolean; customers?: Pick<WholesaleCustomer, 'customerId'>[]; prices?: WholesalePrice[] };
    };
    'PUT /inventory/wholesale/prices': {
      query: OfTenant;
      body: OfTenant & { prices: WholesalePrice[] };
      reply: { prices: WholesalePrice[] };
    };
    'POST /inventory/wholesale/customers': { query: OfTenant; body: OfTenant & WholesaleCustomer };
    'DELETE /inventory/wholesale/customers': { query: OfTenant & { customerId: string } };
  }
}
