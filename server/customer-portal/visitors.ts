/*
 * Works out who a portal visitor is and which records they may see. An Entrance is stored as a
 * Visitor, signIn issues a token for that visitor, and on later requests personAt resolves the
 * stored entrance again through personOf. Nothing found in the books is kept in the session, so a
 * change there takes effect at the next request. A person without a name counts as nobody
 * throughout.
 */
import { type CustomerSession, STAFF_VIEW } from '#contract/customer-portal/session-requests.ts';
import { DAY_MS, HOUR_MS } from '#contract/durations.ts';
import { isStillFor } from '#server/accounting/parties/link-addressee.ts';
import { customers, reachedAt } from '#server/accounting/parties/party-books.ts';
import { clients, matters } from '#server/attorneys/firm-records.ts';
import { activeEmployees } from '#server/hr-payroll/people/employees.ts';
import { clients as borrowers } from '#server/microfinance/records.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definePortal, type PortalContext } from '#server/platform/portal.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** How someone came in: by a phone or e-mail that a code proved, or by a link to one record. */
export interface Entrance {
  contact?: string | undefined;
  customerId?: string | undefined;
  clientId?: string | undefined;
  matterId?: string | undefined;
  /** Whom the link was made for. */
  addressee?: string | undefined;
}

export interface Visitor extends Entrance {
  visitorId: string;
  /**
   * Built from the entrance in visitorFor, and the means by which a returning visitor is
   * recognised.
   */
  entranceKey: string;
  readNoticeIds?: string[];
}

export const visitors = defineCollection<Visitor, 'visitorId'>({
  name: 'portal-visitors',
  module: 'portals',
  noun: 'visitor',
  idField: 'visitorId',
  inBackups: false,
});

/** Two people who share a phone must not read each other's loans or payslips. */
const soleOf = <Row>(found: Row[]): Row | undefined => (found.length === 1 ? found[0] : undefined);

/** The records that an entrance opens. Staff can make links, so a link never leads on to others with its contact. */
export function personOf(context: TenantContext, entrance: Entrance) {
  const { addressee = '' } = entrance;
  const linked = clients.find(context, entrance.clientId) ?? customers.find(context, entrance.customerId);
  // When the linked record is no longer for the addressee, the whole entrance is dropped. Nothing
  // is then found, the name stays undefined and callers refuse the visit.
  const { contact, customerId, clientId, matterId }: Entrance =
    linked && !isStillFor(addressee, linked) ? {} : entrance;
  const isOwn = ({ email, phone }: { email?: string | undefined; phone?: string | undefined }) =>
    reachedAt(contact, email, phone);
  // With a contact, clientId alone opens nothing: it must be among the companies that the contact
  // reaches and whose portal is enabled.
  const linkedClient = contact ? undefined : clients.find(context, clientId);
  const companies = contact ? clients.list(context).filter((client) => client.portalEnabled && isOwn(client)) : [];
  // A clientId that is not in the list falls back to the first company, or to undefined when there
  // is none.
  const client = linkedClient ?? companies.find((company) => company.clientId === clientId) ?? companies[0];
  // One contact may stand for companies A and B. With A chosen, the account of B is left out
  // although its contact matches, while an account of the contact that belongs to neither company
  // stays in.
  const ofOtherCompanies = companies.filter((company) => company !== client).map((company) => company.customerId);
  const accounts = customers
    .list(context)
    .filter(
      (customer) =>
        [customerId, client?.customerId].includes(customer.customerId) ||
        (isOwn(customer) && !ofOtherCompanies.includes(customer.customerId)),
    );
  const matter = matters.find(context, matterId);
  // Looked up by contact only, so a link never shows a loan; the same goes for the employee below.
  const borrower = contact
    ? soleOf(borrowers.list(context).filter(({ email, phoneNumber }) => reachedAt(contact, email, phoneNumber)))
    : undefined;
  const employee = contact ? soleOf(activeEmployees(context).filter(isOwn)) : undefined;
  // The client or first account comes before employee, borrower and matter when the name is
  // chosen.
  const party = client ?? accounts[0];
  return {
    contact,
    companies,
    client,
    matter,
    borrower,
    employee,
    customerIds: accounts.map((customer) => customer.customerId),
    name:
      party?.displayName ??
      employee?.fullName ??
      (borrower && `${borrower.firstName} ${borrower.lastName}`) ??
      matter?.title,
    email: (party ?? employee ?? borrower)?.email,
    phone: (party ?? employee)?.phone ?? borrower?.phoneNumber,
  };
}

export type Person = ReturnType<typeof personOf>;
export type VisitContext = PortalContext<Visitor>;

export const customerPortal = definePortal({ kind: 'customer-portal', subjects: visitors, tokenField: 'sessionId' });

/** Ends the visit of whoever has left the books: an empty account would tell them that they owe nothing. */
export function personAt(context: VisitContext): Person {
  const person = personOf(context, context.subject);
  return person.name ? person : refuse(401, 'portal_session_revoked', ['Sign in to continue.', 'Ingia ili kuendelea.']);
}

/**
 * Reads the mode that openSession wrote into the grant, not anything the caller sends.
 */
export const isStaffView = ({ grant }: VisitContext) => grant.details?.authMode === STAFF_VIEW;

export function describeSession(
  { tenantId }: TenantContext,
  { name, email, phone }: Person,
  authMode?: string,
): CustomerSession {
  return { tenantId, counterpartyName: name, email: email ?? undefined, phone, authMode };
}

export function visitorFor(context: TenantContext, entrance: Entrance): Visitor {
  const { contact, customerId, clientId, matterId, addressee } = entrance;
  // Absent parts join as empty text, so contact c with client 7 gives c||7| and the positions keep
  // a customer id from being taken for a client id. The addressee is added only when there is one.
  const entranceKey = [contact, customerId, clientId, matterId, ...(addressee ? [addressee] : [])].join('|');
  // The stored visitor is reused, so readNoticeIds and the visitorId that switch tokens are
  // checked against survive a new sign-in.
  return visitors.findBy(context, { entranceKey }) ?? visitors.insert(context, { ...entrance, entranceKey });
}

export function openSession(
  context: TenantContext,
  entrance: Entrance,
  authMode: string,
  openedBy?: string,
): CustomerSession {
  // A staff view lasts one hour, any other session seven days.
  const lifetimeMs = authMode === STAFF_VIEW ? HOUR_MS : 7 * DAY_MS;
  const { token } = customerPortal.signIn(context, visitorFor(context, entrance).visitorId, {
    lifetimeMs,
    openedBy,
    details: { authMode },
  });
  // The sessionId given out is the token itself, the same value that the portal reads back through
  // its tokenField.
  return { ...describeSession(context, personOf(context, entrance), authMode), sessionId: token };
}
