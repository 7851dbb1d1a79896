import type { OfTenant } from '../requests.ts';
import type { PaymentRow } from './document.ts';

/** As much of a payment as every server gives. A payment without a currency is in shillings. */
export type ListedPayment = Pick<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'> &
  Partial<Omit<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/payments': {
      query: OfTenant & { direction: 'in' | 'out'; branchId?: string };
      reply: { payments?: ListedPayment[] };
    };
  }
}
