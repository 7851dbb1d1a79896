/*
 * Serves a portal customer their invoices, payments, receipts and printouts, and opens checkouts
 * for what they owe. The routes start from the person behind the session, and a single invoice is
 * looked up among that person's own. Paying works out the amount, reuses or opens a checkout and
 * marks it as the portal's. When a marked checkout comes back, the handler registered here settles
 * it and, once the invoice is paid in full, files its fiscal receipt.
 */
import * as v from 'valibot';
import { isInForce, shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { heldMoney, isFromCredit, receivedAmount, withheldOn } from '#contract/accounting/held-money.ts';
import { isFromHeld } from '#contract/accounting/holding-accounts.ts';
import { isMobileNumber } from '#contract/attorneys/shop/shop.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { BASE_CURRENCY, roundMoney, sumBy } from '#contract/money.ts';
import { GATEWAY_KEYS } from '#contract/payments/gateways.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { documents, withCurrentStatus } from '#server/accounting/documents/document-store.ts';
import { readyDevice } from '#server/fiscal/devices.ts';
import { fileReceipt, isFiscalised, isToBeFiled } from '#server/fiscal/file-receipts.ts';
import { prepareReceipt, receipts } from '#server/fiscal/receipts.ts';
import {
  checkoutSessions,
  claimCheckouts,
  openCheckout,
  sandboxAddress,
  settleCheckout,
} from '#server/payments/checkout-sessions.ts';
import { isGatewayReady } from '#server/payments/gateway-credentials-area.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { claims } from '#server/teamwork/projects/project-records.ts';
import { dueInstalment } from './due-instalments.ts';
import { letterheadSettings, printable, printedCustomer } from './shown-fields.ts';
import { customerPortal, type Person, personAt, type VisitContext } from './visitors.ts';

const { portalRoute } = customerPortal;

/** Marks the checkouts that were opened from the portal. */
const portalCheckouts = defineCollection<{ checkoutId: string }, 'checkoutId'>({
  name: 'portal-checkouts',
  module: 'portals',
  noun: 'checkout',
  idField: 'checkoutId',
});

/**
 * A visit tied to a matter sees just the invoices raised from that matter; otherwise the person's
 * customer records decide. Voided invoices stay in the list, while others that are not in force
 * are left out. The filter works on the stored status, before the current one is worked out.
 */
export function invoicesOf(context: TenantContext, { customerIds, matter }: Person): AccountingDocument[] {
  const owner = matter ? { sourceRecordId: matter.matterId } : { customerId: { in: customerIds } };
  return documents
    .list(context, { documentType: 'invoice', ...owner })
    .filter((invoice) => isInForce(invoice) || invoice.status === 'voided')
    .map((invoice) => withCurrentStatus(invoice));
}

/** What deposits and credit notes still hold, one sum for each currency. */
function heldFor(context: TenantContext, { customerIds, matter }: Person) {
  // Held money is found through customer records, so a visit for a single matter is shown none.
  if (matter) return [];
  // Used-up deposits are dropped before grouping, so a currency with nothing left gives no row of
  // zero.
  const money = heldMoney(documents.list(context, { customerId: { in: customerIds } })).filter(({ left }) => left > 0);
  const byCurrency = Map.groupBy(money, ({ holder }) => holder.currencyCode);
  return Array.from(byCurrency, ([currencyCode, own]) => ({
    currencyCode,
    amount: roundMoney(sumBy(own, ({ left }) => left)),
  }));
}

/**
 * The fields are picked by name, so anything else stored on the document stays inside. A voided
 * invoice shows a balance of 0 whatever it still has outstanding, and a withheld amount of 0 is
 * left out.
 */
export function asPortalInvoice(invoice: AccountingDocument): PortalInvoice {
  return {
    ...only(invoice, 'invoiceId', 'totalAmount', 'currencyCode', 'dueDate', 'issueDate'),
    status: shownStatus(invoice),
    paidAmount: receivedAmount(invoice),
    withheldAmount: withheldOn(invoice) || undefined,
    invoiceNumber: invoice.referenceNumber,
    balanceAmount: isInForce(invoice) ? invoice.outstandingAmount : 0,
    counterpartyName: invoice.customerName,
    narration: invoice.subject,
  };
}

const ownInvoices = (context: VisitContext) => invoicesOf(context, personAt(context));

/**
 * Somebody else's invoice gets the same refusal as one that does not exist, so the reply does not
 * tell the two apart.
 */
function ownInvoice(context: VisitContext, invoiceId: string): AccountingDocument {
  return ownInvoices(context).find((invoice) => invoice.invoiceId === invoiceId) ?? refuseAsMissing('invoice');
}

/**
 * A sale in instalments is charged what is due. A certificate's invoice that still includes the retention is charged its
 * net first, and the retention later.
 */
function amountToCharge(context: TenantContext, invoice: AccountingDocument): number {
  const { invoiceId, outstandingAmount, paidAmount } = invoice;
  const { dueAmount } = dueInstalment(context, invoice);
  // The cap keeps the charge from going above what the invoice itself still has open.
  if (dueAmount) return Math.min(dueAmount, outstandingAmount);
  const netPayable = claims.findBy(context, { invoiceId })?.netPayable ?? 0;
  // Take a net of 1,700,000 on an invoice of 2,000,000 with nothing withheld. The first charge is
  // 1,700,000. Once that is paid the unpaid net is 0, so the remaining 300,000 of retention is
  // charged. An invoice without a certificate counts a net of 0 and is charged its outstanding
  // amount.
  const unpaidNet = roundMoney(netPayable + withheldOn(invoice) - paidAmount);
  return unpaidNet > 0 ? Math.min(unpaidNet, outstandingAmount) : outstandingAmount;
}

const paymentInput = v.object({
  provider: v.pipe(v.string(), v.picklist(GATEWAY_KEYS)),
  customerPhone: v.pipe(
    requiredName(inBoth(['A mobile number is required.', 'Namba ya simu ya mkononi inahitajika.'])),
    v.check(isMobileNumber, inBoth(['Enter a valid mobile number.', 'Weka namba sahihi ya simu ya mkononi.'])),
  ),
});

function checkoutFor(
  context: TenantContext,
  invoice: AccountingDocument,
  { provider, customerPhone }: v.InferOutput<typeof paymentInput>,
) {
  const { invoiceId, branchId, referenceNumber, customerName } = invoice;
  // An invoice that is no longer in force owes 0 and is refused below as having nothing to pay.
  // Rounding turns 1250.4 into 1250, but 0.3 would become 0, so the unrounded amount is kept
  // there.
  const owed = isInForce(invoice) ? amountToCharge(context, invoice) : 0;
  // As it is shown: gateways know no cents.
  const amount = Math.round(owed) || owed;
  if (invoice.currencyCode !== BASE_CURRENCY)
    refuse(409, 'currency_not_supported', [
      'Only invoices in shillings can be paid here.',
      'Ni ankara za shilingi pekee zinazoweza kulipwa hapa.',
    ]);
  if (amount <= 0)
    refuse(409, 'nothing_to_pay', [
      'Nothing is left to pay on this invoice.',
      'Hakuna kilichobaki kulipwa kwenye ankara hii.',
    ]);
  if (!isGatewayReady(context, provider))
    refuse(409, 'gateway_not_configured', ['This way of paying is not available.', 'Njia hii ya kulipa haipatikani.']);
  // Normalised on both sides of the comparison, so one number written in two ways still finds the
  // same waiting checkout.
  const phone = normalizePhone(customerPhone);
  // Pressing pay twice returns the pending checkout instead of opening a second one. Invoice,
  // provider, amount and phone must all match, so a changed amount opens a new checkout. One that
  // the staff opened lacks the portal's mark and is not reused.
  const waiting = checkoutSessions
    .list(context, { invoiceId, provider, amount, status: 'pending' })
    .find(
      ({ sessionId, payerPhone }) => normalizePhone(payerPhone) === phone && portalCheckouts.find(context, sessionId),
    );
  if (waiting) return waiting;
  const checkout = openCheckout(context, {
    invoiceId,
    branchId,
    provider,
    amount,
    description: referenceNumber,
    payerName: customerName,
    payerPhone: customerPhone,
  });
  // The handler below recognises a checkout by this mark. Without it the checkout would not be
  // claimed here, and this handler would file no receipt for it.
  portalCheckouts.insert(context, { checkoutId: checkout.sessionId });
  return checkout;
}

// Registered when the module loads. Returning false leaves a checkout without the portal's mark
// unclaimed.
claimCheckouts((context, session) => {
  if (!portalCheckouts.find(context, session.sessionId)) return false;
  settleCheckout(context, session);
  // Read after settling, so the status includes this payment. If the invoice was deleted
  // meanwhile, no receipt is filed, but the checkout still counts as claimed.
  const invoice = documents.find(context, session.invoiceId);
  if (invoice?.status === 'paid' && isToBeFiled(context, invoice) && readyDevice(context))
    fileReceipt(context, prepareReceipt(context, invoice));
  return true;
});

/**
 * In the invoice list the instalment's date is spread last, so it replaces the invoice's own due
 * date, and an empty result leaves that date alone. The payment list keeps money paid on a voided
 * invoice but drops what came from an advance, which could otherwise show up twice. A receipt
 * whose record has no submission time shows the issue date instead.
 */
export const portalInvoicesArea = defineArea({
  modules: [],
  routes: [
    portalRoute('GET /portals/customer/invoices', (context) => ({
      invoices: ownInvoices(context).map((invoice) => ({
        ...asPortalInvoice(invoice),
        ...dueInstalment(context, invoice),
      })),
      held: heldFor(context, personAt(context)),
    })),
    portalRoute('GET /portals/customer/payments', (context) => ({
      payments: ownInvoices(context).flatMap((invoice) =>
        invoice.payments
          .filter((payment) => payment.amount > 0 && !isFromCredit(payment))
          // What an advance paid is held again, and may have paid the invoice that replaced this one.
          .filter((payment) => isInForce(invoice) || !isFromHeld(payment))
          .map((payment) => ({
            ...only(payment, 'paymentId', 'amount', 'paymentMethod'),
            ...only(invoice, 'invoiceId', 'currencyCode'),
            invoiceNumber: invoice.referenceNumber,
            fiscalReceiptId: invoice.fiscalReceiptNumber,
            paidAt: payment.paymentDate,
          })),
      ),
    })),
    portalRoute('GET /portals/customer/receipts', (context) => ({
      receipts: ownInvoices(context)
        .filter(isFiscalised)
        .map(({ invoiceId, referenceNumber, fiscalReceiptRecordId, issueDate }) => ({
          invoiceId,
          fiscalReceiptRecordId,
          invoiceNumber: referenceNumber,
          fiscalSubmittedAt: receipts.find(context, fiscalReceiptRecordId)?.submittedAt ?? issueDate,
        })),
    })),
    portalRoute('GET /portals/customer/invoices/:invoiceId/print', (context) => {
      // The ownership check comes first, so an invoice outside the person's own is refused before
      // anything is prepared for print.
      const invoice = ownInvoice(context, context.params.invoiceId);
      return {
        document: printable(invoice),
        customer: printedCustomer(context, invoice),
        letterhead: letterheadSettings(context),
      };
    }),
    portalRoute('POST /portals/customer/invoices/:invoiceId/pay', { body: paymentInput }, (context) => {
      // The body names the provider and the phone but no amount; `checkoutFor` works that out from
      // the books.
      const { sessionId } = checkoutFor(context, ownInvoice(context, context.params.invoiceId), context.body);
      return { checkoutUrl: sandboxAddress(sessionId), checkoutSessionId: sessionId };
    }),
  ],
});
