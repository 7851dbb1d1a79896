/*
 * Records money that a member took by hand and serves the lists of what came in. recordPayment
 * sends a sum with an invoice to payDocument and one without to holdAsAdvance, after checks that
 * both share. The lists are read from the booked documents, so a recorded payment needs no entry
 * of its own here.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import { type PaymentRecordInput, paymentRecordInput } from '#contract/payments/collection.ts';
import { requireMoney } from '#server/accounting/documents/cashiers.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireBranch } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { holdAsAdvance } from './collect-money.ts';
import { collectedByDay, invoiceInScope, listTransactions } from './transactions.ts';

function recordPayment(context: MemberContext, input: PaymentRecordInput) {
  const { amount, paymentMethod, referenceNumber: reference, paidAt: day } = input;
  const invoice = input.invoiceId ? invoiceInScope(context, input.invoiceId) : undefined;
  // Stands before the two ways part, so it covers payments on invoices and advances alike.
  requireMoney(context, paymentMethod);
  // Without an invoice the money must be in the base currency: holdAsAdvance is given no currency,
  // so a foreign amount would lose its unit.
  const currency = invoice?.currencyCode ?? BASE_CURRENCY;
  if (input.currencyCode !== currency)
    refuse(409, 'currency_mismatch', [
      `This payment must be in ${currency}.`,
      `Malipo haya lazima yawe ya ${currency}.`,
    ]);

  if (invoice) {
    return payDocument(context, invoice, {
      paidAmount: amount,
      paymentMethod,
      paymentReference: reference,
      paymentDate: day,
    });
  }
  // Only an advance needs a branch from the input.
  return holdAsAdvance(context, {
    amount,
    paymentMethod,
    reference,
    day,
    branchId: requireBranch(context, input.branchId),
  });
}

export const paymentRecordsArea = defineArea({
  modules: ['payments'],
  routes: [
    serve('GET /payments/transactions', (context) => listTransactions(context, context.query)),

    serve('GET /payments/collected-days', (context) => ({ days: collectedByDay(context) })),

    serve('POST /payments/records', { body: paymentRecordInput }, (context) => {
      // Both ways give back a document, so the number is that of the paid document or of the new
      // advance.
      const { referenceNumber, outstandingAmount } = recordPayment(context, context.body);
      return reply(201, { documentNumber: referenceNumber, outstandingAmount });
    }),
  ],
});
