/*
 * Serves the customer book: a quick search, the usual collection routes, and a trash with its own
 * routes. A save passes through `prepare`, which refuses a taken name and guards the contacts that
 * open the portal, and then through `afterSave`, which brings the customer's invoices into line
 * with the name. Restoring from the trash repeats the name check and the adoption, since it does
 * not go through those two steps.
 */
import { type Customer, type CustomerTrashEntry, partyInput } from '#contract/accounting/party.ts';
import { isSameName } from '#contract/name-key.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { contactKey, customers, customersNamed, vendorsNamed } from './party-books.ts';
import { adoptTypedCustomers, followNewName } from './typed-customers.ts';
import { requireWholeAccount } from './whole-account.ts';

const READERS = ['dashboard', 'inventory', 'crm', 'messaging', 'reporting', 'ai_cpa', 'tra_vfd', 'payments'] as const;

/**
 * Typed `never`, so callers need no return after it.
 */
function refuseName(name: string): never {
  refuse(409, 'customer_name_taken', [`The name ${name} is already in use.`, `Jina ${name} tayari linatumika.`]);
}

function getTrashed(context: TenantContext, trashId: string): Customer {
  return customers.findInTrash(context, trashId) ?? refuseAsMissing('customer');
}

/**
 * The trash keeps no id or date of its own: the customer's id serves for both ids, and the last
 * change counts as the deletion.
 */
function trashEntry(customer: Stored<Customer>): CustomerTrashEntry {
  const { customerId, displayName, updatedAt } = customer;
  return { trashId: customerId, customerId, displayName, customer, deletedAt: updatedAt };
}

export const customersArea = defineArea({
  modules: ['accounting'],
  readModules: READERS,
  routes: [
    serve('GET /accounting/customers/search', { modules: ['accounting', 'whmcs_connector'] }, (context) => ({
      customers: customers.list(
        context,
        {},
        { limit: 25, search: { text: context.query.q, fields: ['displayName', 'email', 'phone'] } },
      ),
    })),
    serveCollection(customers, {
      path: '/accounting/customers',
      listKey: 'customers',
      trash: 'served apart',
      sort: (first, second) => first.displayName.localeCompare(second.displayName),
      body: partyInput,
      prepare(context, input, previous) {
        // Of two who were named alike before, each can still be edited.
        const isNewName = !previous || !isSameName(input.displayName, previous.displayName);
        if (isNewName && customersNamed(context, input.displayName).length > 0) refuseName(input.displayName);
        // Whoever has the phone or the mailbox signs in to the portal as the customer.
        const isReachedElsewhere = (['phone', 'email'] as const).some(
          (key) => contactKey(input[key] ?? previous?.[key]) !== contactKey(previous?.[key]),
        );
        // Both sides are compared by `contactKey`, so an e-mail address retyped in capitals is no
        // change, and a field left out of the input keeps its former value.
        if (previous && isReachedElsewhere) requireWholeAccount(context, previous.customerId);
        // The order matters. Input may override the status, but it can set neither `leftTo`, which
        // each save clears, nor the id, which an existing customer keeps.
        return {
          status: 'active' as const,
          ...input,
          leftTo: undefined,
          customerId: previous?.customerId ?? nextNumber(context, 'cust-'),
        };
      },
      // A new customer takes up invoices that bear the name already. Later only a real change of
      // name matters, and the former name is needed to tell which invoices follow.
      afterSave(context, customer, previous) {
        const { customerId, displayName } = customer;
        if (!previous) return adoptTypedCustomers(context, [customer]);
        if (isSameName(displayName, previous.displayName)) return;
        const leftTo = followNewName(context, customer, previous.displayName);
        // Written straight to the store, because a save through the route would clear `leftTo`
        // again in `prepare`.
        if (leftTo) customers.update(context, customerId, { leftTo });
      },
    }),
    serve('GET /accounting/customer-trash', (context) => ({
      customers: customers.listTrash(context).map(trashEntry).toReversed(),
    })),
    serve('POST /accounting/customer-trash/:trashId/restore', (context) => {
      const { customerId, displayName } = getTrashed(context, context.params.trashId);
      // Another customer or a vendor may have taken the name in the meantime, so both books are
      // asked before anything is restored.
      const isTaken = [customersNamed, vendorsNamed].some((named) => named(context, displayName.trim()).length > 0);
      if (isTaken) refuseName(displayName);
      const restored = customers.restore(context, customerId);
      adoptTypedCustomers(context, [restored]);
      return restored;
    }),
    serve('DELETE /accounting/customer-trash/:trashId', (context) => {
      // Looked up in the trash first, so an id that is not there is refused before anything is
      // removed.
      customers.remove(context, getTrashed(context, context.params.trashId).customerId);
      return { ok: true };
    }),
  ],
});
