import type { OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type { PaymentRow } from './document.ts';

/** As much of a payment as every server gives. A payment without a currency is in shillings. */
export type ListedPayment = Pick<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'> &
  Partial<Omit<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'>>;

declare module '#contract/requests.ts' {
  interface Requests {
    /** Production: the period, by the days of payment, is our own server's. Whoever gives one sifts the reply too. */
    'GET /accounting/payments': {
      query: OfTenant &
        PageQuery & { direction: 'in' | 'out'; branchId?: string; periodStart?: string; periodEnd?: string };
      reply: { payments?: ListedPayment[] } & PageFacts;
    };
  }
}
