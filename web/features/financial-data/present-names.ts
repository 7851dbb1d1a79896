import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';

/** What each customer and supplier is called now, by id. A book that the member may not read adds none. */
const presentNames = follow(
  createResource(async () => {
    const [customers, vendors] = await Promise.all([
      companyData.call('GET /accounting/customers'),
      companyData.call('GET /accounting/vendors'),
    ]);
    const names = new Map<string, string>();
    if (customers.ok) {
      for (const { customerId, displayName } of rowsOf(customers.data, 'customers', 'items'))
        names.set(customerId, displayName);
    }
    if (vendors.ok) {
      for (const { vendorId = '', displayName = '' } of rowsOf(vendors.data, 'vendors', 'items'))
        names.set(vendorId, displayName);
    }
    return succeed(names);
  }),
  '/accounting',
);

/** Reads the names while the documents that need them are on their way. */
export const prepareNames = () => void presentNames.load();

interface Named {
  customerId?: string | undefined;
  customerName?: string | undefined;
}

/** For reports by party: a document keeps the name that it was issued under, so a renamed customer would be two. */
export async function withPresentNames<Document extends Named>(documents: readonly Document[]): Promise<Document[]> {
  const names = await presentNames.load();
  return documents.map((document) => {
    const name = names.ok && document.customerId ? names.data.get(document.customerId) : undefined;
    return name ? { ...document, customerName: name } : document;
  });
}
