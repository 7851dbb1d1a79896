import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { CheckoutSession, Transaction } from '#contract/payments/collection.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';

export const SESSIONS_PATH = '/payments/gateways/checkout-sessions';

export const transactions = createResource(() => readList<Transaction>('/payments/transactions', 'transactions'));

export const paymentLinks = createResource(() => readList<CheckoutSession>(SESSIONS_PATH, 'sessions'));

/** The issued invoices on which something is left to pay. */
export const openInvoices = createResource(async () => {
  const query = { documentType: 'invoice', includeLines: 0 };
  return mapResult(await readList<AccountingDocument>('/accounting/invoices', 'invoices', query), (invoices) =>
    invoices.filter((invoice) => isInForce(invoice) && invoice.outstandingAmount > 0),
  );
});
