import * as v from 'valibot';
import { amount, optionalText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { hostInvoices, payInvoice } from '#server/outside/hosting/invoices.ts';
import { acceptOrder, deleteOrder, hostOrders, placeOrder } from '#server/outside/hosting/orders.ts';
import { GATEWAYS, isDomainFree, PRODUCTS, REGISTRAR } from '#server/outside/hosting/products.ts';
import { hostedDomains, hostedServices, hostingClients } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { idInput, requireConnection, serveConnected } from './connection.ts';

const flag = v.optional(v.boolean());
const answers = v.optional(v.record(v.string(), shortText));
const years = wholeNumber(1, 10);

const orderInput = v.object({
  whmcsClientId: idInput,
  productId: idInput,
  billingCycle: shortText,
  domainName: shortText,
  domainType: shortText,
  years,
  domainRenewals: v.optional(v.array(v.object({ whmcsDomainId: idInput, years }))),
  dnsManagement: flag,
  emailForwarding: flag,
  idProtection: flag,
  promoCode: optionalText,
  priceOverride: v.nullish(amount),
  paymentMethod: shortText,
  configOptions: answers,
  customFields: answers,
  markAsPaid: v.boolean(),
  paidProof: optionalText,
  acceptOrder: v.boolean(),
  companyTenantId: optionalText,
});

export function offeredProducts(context: TenantContext) {
  const { orderProductGroupIds: groups = [], hiddenProductIds: hidden = [] } = requireConnection(context);
  return PRODUCTS.filter(
    ({ groupId, whmcsProductId }) =>
      (groups.length === 0 || groups.includes(groupId)) && !hidden.includes(whmcsProductId),
  );
}

/** A step after the order may fail without undoing the order. */
function followUp(context: TenantContext, step: () => unknown) {
  const refusal = attempt(context, step);
  return { done: !refusal, error: refusal?.message.replace(/^whmcs_api_error:\w+:/, '') };
}

function markPaid(
  context: TenantContext,
  invoiceId: string,
  { markAsPaid, paymentMethod, paidProof }: v.InferOutput<typeof orderInput>,
) {
  if (!markAsPaid) return {};
  const isFree = hostInvoices.get(context, invoiceId).status === 'Paid';
  const { done, error } = followUp(
    context,
    () => isFree || payInvoice(context, invoiceId, { gateway: paymentMethod, note: paidProof }),
  );
  return { markedPaid: done, markedPaidError: error };
}

export const orderRoutes = [
  serveConnected('GET /whmcs-connector/products', (context) => ({ products: offeredProducts(context) })),
  serveConnected('GET /whmcs-connector/gateways', () => ({ gateways: GATEWAYS })),

  serveConnected('GET /whmcs-connector/domain-availability', (context) => {
    const available = isDomainFree(context, context.query.domain ?? '');
    return { available, status: available ? 'available' : 'registered' };
  }),

  serveConnected('GET /whmcs-connector/orders/recent', (context) => ({
    orders: hostOrders
      .latest(context, Number(context.query.limit) || 1)
      .map(({ orderId, status, clientId, invoiceId, paymentMethod, date }) => {
        const { total, currency } = hostInvoices.find(context, invoiceId) ?? {};
        return {
          whmcsOrderId: orderId,
          status,
          clientName: hostingClients.find(context, clientId)?.name,
          whmcsClientId: clientId,
          whmcsInvoiceId: invoiceId,
          total,
          currency,
          paymentMethod: GATEWAYS.find(({ slug }) => slug === paymentMethod)?.displayName ?? paymentMethod,
          date,
        };
      }),
  })),

  serveConnected('POST /whmcs-connector/orders', { body: orderInput }, (context) => {
    const { orderId, invoiceId } = placeOrder(context, context.body);
    const payment = markPaid(context, invoiceId, context.body);
    const acceptance = context.body.acceptOrder ? followUp(context, () => acceptOrder(context, orderId)) : undefined;
    return {
      whmcsOrderId: orderId,
      whmcsInvoiceId: invoiceId,
      productIds: hostedServices
        .list(context, { orderId })
        .map(({ serviceId }) => serviceId)
        .join(','),
      domainIds: hostedDomains
        .list(context, { orderId })
        .map(({ domainId }) => domainId)
        .join(','),
      ...payment,
      accepted: acceptance?.done,
      acceptError: acceptance?.error,
      recurringPriceApplied: context.body.priceOverride != null,
    };
  }),

  serveConnected(
    'POST /whmcs-connector/orders/adopt-domain',
    { body: v.object({ ...orderInput.entries, bundledWithHosting: v.boolean() }) },
    (context) => {
      const { bundledWithHosting, priceOverride } = context.body;
      const { orderId, invoiceId } = placeOrder(context, {
        ...context.body,
        productId: '',
        domainType: 'adopt',
        priceOverride: bundledWithHosting ? 0 : priceOverride,
      });
      const { done, error } = followUp(context, () => acceptOrder(context, orderId));
      return {
        whmcsDomainId: hostedDomains.findBy(context, { orderId })?.domainId,
        whmcsOrderId: orderId,
        registrarAssigned: done ? REGISTRAR.slug : undefined,
        bundledWithHosting,
        priceUsed: hostInvoices.get(context, invoiceId).total,
        activated: done,
        activateError: error,
        renewed: done,
        renewError: error,
        ...markPaid(context, invoiceId, context.body),
      };
    },
  ),

  serveConnected('POST /whmcs-connector/orders/:orderId/accept', (context) => ({
    alreadyAccepted: !acceptOrder(context, context.params.orderId),
  })),
  serveConnected('DELETE /whmcs-connector/orders/:orderId', (context) => deleteOrder(context, context.params.orderId)),
];
