/*
 * Answers the search boxes of the fleet forms with short lists of ids and names, taken from the
 * books of accounting, CRM, payroll and stock. Each GET route asks for the right to view records
 * and passes the query text `q` through `matching`. The POST route stores a typed customer as a
 * contact and returns the contact's id, so that id comes from the contacts and not from the
 * customer list.
 */
import * as v from 'valibot';
import { emailAddress, requiredName, shortText } from '#contract/field-shapes.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import type { PickerItem } from '#contract/fleet/register-requests.ts';
import { customers, vendors } from '#server/accounting/parties/party-books.ts';
import { contacts } from '#server/crm/contacts.ts';
import { tidyPerson } from '#server/crm/people.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { items } from '#server/stock/items.ts';
import { keepsFleetRecords } from './form-keepers.ts';
import { openCustomers } from './open-customers.ts';

const MOST_MATCHES = 30;

/**
 * The limit holds for one list, so the customer search, which joins two lists, can return up to 60
 * entries.
 */
const matching = <Field extends string>(text: string | undefined, ...fields: Field[]) => ({
  search: { text, fields },
  limit: MOST_MATCHES,
});
const customerInput = v.object({
  fullName: requiredName(),
  phone: v.optional(shortText),
  email: v.optional(emailAddress),
});
const viewing = { permission: fleetRoles.right('records.view') };

/** Names from other modules, for a member who has none of them. */
export const fleetPickersArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    serve('GET /tarvolt360/crm/customers', viewing, (context) => {
      const { q } = context.query;
      // `among` narrows by the name field of the list it is used on, which is why it is called
      // once with `displayName` and once with `fullName`.
      const { among, showsPhones } = openCustomers(context, q);
      const billed = customers
        .list(context, {}, { ...matching(q, 'displayName', 'phone'), conditions: among('displayName') })
        .map((customer): PickerItem => ({
          id: customer.customerId,
          name: customer.displayName,
          phone: showsPhones ? customer.phone : undefined,
        }));
      const known = contacts
        .list(context, {}, { ...matching(q, 'fullName', 'phoneNumber'), conditions: among('fullName') })
        .map((contact): PickerItem => ({
          id: contact.contactId,
          name: contact.fullName ?? '',
          phone: showsPhones ? contact.phoneNumber : undefined,
        }));
      // Billed customers come first, and a contact with exactly the same name as one of them is
      // left out. Two contacts who share a name both stay.
      return { customers: [...billed, ...known.filter(({ name }) => !billed.some((other) => other.name === name))] };
    }),
    serve('POST /tarvolt360/crm/customers', { admits: keepsFleetRecords, body: customerInput }, (context) => {
      const { fullName, phone = '', email } = context.body;
      const contact = contacts.insert(context, {
        ...tidyPerson({ fullName, phoneNumber: phone, emailAddress: email }),
        source: 'manual',
        groupIds: [],
      });
      return { id: contact.contactId, name: contact.fullName };
    }),
    serve('GET /tarvolt360/hr/employees', viewing, (context) => {
      const found = employees.list(context, {}, matching(context.query.q, 'fullName', 'jobTitle'));
      // Gives 1 for a job title with "driver" or its Swahili word "dereva" in any case, otherwise
      // 0. Sorting by the difference puts drivers first, and as `toSorted` is stable, the others
      // keep their order.
      const drives = ({ jobTitle = '' }: { jobTitle?: string | undefined }) => Number(/driver|dereva/i.test(jobTitle));
      return {
        employees: found
          .toSorted((first, second) => drives(second) - drives(first))
          .map(({ employeeId, fullName, jobTitle }) => ({ id: employeeId, name: fullName, company: jobTitle })),
      };
    }),
    serve('GET /tarvolt360/inventory/items', viewing, (context) => ({
      items: items
        .list(context, {}, matching(context.query.q, 'name', 'sku'))
        .map(({ itemId, name, standardCost }) => ({ id: itemId, name, unitCost: standardCost })),
    })),
    serve('GET /tarvolt360/vendors', viewing, (context) => ({
      items: vendors
        .list(context, {}, matching(context.query.q, 'displayName'))
        .map(({ vendorId, displayName, phone }) => ({ id: vendorId, name: displayName, phone })),
    })),
  ],
});
