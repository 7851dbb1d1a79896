/*
 * Gives a company's members their own hosting account: services, domains, invoices, sign-on
 * addresses, orders and the grants that admit further members. The records stand under the tenant
 * of the hosting business, so a handler first turns the caller's context into a `host` context,
 * mostly together with a client id, by way of the company's tenant link, and then reads or writes
 * with those. The shop routes also work before a link exists, and the first order creates both the
 * client and its link. Later requests find that link and reuse the client.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { requiredText, shortText } from '#contract/field-shapes.ts';
import { idInput } from '#server/hosting-connector/connection.ts';
import { offeredProducts } from '#server/hosting-connector/order-routes.ts';
import { clientReply, domainReply, serviceReply } from '#server/hosting-connector/replies.ts';
import { panelPassword, runModuleCommand } from '#server/hosting-connector/service-routes.ts';
import { paymentAddress, signOnAddress } from '#server/outside/hosting/hosting-sandbox-area.ts';
import { balanceOf, hostInvoices } from '#server/outside/hosting/invoices.ts';
import { placeOrder, raiseUpgrade } from '#server/outside/hosting/orders.ts';
import { isDomainFree } from '#server/outside/hosting/products.ts';
import { addHostingClient, hostedDomains, hostedServices, hostingClients } from '#server/outside/hosting/provider.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { forTenant, type MemberContext, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { hostingGrants, mayUseHosting } from './hosting-grants.ts';
import { linkRoutes, operatorTenantId, tenantLinks } from './tenant-links.ts';

/**
 * The helpers below call this before they look up the link, so a member without rights gets the
 * 403 and not an answer that depends on the account.
 */
function requireHostingAccess(context: MemberContext): void {
  if (!mayUseHosting(context))
    refuse(403, 'access_denied', ['You do not have access to Web Hosting.', 'Huna ruhusa ya Hosting ya Tovuti.']);
}

/** The company's client, and the hosting business in whose records it stands. */
function linkedAccount(context: TenantContext) {
  // The link is stored under the host's tenant, which is not known yet, so the search crosses
  // tenants and is narrowed by the caller's own tenant id.
  const [link] = tenantLinks.acrossTenants(context, { targetTenantId: context.tenantId });
  // Without a link the result is undefined, which callers must handle. A link that tenant H holds
  // for company C with client 7 gives C a context for H and the client id 7.
  return link && { host: forTenant(context, link.tenantId), clientId: link.clientId };
}

/**
 * For handlers that cannot go on without an account. A missing link becomes a 409 here, so they
 * can destructure the result at once.
 */
function ownAccount(context: MemberContext) {
  requireHostingAccess(context);
  return (
    linkedAccount(context) ??
    refuse(409, 'no_hosting_account', [
      'This company has no hosting account yet.',
      'Kampuni hii bado haina akaunti ya hosting.',
    ])
  );
}

/**
 * The client id is part of the lookup, so another client's service is answered as missing, just
 * like an unknown id or a company without an account.
 */
function ownService(context: MemberContext, serviceId: string) {
  requireHostingAccess(context);
  const account = linkedAccount(context);
  const service = account && hostedServices.findBy(account.host, { serviceId, clientId: account.clientId });
  return account && service ? { host: account.host, service } : refuseAsMissing('service');
}

/**
 * A linked company stays with the host that holds its link. Others fall back to the operator's
 * tenant, which lets them browse and order before they have an account.
 */
function hostOf(context: MemberContext): TenantContext {
  requireHostingAccess(context);
  return (
    linkedAccount(context)?.host ??
    forTenant(context, operatorTenantId(context) ?? refuseAsNotConfigured('Web hosting'))
  );
}

/** Always a new client: an address that matches another's proves nothing about who owns that one. */
function openAccount(context: MemberContext, host: TenantContext): string {
  const { displayName, tin, phone } = companyOf(context);
  // An empty email falls back too, and the tenant id keeps that fallback different for each
  // company. Lower case is used for both the search and the stored client, so the two agree.
  const email = context.member.email?.toLowerCase() || `${context.tenantId}@tenants.test`;
  // This looks through the clients of every host, not just this one, and must run before the
  // insert below, which would otherwise be its own match.
  if (hostingClients.acrossTenants(context, { email }).length > 0)
    refuse(409, 'client_exists', [
      'A hosting account with your email address exists. Ask the hosting business to link it.',
      'Kuna akaunti ya hosting yenye barua pepe yako. Iombe kampuni ya hosting iiunganishe.',
    ]);
  const { clientId } = addHostingClient(host, {
    name: displayName,
    companyName: displayName,
    email,
    tin,
    phoneNumber: phone,
    country: 'TZ',
  });
  // Inserted under `host`, because `linkedAccount` takes the link's tenant as the host. Without
  // this row the next order would try to open a second account and meet the 409 above.
  tenantLinks.insert(host, { targetTenantId: context.tenantId, clientId });
  return clientId;
}

const orderInput = v.object({
  productId: idInput,
  billingCycle: shortText,
  domainName: requiredText(),
  domainType: v.pipe(v.string(), v.values(['register', 'owndomain'])),
});
/**
 * Both ids are optional because a request uses just one: the invoice id for the destination
 * `invoice`, the service id for any other destination.
 */
const signOnInput = v.object({
  destination: shortText,
  whmcsServiceId: v.optional(idInput, ''),
  whmcsInvoiceId: v.optional(idInput, ''),
});

const accountRoutes = [
  serve('GET /web-hosting/account', (context) => {
    requireHostingAccess(context);
    const account = linkedAccount(context);
    // A company without an account gets a null client here, where the lists below answer 409.
    return { client: account ? clientReply(hostingClients.get(account.host, account.clientId)) : null };
  }),
  // The staff's notes on a service or a domain are not the client's to read.
  serve('GET /web-hosting/services', (context) => {
    const { host, clientId } = ownAccount(context);
    // The undefined `notes` must follow the spread, or the stored notes would overwrite it.
    return {
      services: hostedServices
        .list(host, { clientId })
        .map((service) => serviceReply({ ...service, notes: undefined })),
    };
  }),
  serve('GET /web-hosting/domains', (context) => {
    const { host, clientId } = ownAccount(context);
    return {
      domains: hostedDomains.list(host, { clientId }).map((domain) => domainReply({ ...domain, notes: undefined })),
    };
  }),
  serve('GET /web-hosting/invoices', (context) => {
    const { host, clientId } = ownAccount(context);
    // The ids are stored as text and sent as numbers, and the balance is worked out for each
    // invoice by `balanceOf`.
    return {
      invoices: hostInvoices.latest(host, 200, { clientId }).map((invoice) => ({
        id: Number(invoice.invoiceId),
        status: invoice.status,
        duedate: invoice.dueDate,
        total: invoice.total,
        balance: balanceOf(invoice),
        currencycode: invoice.currency,
      })),
    };
  }),
  serve('GET /web-hosting/credentials/:serviceId', (context) => {
    const { host, service } = ownService(context, context.params.serviceId);
    return { username: service.username, password: panelPassword(host, service) };
  }),
  serve(
    'POST /web-hosting/cpanel/password',
    { body: v.object({ whmcsServiceId: idInput, newPassword: v.pipe(v.string(), v.minLength(12), v.maxLength(254)) }) },
    (context) => {
      // The body is checked before this runs, so the new password has 12 to 254 characters.
      // `ownService` then limits the command to the caller's own service.
      const { host, service } = ownService(context, context.body.whmcsServiceId);
      return runModuleCommand(host, service, { action: 'changepassword', newPassword: context.body.newPassword });
    },
  ),
  serve('POST /web-hosting/sso', { body: signOnInput }, (context) => {
    const { destination, whmcsServiceId, whmcsInvoiceId: invoiceId } = context.body;
    // Runs for both destinations, so a company without an account gets the 409 before any service
    // or invoice is looked up.
    const { host, clientId } = ownAccount(context);
    if (destination !== 'invoice')
      return {
        redirectUrl: signOnAddress(host, context.request, 'Client area', {
          Service: ownService(context, whmcsServiceId).service.name,
        }),
      };
    // The payment address is built from the invoice id alone, so the invoice must first be matched
    // to this client.
    if (!hostInvoices.findBy(host, { invoiceId, clientId })) refuseAsMissing('invoice');
    return { redirectUrl: paymentAddress(host, context.request, invoiceId) };
  }),
  serve('GET /web-hosting/settings/integrations', (context) => {
    // No link is a normal answer here: `provisioned` is false and the list is empty, with no
    // refusal.
    const account = linkedAccount(context);
    const domains = account ? hostedDomains.list(account.host, { clientId: account.clientId }) : [];
    return { provisioned: Boolean(account), domains: domains.map(({ domain }) => ({ domain })) };
  }),
];

const shopRoutes = [
  serve('GET /web-hosting/domains/availability', (context) => ({
    status: isDomainFree(hostOf(context), context.query.domain ?? '') ? 'available' : 'registered',
  })),
  serve('GET /web-hosting/catalog', (context) => ({
    products: offeredProducts(hostOf(context)).map(({ whmcsProductId, name, type, features, pricingByCycle }) => ({
      pid: Number(whmcsProductId),
      name,
      type,
      description: `<ul>${features.map((feature) => `<li>${feature}</li>`).join('')}</ul>`,
      pricing: pricingByCycle,
    })),
  })),
  serve('POST /web-hosting/orders', { body: orderInput }, (context) => {
    const host = hostOf(context);
    // Checked before `openAccount`, so an order for a product that is not on offer leaves no new
    // client or link behind.
    if (!offeredProducts(host).some(({ whmcsProductId }) => whmcsProductId === context.body.productId))
      refuseAsMissing('package');
    // The first order opens the account and later ones reuse the linked client. `hostOf` has
    // already found the same host that the link names or will name.
    const whmcsClientId = linkedAccount(context)?.clientId ?? openAccount(context, host);
    // The client id comes after the spread, so it is the one from the link whatever the body
    // holds.
    return { whmcsInvoiceId: placeOrder(host, { ...context.body, whmcsClientId }).invoiceId };
  }),
  serve(
    'POST /web-hosting/services/upgrade',
    { body: v.object({ whmcsServiceId: idInput, newProductId: idInput, newBillingCycle: shortText }) },
    (context) => {
      const { host, service } = ownService(context, context.body.whmcsServiceId);
      return { invoiceId: raiseUpgrade(host, service, context.body).invoiceId };
    },
  ),
];

const accessRoutes = [
  serve('GET /web-hosting/access', { admin: true }, (context) => ({ grants: hostingGrants.list(context) })),
  serve('POST /web-hosting/access', { admin: true, body: v.object({ targetUserId: requiredText() }) }, (context) => {
    // The id is read from the member record of the admin's own company, and that record's id is
    // what the grant stores.
    const { userId } = members.get(context, context.body.targetUserId);
    // Granting twice returns the first grant unchanged, so its `grantedAt` and `grantedByUserId`
    // still tell who gave access first.
    return (
      hostingGrants.find(context, userId) ??
      hostingGrants.insert(context, {
        userId,
        role: 'admin',
        grantedByUserId: context.userId,
        grantedAt: now().toISOString(),
      })
    );
  }),
  serve('DELETE /web-hosting/access/:userId', { admin: true }, (context) => {
    // The grant is fetched first, so an unknown user id fails before `remove` is reached.
    hostingGrants.remove(context, hostingGrants.get(context, context.params.userId).userId);
    return { revoked: true };
  }),
];

/**
 * Finer checks sit in the routes: `requireHostingAccess` inside the account helpers, the `admin`
 * flag on the access routes and the operator check in `linkRoutes`.
 */
export const hostingAccountArea = defineArea({
  modules: 'any-member',
  routes: [accountRoutes, shopRoutes, accessRoutes, linkRoutes],
});
