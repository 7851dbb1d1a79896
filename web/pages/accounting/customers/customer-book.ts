import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { createResource } from '#core/requests/resource.ts';
import { accountingData } from '../accounting-api.ts';

/** The company's customers, read once for every list and picker of the page. */
export const customers = createResource(() => accountingData.rows('GET /accounting/customers', 'customers?'));

/** Nothing when the book cannot be read. */
export async function customerWithId(customerId: string): Promise<Customer | undefined> {
  const book = customerId ? await customers.load() : undefined;
  return book?.ok ? book.data.find((customer) => customer.customerId === customerId) : undefined;
}

/** By the document's customer id, or failing that by its name. Nothing when the book cannot be read. */
export async function customerOf({ customerId, customerName }: AccountingDocument): Promise<Customer | undefined> {
  const book = await customers.load();
  if (!book.ok) return undefined;
  return (
    book.data.find((customer) => customer.customerId === customerId) ??
    book.data.find((customer) => customer.displayName === customerName)
  );
}
