import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom, type ServedDocument } from '#contract/accounting/served-document.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';

export const transactions = companyData.list('GET /payments/transactions', 'transactions');

export const paymentLinks = companyData.list('GET /payments/gateways/checkout-sessions', 'sessions?');

export type OpenInvoice = AccountingDocument & Pick<ServedDocument, 'counterpartyId' | 'counterpartyType'>;

async function readOpenInvoices() {
  const query = { documentType: 'invoice', open: 1, includeLines: 0 } as const;
  const listed = await companyData.rows('GET /accounting/invoices', 'invoices?', { query });
  return mapResult(listed, (invoices) =>
    invoices
      .map((served): OpenInvoice => ({ ...served, ...documentFrom(served) }))
      .filter((invoice) => isInForce(invoice) && invoice.outstandingAmount > 0),
  );
}

/** The issued invoices on which something is left to pay. */
export const openInvoices = follow(createResource(readOpenInvoices), '/payments', '/accounting/invoices');
