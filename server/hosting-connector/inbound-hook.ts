import { BlockList, isIP } from 'node:net';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { requiredText, shortText } from '#contract/field-shapes.ts';
import type { Id } from '#contract/hosting/billing.ts';
import type { InboundEvent } from '#contract/hosting/records.ts';
import { roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { balanceOf, type HostInvoice, hostInvoices, installedHook } from '#server/outside/hosting/invoices.ts';
import { shillingsPer } from '#server/outside/hosting/products.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { CONNECTOR, findConnection, inboundSecretOf } from './connection.ts';

/** The local server listens on loopback only, so every caller has this address. */
const CALLER_IP = '127.0.0.1';

const PAYMENT_METHODS: Partial<Record<string, string>> = { mobilemoney: 'mobile_money', mailin: 'cash' };

export const inboundEvents = defineCollection<InboundEvent, 'eventId'>({
  ...CONNECTOR,
  name: 'hosting-inbound-events',
  noun: 'event',
  idField: 'eventId',
});

export const mirrors = defineCollection<{ whmcsInvoiceId: string; invoiceId: string }, 'whmcsInvoiceId'>({
  module: 'accounting',
  name: 'hosting-invoice-mirrors',
  noun: 'mirror',
  idField: 'whmcsInvoiceId',
});

export function isAddressRange(range: string): boolean {
  const [address = '', bits = '0'] = range.split('/');
  return isIP(address) !== 0 && /^\d+$/.test(bits) && Number(bits) <= (isIP(address) === 4 ? 32 : 128);
}

function holdsCaller(range: string): boolean {
  const [address = '', bits = '32'] = range.split('/');
  if (isIP(address) !== 4) return false;
  const list = new BlockList();
  list.addSubnet(address, Number(bits));
  return list.check(CALLER_IP);
}

function createMirror(context: TenantContext, invoice: HostInvoice) {
  const client = hostingClients.get(context, invoice.clientId);
  const mirror = createDocument(context, {
    status: 'issued',
    customerName: client.companyName || client.name,
    customerEmail: client.email,
    customerPhone: client.phoneNumber,
    customerTin: client.tin,
    issueDate: invoice.date,
    dueDate: invoice.dueDate,
    currencyCode: invoice.currency,
    exchangeRate: shillingsPer(invoice.currency),
    sourceModule: 'whmcs_connector',
    notes: `[WHMCS-${invoice.invoiceId}] Auto-imported from WHMCS`,
    lines: invoice.lines.map(({ description, amount }) => ({
      description,
      quantity: 1,
      unitPrice: amount,
      taxRate: 0,
    })),
  });
  mirrors.insert(context, { whmcsInvoiceId: invoice.invoiceId, invoiceId: mirror.invoiceId });
  return mirror;
}

/** Brings the mirror to where the invoice stands, so that a repeated event changes nothing. */
function followInvoice(context: TenantContext, invoice: HostInvoice): void {
  const known = mirrors.find(context, invoice.invoiceId);
  const isCancelled = invoice.status === 'Cancelled';
  if (!known && (isCancelled || invoice.total === 0)) return;
  const mirror = known ? documents.find(context, known.invoiceId) : createMirror(context, invoice);
  if (!mirror || mirror.status === 'voided') return;
  if (isCancelled) return void updateDocument(context, mirror, { status: 'voided' });

  const paidAmount = roundMoney(mirror.outstandingAmount - balanceOf(invoice));
  const payment = invoice.payments.at(-1);
  if (!payment || paidAmount <= 0) return;
  const paymentMethod = PAYMENT_METHODS[payment.gateway] ?? 'bank_transfer';
  payDocument(context, mirror, {
    paidAmount,
    paymentMethod,
    paymentDate: payment.date,
    paymentReference: payment.transactionId,
  });
}

interface HookCall {
  secret: string;
  sourceUrl: string;
  eventType: string;
  payload: Record<string, Id>;
}

const withoutSlash = (address: string) => address.replace(/\/+$/, '').toLowerCase();

function receive(context: TenantContext, { secret, sourceUrl, eventType, payload }: HookCall): void {
  const { allowedSourceUrls = [], inboundAllowedIpCidrs: ranges = [] } = findConnection(context) ?? {};
  if (!secret || hashOf(secret) !== hashOf(inboundSecretOf(context)))
    refuse(401, 'invalid_hook_secret', ['The hook secret is wrong.', 'Siri ya hook si sahihi.']);
  const isKnownSource = allowedSourceUrls.some((allowed) => withoutSlash(allowed) === withoutSlash(sourceUrl));
  if (!isKnownSource || (ranges.length > 0 && !ranges.some(holdsCaller)))
    refuse(403, 'source_not_allowed', [
      'Events are not accepted from this source.',
      'Taarifa kutoka chanzo hiki hazipokelewi.',
    ]);

  const invoice = hostInvoices.find(context, String(payload.whmcsInvoiceId));
  const refusal = invoice && attempt(context, () => followInvoice(context, invoice));
  const noted = refusal
    ? { ...payload, status: inBoth([`Not mirrored: ${refusal.message}`, `Haikunakiliwa: ${refusal.words[1]}`]) }
    : payload;
  inboundEvents.insert(context, { occurredAt: now().toISOString(), eventType, payload: noted });
}

// The sandbox's hook file is taken to be the one last downloaded. A refused event never undoes what it reports.
installedHook.report = (context, eventType, payload) => {
  const call = {
    secret: inboundSecretOf(context),
    sourceUrl: findConnection(context)?.baseUrl ?? '',
    eventType,
    payload,
  };
  attempt(context, () => receive(context, call));
};

const eventInput = v.object({
  tenantId: requiredText(),
  sourceUrl: shortText,
  eventType: shortText,
  payload: v.record(v.string(), v.union([shortText, v.number()])),
});

export const inboundRoute = servePublic('POST /whmcs-connector/inbound', { body: eventInput }, (context) => {
  receive(forTenant(context, context.body.tenantId), {
    ...context.body,
    secret: context.request.headers.get('x-vexla-secret') ?? '',
  });
  return { ok: true };
});
