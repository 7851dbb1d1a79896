/*
 * Posts its records through the API: a cash expense, a stock loss, a customer, an estimate, and an
 * invoice that is then paid in full. Estimate and invoice share one line built from a stocked
 * item, so they follow its price and cost.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { remittancesDemo } from '#server/ledger/remittances-demo.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { items } from '#server/stock/items.ts';

const DOCUMENTS = '/api/accounting/invoices';

/** An ordinary morning's work. It runs last, so that it heads the activity feed. */
export const todaysActivityDemo = defineDemo({
  name: 'todays-activity',
  stage: 'closing',
  needs: [remittancesDemo],
  async fill({ api, context }) {
    const bulbs = items.findBy(context, { sku: 'LED-12' });
    // Everything is skipped when the item is absent, even the expense, which does not need it.
    if (!bulbs) return;
    const { itemId, name: description, sellingPrice: unitPrice, standardCost: costPrice } = bulbs;
    const customerName = 'Amani Apartments Ltd';
    const sale = (quantity: number) => ({
      customerName,
      status: 'sent',
      lines: [{ productId: itemId, description, unitPrice, costPrice, quantity, taxRate: 0.18 }],
    });

    await api.post(DOCUMENTS, {
      documentType: 'expense',
      status: 'paid',
      customerName: 'Posta Stationers',
      paymentMethod: 'cash',
      lines: [{ description: 'Printer paper and toner', accountCode: '6730', unitPrice: 86_000, quantity: 1 }],
    });
    await api.post('/api/inventory/stock-movements', {
      itemId,
      movementType: 'adjustment_out',
      quantity: 4,
      narration: 'Cracked in the carton',
    });
    // The sales carry the customer's name and no id, so this must be the same `customerName` that
    // `sale` uses.
    await api.post('/api/accounting/customers', { displayName: customerName, phone: '+255 767 220 914' });
    await api.post(DOCUMENTS, { ...sale(240), documentType: 'estimate', subject: 'Lighting for block B' });
    const invoice = await api.post<AccountingDocument>(DOCUMENTS, { ...sale(120), subject: 'Lighting for block A' });
    // The amount comes from the server's reply, tax included, so the invoice is settled in full
    // whatever the item's price.
    await api.post(`${DOCUMENTS}/${invoice.invoiceId}/pay`, {
      paidAmount: invoice.totalAmount,
      paymentMethod: 'account:1120',
      paymentDate: today(),
    });
  },
});
