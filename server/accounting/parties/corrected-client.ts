import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { isSameName } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { documents } from '../documents/document-store.ts';
import { customers, customersNamed, isWhomStaffMeant } from './party-books.ts';
import { isCompleted, spansMonths } from './typed-customers.ts';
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
export function correctedName(customer: Customer, before: ClientDetails, after: ClientDetails): string {
  const { displayName: old = '', phone, email } = before;
  const { displayName: stored } = customer;
  const contact = stored.slice(old.length);
  if (!after.displayName || !stored.startsWith(old) || (contact && !contact.startsWith(' ('))) return stored;
  const known = phone ? [phone, after.phone] : [email, after.email];
  return after.displayName + (known[0] && known[1] ? contact.replace(known[0], known[1]) : contact);
}

interface Account {
  customerId: string | undefined;
  sourceModule: string;
  /** The customer whom the client's new name means. */
  meant: () => string;
  /** Where the module's clients may share a customer: whether an invoice is this client's, and another deals by it too. */
  owns?: (document: AccountingDocument) => boolean;
  isShared?: boolean;
}

/** Beside a namesake, a customer's name is followed by a contact in brackets. */
const isToldApart = (stored: string, name = '') => name !== '' && stored.startsWith(`${name} (`);

/** A customer who was made by a slip bears the client's own phone number in brackets, and the right one is there still. */
const wasMadeBySlip = (context: MemberContext, customer: Customer, former: string, after: ClientDetails) =>
  isToldApart(customer.displayName, former) &&
  customersNamed(context, after.displayName ?? '').some((known) => isWhomStaffMeant(known, after));

/**
 * Whether a client bore another customer's name by a slip: one with whom others deal, or whose right name is in the book.
 * A name that was completed, or that the module billed in two months, was the client's own.
 */
function wasSomebodyElse(
  context: MemberContext,
  customer: Customer,
  { sourceModule, isShared, owns = (one) => one.sourceModule === sourceModule }: Account,
  former: string,
  after: ClientDetails,
): boolean {
  const { displayName: name = '' } = after;
  if (isSameName(former, name) || isCompleted(former, name)) return false;
  if (!isSameName(customer.displayName, former) && !wasMadeBySlip(context, customer, former, after)) return false;
  const all = documents.list(context, { customerId: customer.customerId });
  const billed = all.filter(owns);
  const isOthers = isShared || billed.length < all.length || customersNamed(context, name).length > 0;
  return !spansMonths(billed) && isOthers;
}

/**
 * What is corrected on a module's own client reaches that client's customer and the invoices that the module raised,
 * wherever they still say the old. Else these, and the way into the customer portal, go on to somebody else's phone.
 * Answers the client's customer, which is another where the old name was a slip.
 */
export function passCorrectionsOn(
  context: MemberContext,
  account: Account,
  before: ClientDetails,
  after: ClientDetails,
): string | undefined {
  const { customerId, sourceModule } = account;
  const customer = customers.find(context, customerId);
  const corrected = DETAILS.filter((key) => (before[key] ?? '') !== (after[key] ?? ''));
  if (!customer || corrected.length === 0) return customerId;

  const saysOld = (key: keyof ClientDetails, stored = '') =>
    stored === (before[key] ?? '') ||
    (key === 'displayName' && isToldApart(stored, before.displayName)) ||
    (key === 'phone' && normalizePhone(stored) === normalizePhone(before.phone ?? ''));
  const isAnother = wasSomebodyElse(context, customer, account, before.displayName ?? '', after);
  if (!isAnother) {
    const ofCustomer = corrected.filter((key) => key !== 'displayName' && saysOld(key, customer[key]));
    if (ofCustomer.some((key) => key !== 'tin')) requireWholeAccount(context, customer.customerId);
    const name = correctedName(customer, before, after);
    const isTaken = customersNamed(context, name).some((known) => known.customerId !== customer.customerId);
    customers.update(context, customer.customerId, {
      ...Object.fromEntries(ofCustomer.map((key) => [key, after[key] ?? ''])),
      ...(!isTaken && { displayName: name }),
    });
  }
  const rightId = isAnother ? account.meant() : customer.customerId;

  const valueOn = (document: AccountingDocument, key: keyof ClientDetails) => document[ON_DOCUMENT[key]];
  for (const document of documents.list(context, { customerId: customer.customerId, sourceModule })) {
    if (isAnother && account.owns?.(document) === false) continue;
    const outdated = corrected.filter((key) => saysOld(key, valueOn(document, key)));
    const changes = Object.fromEntries(outdated.map((key) => [ON_DOCUMENT[key], after[key] ?? '']));
    if (outdated.length > 0) documents.update(context, document.invoiceId, { ...changes, customerId: rightId });
  }
  return rightId;
}
