/*
 * Joins checkout sessions to Accounting in two ways: a link's status is read from its session, and
 * advances recorded under a case's sessions are spent on an invoice of that case. Spending runs
 * when an invoice is sent, and case-invoices also calls it for scheduled copies.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { mayPayFor } from '#contract/accounting/held-money.ts';
import type { FinanceLink } from '#contract/attorneys/case-records.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payFromAdvances } from '#server/accounting/documents/payments.ts';
import { payWhenSent } from '#server/accounting/documents/save-document.ts';
import { checkoutSessions } from '#server/payments/checkout-sessions.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** The last part of a payment link's address names its session. */
export function linkStatus(context: TenantContext, { checkoutUrl = '' }: FinanceLink): FinanceLink['paymentStatus'] {
  const status = checkoutSessions.find(context, checkoutUrl.split('/').at(-1))?.status;
  // Any other state, or a session that is not found, counts as pending.
  return status === 'completed' || status === 'failed' ? status : 'pending';
}

/** What the client has paid by the case's links without an invoice goes towards the next one. */
export function payWhatIsHeld(context: TenantContext, invoice: AccountingDocument): AccountingDocument {
  const { sourceRecordId: matterId, documentType, currencyCode, outstandingAmount } = invoice;
  if (!matterId || documentType !== 'invoice' || currencyCode !== BASE_CURRENCY || outstandingAmount <= 0)
    return invoice;
  const links = checkoutSessions.list(context, { matterId }).map(({ sessionId }) => sessionId);
  // An advance's outstanding amount is what is still unspent, so used-up ones drop out.
  const held = documents
    .list(context, { sourceModule: 'payments', sourceRecordId: { in: links } })
    .filter((advance) => isInForce(advance) && advance.outstandingAmount > 0 && mayPayFor(advance, invoice));
  return held.length > 0 ? payFromAdvances(context, invoice, held) : invoice;
}

// Must equal SOURCE_MODULE in case-invoices, which itself imports this module.
payWhenSent('attorneys', payWhatIsHeld);
