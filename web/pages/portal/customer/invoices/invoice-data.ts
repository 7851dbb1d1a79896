import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { inOrder } from '#contract/in-order.ts';
import { follow } from '#core/requests/changes.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { portal } from '../session/visit.ts';
import { dueAmountOf, issueDayOf, openInvoices, paymentHistory } from './invoice-figures.ts';

const NEWEST_LISTED = 20;

/** Sorted once for each reply, so that a change of tab only draws. */
export const account = follow(
  createResource(async () => {
    const [invoices, ledger] = await Promise.all([
      portal.call('GET /portals/customer/invoices'),
      portal.rows('GET /portals/customer/payments', 'payments'),
    ]);
    if (!invoices.ok) return invoices;
    // A refusal may come under a status of success, and is never an empty account.
    if ('error' in invoices.data) return { ok: false, status: invoices.status, data: { error: 'incomplete_reply' } };
    const { invoices: all = [], held = [] } = invoices.data;
    return succeed({
      all,
      held,
      open: openInvoices(all),
      newest: all.toSorted((first, second) => inOrder(issueDayOf(second), issueDayOf(first))).slice(0, NEWEST_LISTED),
      // Without the ledger, each invoice still tells what has been paid on it.
      payments: paymentHistory(all, ledger.ok ? ledger.data : []),
    });
  }),
  '/portals/customer/invoices',
);

export type Account = NonNullable<typeof account.data>;

export async function pay(invoice: PortalInvoice, amount = dueAmountOf(invoice)): Promise<void> {
  (await forDialog(import('./payment-dialog.tsx')))?.openPayModal(invoice, amount);
}
