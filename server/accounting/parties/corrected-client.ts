import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { documents } from '../documents/document-store.ts';
import { customers, customersNamed } from './party-books.ts';
import { requireWholeAccount } from './whole-account.ts';

/** What a module's own client record shares with the customer book. */
export interface ClientDetails {
  displayName?: string | undefined;
  phone?: string | undefined;
  email?: string | undefined;
  tin?: string | undefined;
}

const ON_DOCUMENT = {
  displayName: 'customerName',
  phone: 'customerPhone',
  email: 'customerEmail',
  tin: 'customerTin',
} as const;
const DETAILS = ['displayName', 'phone', 'email', 'tin'] as const;

/** The name in the book, where a contact in brackets tells namesakes apart. */
function correctedName(customer: Customer, before: ClientDetails, after: ClientDetails): string {
  const { displayName: old = '', phone, email } = before;
  const { displayName: stored } = customer;
  const contact = stored.slice(old.length);
  if (!after.displayName || !stored.startsWith(old) || (contact && !contact.startsWith(' ('))) return stored;
  const known = phone ? [phone, after.phone] : [email, after.email];
  return after.displayName + (known[0] && known[1] ? contact.replace(known[0], known[1]) : contact);
}

/**
 * What is corrected on a module's own client reaches that client's customer and the invoices that the module raised,
 * wherever they still say the old. Else these, and the way into the customer portal, go on to somebody else's phone.
 */
export function passCorrectionsOn(
  context: MemberContext,
  { customerId, sourceModule }: { customerId: string | undefined; sourceModule: string },
  before: ClientDetails,
  after: ClientDetails,
): void {
  const customer = customers.find(context, customerId);
  const corrected = DETAILS.filter((key) => (before[key] ?? '') !== (after[key] ?? ''));
  if (!customer || corrected.length === 0) return;

  const saysOld = (key: keyof ClientDetails, stored = '') =>
    stored === (before[key] ?? '') ||
    (key === 'phone' && normalizePhone(stored) === normalizePhone(before.phone ?? ''));
  const ofCustomer = corrected.filter((key) => key !== 'displayName' && saysOld(key, customer[key]));
  if (ofCustomer.some((key) => key !== 'tin')) requireWholeAccount(context, customer.customerId);
  const name = correctedName(customer, before, after);
  const isTaken = customersNamed(context, name).some((known) => known.customerId !== customer.customerId);
  customers.update(context, customer.customerId, {
    ...Object.fromEntries(ofCustomer.map((key) => [key, after[key] ?? ''])),
    ...(!isTaken && { displayName: name }),
  });

  const valueOn = (document: AccountingDocument, key: keyof ClientDetails) => document[ON_DOCUMENT[key]];
  for (const document of documents.list(context, { customerId: customer.customerId, sourceModule })) {
    const outdated = corrected.filter((key) => saysOld(key, valueOn(document, key)));
    const changes = Object.fromEntries(outdated.map((key) => [ON_DOCUMENT[key], after[key] ?? '']));
    if (outdated.length > 0) documents.update(context, document.invoiceId, changes);
  }
}
