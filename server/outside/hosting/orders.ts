/*
 * Takes orders for hosting and domains, accepts or deletes them, and prices a service's change of
 * package. An order first creates pending services and domains under its own id, then one invoice
 * for all its lines, then the order record. Accepting finds those items again by order id and
 * status, makes them active and carries out the renewals kept on the order. Deleting takes away
 * the items and their mailboxes. An upgrade only raises an invoice that carries the new offer, and
 * that unpaid invoice is also what blocks a second upgrade.
 */
import { inBoth } from '#contract/both-languages.ts';
// The hosting sandbox's orders and upgrades.
import { addMonths, dayAndTimeOf, daysBetween, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { CYCLE_MONTHS, cycleOf, hasStatus, type Id } from '#contract/hosting/billing.ts';
import type { OrderInput } from '#contract/hosting/records.ts';
import { roundMoney } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { cancelIfUntouched, hostInvoices, installedHook, type InvoiceLine, raiseInvoice } from './invoices.ts';
import { removeMailboxesOf } from './letters.ts';
import {
  DOMAIN_PRICE,
  findProduct,
  GATEWAYS,
  isDomainFree,
  priceIn,
  REGISTRAR,
  requireDomainName,
} from './products.ts';
import {
  addHostedDomain,
  addHostedService,
  hostedDomains,
  type HostedService,
  hostedServices,
  type HostingClient,
  hostingClients,
  nextId,
  obeyRefusals,
  OUTSIDE,
  refuseAction,
} from './provider.ts';

/**
 * Only the client is required, since an order may be for a product, a domain, both, or renewals
 * alone.
 */
export type NewOrder = Pick<OrderInput, 'whmcsClientId'> & Partial<OrderInput>;

/**
 * The picked fields are kept as the order gave them. Of these, `acceptOrder` reads
 * `domainRenewals` again to know what to extend.
 */
interface HostOrder extends Pick<
  OrderInput,
  'domainRenewals' | 'configOptions' | 'customFields' | 'promoCode' | 'companyTenantId'
> {
  orderId: string;
  clientId: string;
  invoiceId: string;
  status: 'Pending' | 'Active';
  paymentMethod: string;
  date: string;
}

export const hostOrders = defineCollection<HostOrder, 'orderId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-orders',
  noun: 'order',
  idField: 'orderId',
});

/**
 * Finds what a product costs on a cycle, for new orders and upgrades alike. `action` goes into the
 * refusal, so that the error names the call that failed.
 */
function offerOf(action: string, productId: Id | undefined, cycleName: string | undefined, currency?: string) {
  const product =
    findProduct(productId) ?? refuseAction(action, ['The product was not found.', 'Bidhaa haikupatikana.']);
  const billingCycle = cycleOf(cycleName ?? 'annually');
  // An unknown cycle and a cycle without a price both end in the refusal below, and so would a
  // price of 0.
  const price = billingCycle && product.pricingByCycle[billingCycle];
  if (!billingCycle || !price)
    refuseAction(action, [
      'The product is not offered on this billing cycle.',
      'Bidhaa haiuzwi kwa kipindi hiki cha malipo.',
    ]);
  return {
    productId: product.whmcsProductId,
    name: product.name,
    billingCycle,
    recurringAmount: priceIn(price, currency),
  };
}

function serviceLine(context: TenantContext, order: NewOrder, client: HostingClient, orderId: string): InvoiceLine[] {
  if (!order.productId) return [];
  const offer = offerOf('AddOrder', order.productId, order.billingCycle, client.currency);
  // An override of 0 counts, and gives a free service. It is taken as it is, without the currency
  // conversion that the list price has had.
  const amount = order.priceOverride ?? offer.recurringAmount;
  const domains = order.domainName ? [requireDomainName(order.domainName, 'AddOrder')] : [];
  // `recurringAmount` stands after the spread of the offer, so that an override replaces the list
  // price. The due date runs from the day of the order, and accepting does not move it.
  const { serviceId } = addHostedService(context, {
    ...offer,
    clientId: client.clientId,
    orderId,
    domains,
    status: 'Pending',
    recurringAmount: amount,
    firstPaymentAmount: amount,
    paymentMethod: order.paymentMethod,
    nextDueDate: addMonths(today(), CYCLE_MONTHS[offer.billingCycle]),
  });
  return [{ description: [offer.name, ...domains].join(' - '), amount, serviceId }];
}

function domainLines(
  context: TenantContext,
  order: NewOrder,
  { clientId, currency }: HostingClient,
  orderId: string,
): InvoiceLine[] {
  const { domainType = '', domainName, years = 1, dnsManagement, emailForwarding, idProtection } = order;
  // In an order with a product, the override has already priced the service, so the domain keeps
  // its list price. Without a product it prices the domain.
  const customPrice = order.productId ? undefined : order.priceOverride;
  const yearlyPrice = priceIn(DOMAIN_PRICE, currency);
  // A custom price covers the whole line, however many years it spans. Otherwise the yearly price
  // is multiplied: three years at 25,000 shillings come to 75,000.
  const lineOf = (domain: string, period: number) => ({
    description: inBoth([
      `Domain ${domain} - ${period} year(s)`,
      `Kikoa ${domain} - ${period === 1 ? 'mwaka' : 'miaka'} ${period}`,
    ]),
    amount: customPrice ?? yearlyPrice * period,
  });

  // Renewals only make invoice lines here. The expiry dates move when the order is accepted.
  if (domainType === 'renew') {
    return (order.domainRenewals ?? []).map((renewal) => {
      // The search includes the client, so a domain of another client is refused just as an
      // unknown one is.
      const held = hostedDomains.findBy(context, { domainId: String(renewal.whmcsDomainId), clientId });
      return held
        ? lineOf(held.domain, renewal.years)
        : refuseAction('AddOrder', ['The client does not hold this domain.', 'Mteja hana kikoa hiki.']);
    });
  }
  // Any other domain type adds no line, so a product can be ordered for a domain that is not
  // itself being bought.
  if (!domainName || !['register', 'transfer', 'adopt'].includes(domainType)) return [];
  const domain = requireDomainName(domainName, 'AddOrder');
  if (!isDomainFree(context, domain))
    refuseAction('AddOrder', [`${domain} is already registered.`, `${domain} imeshasajiliwa.`]);
  // The empty expiry date marks a domain that has not been registered yet: `extendDomain` then
  // counts from the day of acceptance. The recurring amount is for one year, whatever the period.
  addHostedDomain(context, {
    clientId,
    orderId,
    domain,
    status: 'Pending',
    expiryDate: '',
    registrationPeriod: years,
    recurringAmount: customPrice ?? yearlyPrice,
    paymentMethod: order.paymentMethod,
    dnsManagement,
    emailForwarding,
    idProtection,
  });
  return [lineOf(domain, years)];
}

/** Makes pending items and one invoice. */
export function placeOrder(context: TenantContext, order: NewOrder) {
  // A planned refusal comes first, so that a refused order leaves no items behind.
  obeyRefusals(context, 'AddOrder');
  const client = hostingClients.get(context, String(order.whmcsClientId));
  const {
    paymentMethod = 'banktransfer',
    domainRenewals,
    configOptions,
    customFields,
    promoCode,
    companyTenantId,
  } = order;
  if (!GATEWAYS.some(({ slug }) => slug === paymentMethod))
    refuseAction('AddOrder', ['Invalid Payment Method.', 'Njia ya malipo si sahihi.']);
  // The id is drawn before the order is stored, because the services and domains made on the next
  // line must carry it.
  const orderId = nextId(context, hostOrders);
  const lines = [...serviceLine(context, order, client, orderId), ...domainLines(context, order, client, orderId)];
  // No line also means that no service or domain was inserted, so nothing is left over from this
  // refusal.
  if (lines.length === 0)
    refuseAction('AddOrder', [
      'No items added to cart so order cannot proceed.',
      'Hakuna bidhaa kwenye kikapu, kwa hiyo oda haiwezi kuendelea.',
    ]);
  // The invoice comes before the order, which stores its id.
  const { invoiceId, clientId } = raiseInvoice(context, { clientId: client.clientId, lines });
  const date = dayAndTimeOf(now()).replace('T', ' ');
  return hostOrders.insert(context, {
    orderId,
    clientId,
    invoiceId,
    status: 'Pending',
    paymentMethod,
    date,
    domainRenewals,
    configOptions,
    customFields,
    promoCode,
    companyTenantId,
  });
}

/** Registers a pending domain, or renews one that is held. */
export function extendDomain(context: TenantContext, domainId: string, years?: number): void {
  const domain = hostedDomains.get(context, domainId);
  // Time is added to the current expiry, so early renewal loses nothing: 3 months left and 2 more
  // years make 27 months. Without an expiry it counts from today. The years come from the
  // argument, then the domain's own period, then 1.
  const expiryDate = addMonths(domain.expiryDate || today(), 12 * (years ?? domain.registrationPeriod ?? 1));
  hostedDomains.update(context, domainId, {
    status: 'Active',
    expiryDate,
    nextDueDate: expiryDate,
    registrar: domain.registrar || REGISTRAR.slug,
  });
}

/** False when it was accepted already. */
export function acceptOrder(context: TenantContext, orderId: string): boolean {
  const { status, domainRenewals = [] } = hostOrders.get(context, orderId);
  obeyRefusals(context, 'AcceptOrder', orderId);
  // Accepting twice would extend the renewed domains a second time, so an active order stops here.
  // The planned refusal above still applies to it.
  if (status === 'Active') return false;
  // Only items still pending are touched, so a service or domain of this order with another status
  // keeps it.
  const pending = { orderId, status: 'Pending' };
  for (const { serviceId } of hostedServices.list(context, pending))
    hostedServices.update(context, serviceId, { status: 'Active' });
  // New domains pass no years and so use their own registration period, while the renewals below
  // bring theirs from the order.
  for (const { domainId } of hostedDomains.list(context, pending)) extendDomain(context, domainId);
  for (const { whmcsDomainId, years } of domainRenewals) extendDomain(context, String(whmcsDomainId), years);
  hostOrders.update(context, orderId, { status: 'Active' });
  installedHook.report(context, 'AcceptOrder', { orderId, status: 'Active' });
  return true;
}

/**
 * `owner` serves directly as the filter, so the same steps clear one order or a whole client.
 * Mailboxes go before their service, since they are found by its id.
 */
export function removeItems(context: TenantContext, owner: { orderId: string } | { clientId: string }): void {
  for (const { serviceId } of hostedServices.list(context, owner)) {
    removeMailboxesOf(context, serviceId);
    hostedServices.remove(context, serviceId);
  }
  for (const { domainId } of hostedDomains.list(context, owner)) hostedDomains.remove(context, domainId);
}

export function deleteOrder(context: TenantContext, orderId: string) {
  const { status, invoiceId } = hostOrders.get(context, orderId);
  obeyRefusals(context, 'DeleteOrder', orderId);
  removeItems(context, { orderId });
  cancelIfUntouched(context, hostInvoices.find(context, invoiceId));
  hostOrders.remove(context, orderId);
  // The status was read before the removal, so the answer tells whether the deleted order had been
  // active.
  return { revertedToPending: status === 'Active' };
}

export interface NewPackage {
  newProductId: Id;
  /**
   * When absent, the service stays on its present cycle.
   */
  newBillingCycle?: string;
}

/** With 146 of 365 days left, going from 120,000 to 240,000 a year costs 48,000. */
const ONLY_ACTIVE = inBoth([
  'Only an active service can be upgraded.',
  'Ni huduma iliyo hai pekee inayoweza kupandishwa.',
]);

export function quotePackage(
  context: TenantContext,
  service: HostedService,
  { newProductId, newBillingCycle }: NewPackage,
) {
  // A service without a recurring amount counts as costing 0, so the full price of the new package
  // is its rise.
  const { clientId, serviceId, recurringAmount = 0, nextDueDate } = service;
  const cycle = cycleOf(service.billingCycle) ?? 'annually';
  const offer = offerOf(
    'UpgradeProduct',
    newProductId,
    newBillingCycle ?? cycle,
    hostingClients.get(context, clientId).currency,
  );
  // A due date that is missing or past gives 0 days, and then nothing is due now.
  const daysLeft = Math.max(0, daysBetween(today(), nextDueDate || today()));
  // Both prices are brought to one month so that different cycles compare: from 120,000 a year to
  // 456,000 for two years is 10,000 against 19,000, a rise of 9,000.
  const monthlyRise = offer.recurringAmount / CYCLE_MONTHS[offer.billingCycle] - recurringAmount / CYCLE_MONTHS[cycle];
  // The yearly rise is charged for the days left: 9,000 a month with 73 days left gives 21,600. A
  // lower price is held at 0 and brings no credit, and an equal price counts as a downgrade. The
  // status problem is returned and not thrown, so a quote can still be shown.
  return {
    offer,
    daysLeft,
    direction: monthlyRise > 0 ? 'upgrade' : 'downgrade',
    dueNow: Math.max(0, roundMoney((monthlyRise * 12 * daysLeft) / 365)),
    newRecurringAmount: offer.recurringAmount,
    upgradeInProgress: hostInvoices
      .list(context, { clientId, status: 'Unpaid' })
      .some(({ upgrade }) => upgrade?.serviceId === serviceId),
    message: hasStatus(service, 'active') ? undefined : ONLY_ACTIVE,
  };
}

export function raiseUpgrade(context: TenantContext, service: HostedService, wanted: NewPackage) {
  const { serviceId, clientId } = service;
  obeyRefusals(context, 'UpgradeProduct', serviceId);
  // The quote is worked out again here, so the invoice rests on today's days left and prices.
  const { offer, dueNow, upgradeInProgress, message } = quotePackage(context, service, wanted);
  // The message already holds both languages, so it fills both places.
  if (message) refuseAction('UpgradeProduct', [message, message]);
  if (upgradeInProgress)
    refuseAction('UpgradeProduct', [
      'An upgrade of this service is waiting for its payment.',
      'Upandishaji wa huduma hii unasubiri malipo yake.',
    ]);
  // This also turns away every downgrade, because its amount due is held at 0.
  if (dueNow === 0)
    refuseAction('UpgradeProduct', [
      'Nothing is due for this change. It can be made at renewal.',
      'Hakuna cha kulipa kwa badiliko hili. Linaweza kufanywa wakati wa kuhuisha.',
    ]);
  const lines = [
    {
      description: inBoth([
        `Upgrade from ${service.name} to ${offer.name}`,
        `Kupandisha kutoka ${service.name} hadi ${offer.name}`,
      ]),
      amount: dueNow,
    },
  ];
  // The service itself is not changed here. The invoice keeps the offer and the `serviceId`, by
  // which `quotePackage` finds an upgrade that is still unpaid.
  return raiseInvoice(context, { clientId, lines, upgrade: { ...offer, serviceId } });
}
