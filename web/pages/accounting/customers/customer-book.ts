import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { accountingApi } from '../accounting-api.ts';

/** The company's customers, read once for every list and picker of the page. */
export const customers = createResource(async () => {
  const result = await accountingApi.get<{ customers?: Customer[] }>('/accounting/customers');
  return mapResult(result, (reply) => reply.customers ?? []);
});

export function customerPath({ customerId }: Customer, below = ''): string {
  return `/accounting/customers/${encodeURIComponent(customerId)}${below}`;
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
