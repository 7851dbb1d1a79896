import { partyInput, type PartyInput } from '#contract/accounting/party.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { adoptTypedSuppliers } from '#server/platform/store/typed-suppliers.ts';
import { validate } from '#server/platform/validate.ts';
import { customers, customersNamed, vendors, vendorsNamed } from '../parties/party-books.ts';
import { adoptTypedCustomers } from '../parties/typed-customers.ts';
import { importEach } from './import-each.ts';

export type BookName = 'customers' | 'vendors';

interface Party extends PartyInput {
  id: string;
}

/** A book in which each name is looked up by itself, so that a long file never reads the whole of it. */
export function openPartyBook(context: TenantContext, book: BookName) {
  return {
    find(name: string): Party | undefined {
      const customer = book === 'customers' ? customersNamed(context, name.trim()).at(-1) : undefined;
      const vendor = book === 'vendors' ? vendorsNamed(context, name.trim()).at(-1) : undefined;
      if (customer) return { ...customer, id: customer.customerId };
      return vendor && { ...vendor, id: vendor.vendorId };
    },
    /** Answers its id. */
    add(input: PartyInput): string {
      const party = { status: 'active' as const, ...input, country: input.country || 'Tanzania' };
      return book === 'customers'
        ? customers.insert(context, { ...party, customerId: nextNumber(context, 'cust-') }).customerId
        : vendors.insert(context, party).vendorId;
    },
    change(party: Party, changes: Partial<PartyInput>): void {
      (book === 'customers' ? customers : vendors).update(context, party.id, changes);
    },
    /** After an import that may have added to the book. */
    finish: () => book === 'vendors' && adoptTypedSuppliers(context),
  };
}

/** A name that is already in the book only has its empty fields filled in: nothing stored is overwritten. */
export function importParties(context: MemberContext, name: BookName, records: unknown[]) {
  const book = openPartyBook(context, name);
  const added: string[] = [];
  const finish = () => {
    book.finish();
    if (name === 'customers') adoptTypedCustomers(context, customers.list(context, { customerId: { in: added } }));
  };
  return importEach(context, records, finish, (record, result) => {
    const input = validate(partyInput, record);
    const known = book.find(input.displayName);
    if (!known) {
      const id = book.add(input);
      added.push(id);
      result.created.push(id);
      return;
    }

    const held = new Map(Object.entries(known));
    const gaps = Object.entries(input).filter(([field, value]) => value && !held.get(field));
    result.matched.push(known.id);
    if (gaps.length === 0) return;
    book.change(known, Object.fromEntries(gaps));
    result.enriched.push(known.id);
  });
}
