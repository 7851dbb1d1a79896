/*
 * Serves the billing system's clients: listing, creating, reading, changing and deleting them,
 * with their passwords, logins, invoices and letters. Every route goes through serveConnected, so
 * a usable connection is checked before a handler runs. Handlers work directly on the hosting
 * collections, and the small helpers at the top are shared between them: requireFreeAddress guards
 * creation and profile changes, while usersOf, invoicesOf and detach each serve two or more
 * routes. Client ids are strings in the collections and are turned into numbers in several
 * replies.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, longText, requiredLongText, requiredText, shortText } from '#contract/field-shapes.ts';
import { fullName } from '#contract/hosting/records.ts';
import { sumBy } from '#contract/money.ts';
import { dispatchUnlisted } from '#server/messaging/sent-messages.ts';
import { balanceOf, cancelIfUntouched, hostInvoices } from '#server/outside/hosting/invoices.ts';
import { hostOrders, removeItems } from '#server/outside/hosting/orders.ts';
import {
  addHostingClient,
  hostedDomains,
  hostedServices,
  hostingClients,
  hostingLogins,
  loginsOf,
  obeyRefusals,
  refuseAction,
} from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { tenantLinks } from '#server/web-hosting/tenant-links.ts';
import { serveConnected } from './connection.ts';
import { rosterOf } from './figures.ts';
import { clientReply, detailsReply, domainReply, serviceReply } from './replies.ts';

/**
 * Region codes in the order in which the reply lists them; Intl.DisplayNames supplies the English
 * names.
 */
const COUNTRY_CODES = 'TZ KE UG RW BI CD ZM MW MZ ZA NG GH AE OM IN CN GB DE NL US CA'.split(' ');

export const passwordInput = v.pipe(
  v.string(),
  v.minLength(6, inBoth(['Use at least 6 characters.', 'Tumia angalau herufi 6.'])),
  v.maxLength(254),
);

const profileInput = v.object({
  firstName: requiredText(inBoth(['You did not enter your first name.', 'Hujaweka jina lako la kwanza.'])),
  lastName: requiredText(inBoth(['You did not enter your last name.', 'Hujaweka jina lako la mwisho.'])),
  email: v.pipe(emailAddress, v.toLowerCase()),
  phoneNumber: shortText,
  companyName: shortText,
  address1: shortText,
  city: shortText,
  state: shortText,
  postcode: shortText,
  country: shortText,
  tin: v.optional(shortText),
  notes: v.optional(longText),
  settings: v.record(v.string(), v.boolean()),
});

/** The address signs its client in to Mail, so it is one client's on the whole server. */
function requireFreeAddress(context: TenantContext, action: string, email: string, clientId?: string): void {
  // The search spans all tenants, because a client elsewhere on the server can hold the address. A
  // match is ignored only if it is this tenant's own client with the given clientId. When a client
  // is being created there is no clientId, so any match counts as taken.
  const isTaken = hostingClients
    .acrossTenants(context, { email })
    .some((client) => client.tenantId !== context.tenantId || client.clientId !== clientId);
  if (isTaken)
    refuseAction(action, [
      'A user already exists with that email address.',
      'Mtumiaji mwenye barua pepe hiyo tayari yupo.',
    ]);
}

function invoicesOf(context: TenantContext, clientId: string) {
  const all = hostInvoices.list(context, { clientId }).toReversed();
  const { currency: currencyCode = 'TZS' } = hostingClients.get(context, clientId);
  // The rows stop at 200, but the totals below run over all the client's invoices, so they can
  // exceed the sum of the rows shown.
  const invoices = all.slice(0, 200).map((invoice) => {
    const { invoiceId, date, dueDate, total, status } = invoice;
    return {
      whmcsInvoiceId: Number(invoiceId),
      date,
      dueDate,
      total,
      status,
      balance: balanceOf(invoice),
      currencyCode,
    };
  });
  // A cancelled invoice counts as nothing: one paid invoice of 1,000 and one cancelled of 500 give
  // 1,000 invoiced.
  const invoiced = sumBy(all, ({ status, total }) => (status === 'Cancelled' ? 0 : total));
  return { invoices, totals: { invoiced, outstanding: sumBy(all, balanceOf), currencyCode } };
}

/**
 * The first id in a login's clientIds marks its owner, so the order of that list matters. A login
 * with ['1001', '1002'] is the owner for client 1001 and an ordinary user for 1002.
 */
const usersOf = (context: TenantContext, clientId: string) =>
  loginsOf(context, clientId).map(({ userId, email, firstName, lastName, clientIds }) => ({
    userId,
    email,
    firstName,
    lastName,
    isOwner: clientIds[0] === clientId,
  }));

/**
 * Unties the login from one client and keeps the order of the others, so if the first is removed
 * the next becomes the owner's client. The updated login is returned so that the caller can see
 * whether any client is left.
 */
function detach(context: TenantContext, userId: string, clientId: string) {
  const clientIds = hostingLogins.get(context, userId).clientIds.filter((id) => id !== clientId);
  return hostingLogins.update(context, userId, { clientIds });
}

const deleteClient = serveConnected('DELETE /whmcs-connector/clients/:clientId', (context) => {
  const { clientId } = hostingClients.get(context, context.params.clientId);
  // This comes before the first removal, so that a refusal leaves the client's orders, invoices
  // and logins as they were.
  obeyRefusals(context, 'DeleteClient', clientId);
  removeItems(context, { clientId });
  for (const { orderId } of hostOrders.list(context, { clientId })) hostOrders.remove(context, orderId);
  for (const invoice of hostInvoices.list(context, { clientId })) {
    cancelIfUntouched(context, invoice);
    // Paid invoices outlive the client unless deleteTransactions is the exact text 'true';
    // invoices in any other state are removed either way.
    if (context.query.deleteTransactions === 'true' || invoice.status !== 'Paid')
      hostInvoices.remove(context, invoice.invoiceId);
  }
  for (const { userId } of loginsOf(context, clientId)) {
    // Each login is detached, but it is removed only if no other client uses it and the caller
    // asked for that. A login shared with a second client stays.
    const isUnused = detach(context, userId, clientId).clientIds.length === 0;
    if (isUnused && context.query.deleteUsers === 'true') hostingLogins.remove(context, userId);
  }
  for (const { targetTenantId } of tenantLinks.list(context, { clientId })) tenantLinks.remove(context, targetTenantId);
  // The client goes last, after the records that refer to it by clientId.
  hostingClients.remove(context, clientId);
  return { deleted: true };
});

export const clientRoutes = [
  serveConnected('GET /whmcs-connector/countries', () => {
    const names = new Intl.DisplayNames('en', { type: 'region' });
    return { countries: COUNTRY_CODES.map((code) => ({ code, name: names.of(code) ?? code })), defaultCountry: 'TZ' };
  }),

  serveConnected('GET /whmcs-connector/client-states', rosterOf),

  serveConnected('GET /whmcs-connector/clients', (context) => {
    const { search = '', limit } = context.query;
    // A limit that is absent, zero or not a number falls back to 25, since Number gives NaN or 0
    // for these; '40' gives 40.
    const { rows, total } = hostingClients.page(
      context,
      {},
      { limit: Number(limit) || 25, search: { text: search, fields: ['name', 'companyName', 'email', 'phoneNumber'] } },
    );
    return { clients: rows.map(clientReply), total };
  }),

  serveConnected(
    'POST /whmcs-connector/clients',
    { body: v.object({ ...profileInput.entries, password: passwordInput }) },
    (context) => {
      // The plain password is split off here, so the profile that is spread into the new client
      // holds no readable copy; only the sealed form is stored.
      const { password, ...profile } = context.body;
      obeyRefusals(context, 'AddClient');
      requireFreeAddress(context, 'AddClient', profile.email);
      const { clientId } = addHostingClient(context, {
        ...profile,
        name: fullName(profile),
        sealedPassword: context.secrets.seal(password),
      });
      return { whmcsClientId: Number(clientId), settings: { rejected: [] } };
    },
  ),

  serveConnected('GET /whmcs-connector/clients/:clientId', (context) => {
    const { clientId } = context.params;
    const { invoices, totals } = invoicesOf(context, clientId);
    return {
      details: detailsReply(hostingClients.get(context, clientId)),
      services: hostedServices.list(context, { clientId }).map(serviceReply),
      domains: hostedDomains.list(context, { clientId }).map(domainReply),
      invoices,
      invoiceTotals: totals,
      users: usersOf(context, clientId),
    };
  }),

  deleteClient,

  serveConnected('POST /whmcs-connector/clients/:clientId/profile', { body: v.partial(profileInput) }, (context) => {
    const client = hostingClients.get(context, context.params.clientId);
    const changes = context.body;
    // The client's own id is passed along, so that saving a profile with its address unchanged is
    // not refused as taken.
    if (changes.email) requireFreeAddress(context, 'UpdateClient', changes.email, client.clientId);
    // The full name is rebuilt from the stored and the new fields together, so a request with only
    // a last name keeps the first name. Settings are merged key by key: stored { a: true, b: false
    // } with a sent { b: true } gives { a: true, b: true }.
    hostingClients.update(context, client.clientId, {
      ...changes,
      name: fullName({ ...client, ...changes }),
      settings: { ...client.settings, ...changes.settings },
    });
    return { whmcsClientId: Number(client.clientId), updatedFields: Object.keys(changes), settings: { rejected: [] } };
  }),

  serveConnected('GET /whmcs-connector/clients/:clientId/password', (context) => {
    const { sealedPassword } = hostingClients.get(context, context.params.clientId);
    // The seal can be opened again, unlike a hash, which is what lets this route show the
    // password. A client without a stored one gets no password in the reply.
    return { password: sealedPassword && context.secrets.open(sealedPassword) };
  }),

  serveConnected(
    'POST /whmcs-connector/clients/:clientId/password',
    { body: v.object({ newPassword: passwordInput }) },
    (context) => ({
      loginEmail: hostingClients.update(context, context.params.clientId, {
        sealedPassword: context.secrets.seal(context.body.newPassword),
      }).email,
    }),
  ),

  serveConnected('GET /whmcs-connector/clients/:clientId/users', (context) => ({
    supported: true,
    users: usersOf(context, context.params.clientId),
  })),

  serveConnected('DELETE /whmcs-connector/clients/:clientId/users/:userId', (context) => {
    const { clientId, userId } = context.params;
    // The login must belong to the client in the path; one that exists but is tied to other
    // clients is answered as missing. Unlike the deletion of a client, this route never removes
    // the login itself, even if no client is left on it.
    if (!usersOf(context, clientId).some((user) => user.userId === userId)) refuseAsMissing('login');
    detach(context, userId, clientId);
    return { detached: true };
  }),

  serveConnected('GET /whmcs-connector/clients/:clientId/invoices', (context) =>
    invoicesOf(context, context.params.clientId),
  ),

  // The letter may hold a password, so it stays out of the list of sent messages.
  serveConnected(
    'POST /whmcs-connector/clients/:clientId/email',
    { body: v.object({ subject: requiredText(), text: requiredLongText }) },
    (context) => {
      dispatchUnlisted(context, {
        channel: 'email',
        to: hostingClients.get(context, context.params.clientId).email,
        ...context.body,
      });
      return { sent: true };
    },
  ),
];
