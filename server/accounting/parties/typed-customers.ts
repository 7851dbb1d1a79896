import type { Customer } from '#contract/accounting/party.ts';
import { nameKey } from '#contract/name-key.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { nameKeyIn } from '#server/platform/store/text-lookup.ts';
import '../documents/document-figures.ts';
import { documents } from '../documents/document-store.ts';
import { outsideWalls } from '../documents/find-documents.ts';
import { isPurchase, isWhomStaffMeant } from './party-books.ts';

const NAMED_ONLY = `position IN (SELECT document FROM document_figures
  WHERE tenant_id = ? AND customer_id = '' AND ${nameKeyIn('customer_name')} IN (SELECT value FROM json_each(?)))`;

/**
 * What staff wrote out to somebody who was not in the book yet is theirs, as if they had been entered first: their TIN
 * is printed on it, and their portal shows it. Also in months that are locked: no figure changes, only whose it is.
 */
export function adoptTypedCustomers(context: MemberContext, entered: readonly Customer[]): void {
  const byName = new Map(entered.map((customer) => [nameKey(customer.displayName), customer]));
  const named: Condition = [NAMED_ONLY, context.tenantId, JSON.stringify([...byName.keys()])];
  for (const document of documents.list(context, {}, { conditions: [named, ...outsideWalls(context)] })) {
    const { invoiceId, customerName, customerPhone: phone, customerEmail: email } = document;
    const customer = byName.get(nameKey(customerName));
    if (customer && !isPurchase(document) && isWhomStaffMeant(customer, { phone, email }))
      documents.update(context, invoiceId, { customerId: customer.customerId });
  }
}
