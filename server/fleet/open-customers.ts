import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { type Mode, MODE_ORDER } from '#contract/fleet/record-types.ts';
import { can, holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { recordsOf } from './fleet-store.ts';
import { modesReadBy } from './mode-reach.ts';

/** Of each mode's records, the ids and names of those whom they are about. */
function peopleOf(context: MemberContext): Record<Mode, object[]> {
  const [customer, client] = [['customerId', 'customerName'] as const, ['clientId', 'clientName'] as const];
  return {
    fleet: recordsOf('trip').listFields(context, customer),
    clearing: [
      ...recordsOf('clearing_job').listFields(context, client),
      ...recordsOf('clearing_quotation').listFields(context, client),
      ...recordsOf('client_ledger_entry').listFields(context, ['clientName']),
    ],
    rental: [
      ...recordsOf('rental_booking').listFields(context, customer),
      ...recordsOf('rental_kyc_document').listFields(context, customer),
    ],
    sales: recordsOf('sales_agreement').listFields(context, customer),
  };
}

const plain = (text: unknown) => (typeof text === 'string' ? text.trim().toLowerCase() : '');

/**
 * Whom a form offers to this member, as a condition on a list with names in `nameField`. Those known only from records of
 * modes that the member does not read are nobody here. Whoever invoices finds them by their whole name all the same,
 * since the invoice would go to that account.
 */
export function openCustomers(context: MemberContext, typed: string | undefined) {
  const invoices = can(context, fleetRoles.right('finance.manage'));
  const modes = modesReadBy(context);
  const readsAll = modes.length === MODE_ORDER.length || holdsModule(context, ['accounting', 'crm']);
  const people = readsAll ? undefined : peopleOf(context);
  const known = (isOpen: boolean) =>
    MODE_ORDER.filter((mode) => modes.includes(mode) === isOpen)
      .flatMap((mode) => people?.[mode] ?? [])
      .flatMap((record) => Object.values(record).map(plain));
  const open = new Set(known(true));
  const hidden = JSON.stringify(known(false).filter((person) => person && !open.has(person)));
  return {
    showsPhones: readsAll || invoices,
    among(nameField: 'displayName' | 'fullName'): Condition[] {
      if (readsAll) return [];
      const name = `lower(trim(json_extract(data, '$.${nameField}')))`;
      const isHidden = `lower(id) IN (SELECT value FROM json_each(?)) OR ${name} IN (SELECT value FROM json_each(?))`;
      return [[`(${name} = ? OR NOT (${isHidden}))`, invoices ? plain(typed) : '', hidden, hidden]];
    },
  };
}
