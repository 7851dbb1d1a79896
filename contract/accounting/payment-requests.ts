import type { OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type { PaymentRow } from './document.ts';
import type { LedgerSide } from './open-items.ts';

/** As much of a payment as every server gives. A payment without a currency is in shillings. */
export type ListedPayment = Pick<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'> &
  Partial<Omit<PaymentRow, 'invoiceId' | 'paymentDate' | 'amount'>> & {
    /** Of a sum: how many invoices were paid. */
    summedCount?: number;
  };

/** What a list can be sorted by, beside its usual order with the latest first. */
export const PAYMENT_ORDERS = ['paymentDate', 'amount', 'referenceNumber'] as const;
export type PaymentOrder = (typeof PAYMENT_ORDERS)[number];

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: the period, by the days of payment, and the order are our own server's. Whoever gives a period sifts
     * the reply too. With an `offset`, our server also counts what lies `outside` the period.
     * `summed` gives one payment for each month, currency and rate, without amounts below zero, or for each `rate` with
     * all of them. `side` names the documents in place of the `direction`: invoices, or bills and expenses without
     * refunds. Of payments from which tax was `withheld`, also those that moved no money, and those on credits.
     */
    'GET /accounting/payments': {
      query: OfTenant &
        PageQuery & {
          direction: 'in' | 'out';
          branchId?: string;
          periodStart?: string;
          periodEnd?: string;
          sortBy?: PaymentOrder;
          descending?: 1;
          summed?: 'month' | 'rate';
          side?: LedgerSide;
          withheld?: 1;
        };
      reply: { payments?: ListedPayment[] } & PageFacts;
    };
  }
}
