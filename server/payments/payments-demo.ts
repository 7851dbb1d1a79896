/*
 * Fills a demo company with payment links by calling the same routes as a member and a payer
 * would. Links without an invoice come first and some are decided; links for sent invoices follow
 * and stay open.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import { defineDemo } from '#server/platform/demo.ts';

const LINKS = [
  { description: 'Deposit on roofing sheets', payerName: 'Halima Mrisho', amount: 450_000, decision: 'pay' },
  { description: 'Paint order, Mbezi Beach', payerName: 'Peter Massawe', amount: 186_000, decision: 'decline' },
  { description: 'Deposit on floor tiles', payerName: 'Zawadi Komba', amount: 720_000, decision: 'pay' },
  { description: 'Cement delivery, Kigamboni', payerName: 'Omari Kipande', amount: 95_000 },
];

export const paymentsDemo = defineDemo({
  name: 'payment-links',
  needs: [invoicesDemo],
  async fill({ api }) {
    const createLink = (link: object) =>
      api.post<CheckoutSession>('/api/payments/gateways/checkout-sessions', { provider: 'azampay', ...link });

    // The decision is split off because it belongs to the payer's request, not to the link. The
    // last entry has none, so its link stays pending.
    for (const [index, { decision, ...link }] of LINKS.entries()) {
      // The index keeps the phone numbers apart: their last three digits run 215, 346, 477 and
      // 608.
      const { redirectUrl } = await createLink({ ...link, payerPhone: `+255 71${index + 2} 408 ${215 + index * 131}` });
      if (decision && redirectUrl) await api.send('POST', redirectUrl, { decision });
    }
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(
      '/api/accounting/invoices?documentType=invoice&status=sent',
    );
    // The checkout route refuses an invoice in another currency, which would stop the fill.
    for (const invoice of invoices.filter(({ currencyCode }) => currencyCode === 'TZS').slice(0, 2)) {
      await createLink({ invoiceId: invoice.invoiceId, amount: invoice.outstandingAmount });
    }
  },
});
