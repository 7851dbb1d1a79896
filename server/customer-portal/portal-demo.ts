import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { visitorFor } from './visitors.ts';

export const customerPortalDemo = defineDemo({
  name: 'customer-portal',
  needs: [invoicesDemo],
  fill({ context }) {
    for (const { customerId } of customers.list(context, {}, { limit: 2 })) visitorFor(context, { customerId });
  },
});
