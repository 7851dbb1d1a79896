/*
 * Receives events about the host's invoices and keeps one accounting document, the mirror, in step
 * with each invoice it copies. Calls arrive through the public route or through the sandbox's own
 * hook, and both end in receive, which checks secret and source, lets followInvoice do the copying
 * and then notes the event. The mirrors collection is the shared state: it links an invoice to its
 * document and tells how many payments are booked. A listener on document changes moves that link
 * when an earlier copy comes back into force.
 */
import { BlockList, isIP } from 'node:net';
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { requiredText, shortText } from '#contract/field-shapes.ts';
import type { Id } from '#contract/hosting/billing.ts';
import { hostingInvoiceIdOf } from '#contract/hosting/mirror-tag.ts';
import type { InboundEvent } from '#contract/hosting/records.ts';
import { NEGLIGIBLE_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { customerWhoTyped } from '#server/accounting/parties/party-books.ts';
import { type HostInvoice, hostInvoices, installedHook } from '#server/outside/hosting/invoices.ts';
import { shillingsPer } from '#server/outside/hosting/products.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { CONNECTOR, findConnection, inboundSecretOf } from './connection.ts';

/** The local server listens on loopback only, so every caller has this address. */
const CALLER_IP = '127.0.0.1';

/**
 * A gateway that is not listed here is booked as a bank transfer.
 */
const PAYMENT_METHODS: Partial<Record<string, string>> = { mobilemoney: 'mobile_money', mailin: 'cash' };

export const inboundEvents = defineCollection<InboundEvent, 'eventId'>({
  ...CONNECTOR,
  name: 'hosting-inbound-events',
  noun: 'event',
  idField: 'eventId',
});

/**
 * Links an invoice at the host to its document in the books. The count runs from the front of the
 * invoice's payment list, so it is also the index of the next payment to book. When it is absent,
 * bookedOn works it out from the document.
 */
interface Mirror {
  whmcsInvoiceId: string;
  invoiceId: string;
  /** How many of the payments over there are in the books. */
  bookedPayments?: number;
}

export const mirrors = defineCollection<Mirror, 'whmcsInvoiceId'>({
  module: 'accounting',
  name: 'hosting-invoice-mirrors',
  noun: 'mirror',
  idField: 'whmcsInvoiceId',
});

/**
 * An address without a prefix passes, because the default '0' satisfies the checks on the bits.
 * The limit depends on the family: 33 bits are refused for IPv4 and accepted for IPv6.
 */
export function isAddressRange(range: string): boolean {
  const [address = '', bits = '0'] = range.split('/');
  return isIP(address) !== 0 && /^\d+$/.test(bits) && Number(bits) <= (isIP(address) === 4 ? 32 : 128);
}

/**
 * A bare address stands for itself alone, hence 32 bits by default. IPv6 ranges cannot hold the
 * IPv4 caller and are answered before addSubnet, which would throw on them. It also throws on a
 * prefix above 32, so ranges should have passed isAddressRange.
 */
function holdsCaller(range: string): boolean {
  const [address = '', bits = '32'] = range.split('/');
  if (isIP(address) !== 4) return false;
  const list = new BlockList();
  list.addSubnet(address, Number(bits));
  return list.check(CALLER_IP);
}

function createMirror(context: TenantContext, invoice: HostInvoice) {
  const client = hostingClients.get(context, invoice.clientId);
  // By a name alone, two clients would be one debtor.
  const buyer = customerWhoTyped(context, {
    name: client.companyName || client.name,
    email: client.email,
    phone: client.phoneNumber,
  });
  // Each line goes in with quantity 1 and no tax, so its amount is copied as it stands. The
  // exchange rate is the one that bookPayment later uses to value money held for the customer.
  const mirror = createDocument(context, {
    status: 'issued',
    customerId: buyer.customerId,
    customerName: buyer.displayName,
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
  const { invoiceId } = mirror;
  // An invoice keeps one link, so a second document replaces the first in it. The count returns to
  // 0 because the new document has no payment on it yet.
  return mirrors.find(context, invoice.invoiceId)
    ? mirrors.update(context, invoice.invoiceId, { invoiceId, bookedPayments: 0 })
    : mirrors.insert(context, { whmcsInvoiceId: invoice.invoiceId, invoiceId, bookedPayments: 0 });
}

/** Mirrors of earlier versions and copies that returned do not tell it: their payments were booked in one sum with whatever was still open. */
function bookedOn({ bookedPayments }: Mirror, mirror: AccountingDocument, { payments }: HostInvoice): number {
  // Without a count, payments are taken from the front as long as their running sum fits what the
  // document shows as paid. With payments of 40, 60 and 50 and 100 paid, the sums are 40, 100 and
  // 150, so two are booked.
  if (bookedPayments !== undefined) return bookedPayments;
  let sum = 0;
  return payments.filter(({ amount }) => (sum += amount) <= mirror.paidAmount + NEGLIGIBLE_AMOUNT).length;
}

/**
 * Books the payment at that place with its own sum. What the mirror does not owe is held for the customer, unless it had
 * been recorded on the mirror before it was over there.
 */
function bookPayment(context: TenantContext, mirror: AccountingDocument, invoice: HostInvoice, place: number): void {
  // Read anew for each payment, because the mirror passed in dates from before the loop and an
  // earlier payment may have lowered what is outstanding.
  const { currencyCode, outstandingAmount } = documents.get(context, mirror.invoiceId);
  const rate = shillingsPer(currencyCode);
  // The number is one-based: the first payment of invoice 17 has the source '17/1'. The same key
  // is written on an advance and used to find it again.
  const sourceOf = (payment: number) => ({
    sourceModule: CONNECTOR.module,
    sourceRecordId: `${invoice.invoiceId}/${payment + 1}`,
  });
  // A mirror that was made anew finds what an earlier one could not take.
  const heldOf = (payment: number) => {
    // Advances are kept in shillings, so their sum is divided by the rate to compare with the
    // invoice's currency. Those no longer in force do not count.
    const held = documents.list(context, { ...sourceOf(payment), documentType: 'customer_advance' }).filter(isInForce);
    return sumBy(held, ({ totalAmount }) => totalAmount) / rate;
  };
  const upToThis = invoice.payments.slice(0, place + 1);
  const payment = upToThis.at(-1);
  if (!payment) return;
  // Money already held for this payment is left out, or a remade mirror would book it a second
  // time. Of the remainder, the mirror takes at most what it owes: with 100 outstanding and 130
  // received, 100 is paid here.
  const amount = payment.amount - heldOf(place);
  const paidAmount = roundMoney(Math.min(outstandingAmount, amount));
  const { date: day, transactionId: reference } = payment;
  const paymentMethod = PAYMENT_METHODS[payment.gateway] ?? 'bank_transfer';
  if (paidAmount > 0)
    payDocument(context, documents.get(context, mirror.invoiceId), {
      paidAmount,
      paymentMethod,
      paymentDate: day,
      paymentReference: reference,
    });
  // Must be read after payDocument. Payments so far, less what is held, less what the mirror shows
  // as paid, is the money the books do not know yet. In the case of 130 against 100 that is 30,
  // which is held. Had the 100 been recorded on the mirror by hand before the host reported it,
  // the difference would be 0 and nothing would be held.
  const known = documents.get(context, mirror.invoiceId).paidAmount;
  const unknown = sumBy([...upToThis.entries()], ([index, other]) => other.amount - heldOf(index)) - known;
  const rest = roundMoney(Math.min(amount - paidAmount, unknown) * rate);
  if (rest <= 0) return;
  const { branchId } = mirror;
  const source = sourceOf(place);
  holdAsAdvance(context, { amount: rest, paymentMethod, reference, day, branchId, source, payer: mirror });
}

/** Brings the mirror to where the invoice stands, so that a repeated event changes nothing. */
function followInvoice(context: TenantContext, invoice: HostInvoice): void {
  const { invoiceId: id, status, total, payments } = invoice;
  const known = mirrors.find(context, id);
  const stored = documents.find(context, known?.invoiceId);
  // A voided document counts as no mirror, though its link may still exist.
  const mirror = stored && isInForce(stored) ? stored : undefined;
  if (status === 'Cancelled') {
    if (mirror) updateDocument(context, mirror, { status: 'voided' });
    return;
  }
  // Whoever has removed the mirror meant the debt, and not the money that comes in after all.
  if (!mirror && (total === 0 || (known && payments.length <= (known.bookedPayments ?? 0)))) return;

  // A fresh mirror comes back with a count of 0, so the loop walks the payments from the first
  // one. What was held for them earlier is subtracted in bookPayment.
  const link = mirror && known ? known : createMirror(context, invoice);
  // Read once before the loop, so that bookedOn gives the same answer for every place while
  // payments are being added to the document.
  const copy = documents.get(context, link.invoiceId);
  for (const place of payments.keys())
    if (place >= bookedOn(link, copy, invoice)) bookPayment(context, copy, invoice, place);
  // Written last, so the count moves on only after the loop has run to its end without throwing.
  mirrors.update(context, id, { bookedPayments: payments.length });
}

// Each invoice over there has one copy that counts. An earlier one returns only where the later one has gone, and then
// takes its place, so that the next payment makes no third.
followDocumentsOf(CONNECTOR.module, (context, before, after) => {
  // Only a document that returns to force matters here, such as a voided one that is issued again.
  // If the link already points to it, there is nothing to move.
  if (isInForce(before) || !isInForce(after)) return;
  const link = mirrors.find(context, hostingInvoiceIdOf(before));
  if (!link || link.invoiceId === after.invoiceId) return;
  const { whmcsInvoiceId: id, invoiceId } = link;
  const copy = documents.find(context, invoiceId);
  if (copy && isInForce(copy))
    refuse(409, 'hosting_invoice_copied_anew', [
      `Invoice #${id} of WHMCS is already in the books as ${copy.referenceNumber}, and would be owed twice.`,
      `Ankara #${id} ya WHMCS tayari ipo kwenye vitabu kama ${copy.referenceNumber}, na ingedaiwa mara mbili.`,
    ]);
  // The later copy's count says nothing about this document. Clearing it makes bookedOn derive the
  // number from what this one shows as paid.
  mirrors.update(context, id, { invoiceId: after.invoiceId, bookedPayments: undefined });
});

interface HookCall {
  secret: string;
  sourceUrl: string;
  eventType: string;
  payload: Record<string, Id>;
}

const withoutSlash = (address: string) => address.replace(/\/+$/, '').toLowerCase();

function receive(context: TenantContext, { secret, sourceUrl, eventType, payload }: HookCall): void {
  // The two defaults work in opposite ways: without allowed sources every call is refused, while
  // without address ranges the caller's address is not limited.
  const { allowedSourceUrls = [], inboundAllowedIpCidrs: ranges = [] } = findConnection(context) ?? {};
  if (!secret || hashOf(secret) !== hashOf(inboundSecretOf(context)))
    refuse(401, 'invalid_hook_secret', ['The hook secret is wrong.', 'Siri ya hook si sahihi.']);
  const isKnownSource = allowedSourceUrls.some((allowed) => withoutSlash(allowed) === withoutSlash(sourceUrl));
  if (!isKnownSource || (ranges.length > 0 && !ranges.some(holdsCaller)))
    refuse(403, 'source_not_allowed', [
      'Events are not accepted from this source.',
      'Taarifa kutoka chanzo hiki hazipokelewi.',
    ]);

  // An event whose invoice is not found is still noted, just without copying. If copying is
  // refused, the refusal's words go into the noted status in both languages, and the event is
  // kept.
  const invoice = hostInvoices.find(context, String(payload.whmcsInvoiceId));
  const refusal = invoice && attempt(context, () => followInvoice(context, invoice));
  const noted = refusal
    ? { ...payload, status: inBoth([`Not copied: ${refusal.message}`, `Haikunakiliwa: ${refusal.words[1]}`]) }
    : payload;
  inboundEvents.insert(context, { occurredAt: now().toISOString(), eventType, payload: noted });
}

// The sandbox's hook file is taken to be the one last downloaded. A refused event never undoes what it reports.
installedHook.report = (context, eventType, payload) => {
  // Goes through the same checks as an outside call, so a base address that is missing from the
  // allowed sources is refused here too. The outer attempt keeps such a refusal from reaching the
  // code that reported the event.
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

/**
 * The tenant named in the body decides whose secret, sources and invoices are used. The secret
 * itself comes from the request header, not from the body.
 */
export const inboundRoute = servePublic('POST /whmcs-connector/inbound', { body: eventInput }, (context) => {
  receive(forTenant(context, context.body.tenantId), {
    ...context.body,
    secret: context.request.headers.get('x-vexla-secret') ?? '',
  });
  return { ok: true };
});
