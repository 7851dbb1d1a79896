import type { ServedCustomer } from '#contract/accounting/customer-requests.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { accountingData } from '../accounting-api.ts';

/** Older customers, and those that another module wrote, have their name and contact elsewhere. */
function customerFrom(served: Customer & ServedCustomer): Customer {
  const { customerName = '', contactEmail, contactPhone, ...customer } = served;
  return {
    ...customer,
    displayName: customer.displayName || customerName,
    email: customer.email || contactEmail,
    phone: customer.phone || contactPhone,
  };
}

/** The company's customers, read once for every list and picker of the page. */
export const customers = createResource(async () => {
  const result = await accountingData.rows('GET /accounting/customers', 'customers?');
  return mapResult(result, (served) => served.map(customerFrom));
});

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
