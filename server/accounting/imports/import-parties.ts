import { partyInput, type PartyInput } from '#contract/accounting/party.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { validate } from '#server/platform/validate.ts';
import { customers, vendors } from '../parties/party-books.ts';
import { importEach } from './import-each.ts';

export type BookName = 'customers' | 'vendors';

interface Party extends PartyInput {
  id: string;
}

const nameKey = (name: string) => name.trim().toLowerCase();

/** A book read once and looked up by name, so that a long file does not read it again for every row. */
export function openPartyBook(context: TenantContext, book: BookName) {
  const stored: Party[] =
    book === 'customers'
      ? customers.list(context).map((customer) => ({ ...customer, id: customer.customerId }))
      : vendors.list(context).map((vendor) => ({ ...vendor, id: vendor.vendorId }));
  const byName = new Map(stored.map((party) => [nameKey(party.displayName), party]));

  function remember(party: Party): Party {
    byName.set(nameKey(party.displayName), party);
    return party;
  }

  return {
    find: (name: string) => byName.get(nameKey(name)),
    add(input: PartyInput): Party {
      const party = { status: 'active' as const, ...input, country: input.country || 'Tanzania' };
      const id =
        book === 'customers'
          ? customers.insert(context, { ...party, customerId: nextNumber(context, 'cust-') }).customerId
          : vendors.insert(context, party).vendorId;
      return remember({ ...party, id });
    },
    change(party: Party, changes: Partial<PartyInput>): void {
      (book === 'customers' ? customers : vendors).update(context, party.id, changes);
      remember({ ...party, ...changes });
    },
  };
}

/** A name that is already in the book only has its empty fields filled in: nothing stored is overwritten. */
export function importParties(context: TenantContext, name: BookName, records: unknown[]) {
  const book = openPartyBook(context, name);
  return importEach(context, records, (record, result) => {
    const input = validate(partyInput, record);
    const known = book.find(input.displayName);
    if (!known) {
      result.created.push(book.add(input).id);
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
