import { partyInput, type PartyInput } from '#contract/accounting/party.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { adoptTypedSuppliers } from '#server/platform/store/typed-suppliers.ts';
import { validate } from '#server/platform/validate.ts';
import { contactKey, customers, customersNamed, vendors, vendorsNamed } from '../parties/party-books.ts';
import { adoptTypedCustomers } from '../parties/typed-customers.ts';
import { importEach } from './import-each.ts';

export type BookName = 'customers' | 'vendors';

interface Party extends PartyInput {
  id: string;
  contactPhone?: string;
}

/** A book in which each name is looked up by itself, so that a long file never reads the whole of it. */
export function openPartyBook(context: TenantContext, book: BookName) {
  const named = (name: string): Party[] =>
    book === 'customers'
      ? customersNamed(context, name.trim()).map((customer) => ({ ...customer, id: customer.customerId }))
      : vendorsNamed(context, name.trim()).map((vendor) => ({ ...vendor, id: vendor.vendorId }));
  return {
    find: (name: string): Party | undefined => named(name).at(-1),
    named,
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

/** A cell may hold several numbers. */
const phonesIn = (typed?: string | null) => (typed ?? '').split(/[,;/]/).map(contactKey).filter(Boolean);

/** Of the parties of one name, whom a row means. Two phone numbers are two people, and a person must tell them apart. */
function whomRowMeans(namesakes: readonly Party[], { displayName, phone }: PartyInput): Party | undefined {
  const typed = new Set(phonesIn(phone));
  const known = namesakes.map((party) => ({ party, phones: [party.phone, party.contactPhone].flatMap(phonesIn) }));
  const same =
    known.findLast(({ phones }) => phones.some((one) => typed.has(one))) ??
    known.findLast(({ phones }) => typed.size === 0 || phones.length === 0);
  if (!same && namesakes.length > 0)
    refuse(409, 'name_has_another_phone', [
      `${displayName} is in the book with another phone number. Correct it there, or give this one a fuller name.`,
      `${displayName} yupo kwenye kitabu chako kwa namba nyingine ya simu. Irekebishe huko, au mpe huyu jina kamili zaidi.`,
    ]);
  return same?.party;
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
    const known = whomRowMeans(book.named(input.displayName), input);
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
