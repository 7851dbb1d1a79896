import type { AccountingDocument } from '../accounting/document.ts';
import type { Customer } from '../accounting/party.ts';
import type { TenantSettings } from '../tenants/settings.ts';
import type { OfSession } from './session-requests.ts';

export interface PortalInvoice {
  invoiceId: string;
  invoiceNumber?: string;
  referenceNumber?: string;
  status?: string;
  totalAmount?: number;
  paidAmount?: number;
  /** What of it was kept back as tax, and never came in cash. */
  withheldAmount?: number | undefined;
  balanceAmount?: number;
  /** The balance, as a case's invoice names it. */
  outstandingAmount?: number;
  currencyCode?: string;
  dueAt?: string;
  dueDate?: string;
  /** Of a sale in instalments, what of the balance is due on that day. */
  dueAmount?: number;
  issuedAt?: string;
  issueDate?: string;
  paidAt?: string;
  paidDate?: string;
  updatedAt?: string;
  paymentMethod?: string;
  counterpartyName?: string;
  narration?: string;
  description?: string;
}

export interface PortalPayment {
  paymentId: string;
  invoiceId: string;
  invoiceNumber?: string;
  amount?: number;
  currencyCode?: string;
  paymentMethod?: string;
  fiscalReceiptId?: string;
  paidAt?: string;
}

/** A server may name a payment's facts otherwise. */
export type PaymentReply = Partial<PortalPayment> &
  Partial<Record<'id' | 'invoiceReference' | 'provider' | 'gateway', string>> & { totalAmount?: number };

export interface PortalReceipt {
  invoiceId: string;
  invoiceNumber?: string;
  fiscalReceiptRecordId?: string;
  fiscalSubmittedAt?: string;
  createdAt?: string;
  /** Absent once the authority has verified it. */
  fiscalizationStatus?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: `held` is our own. It says what deposits and credit notes still hold for the customer, one sum for
     * each currency, so that the account adds up. So is `dueAmount`: such an invoice names the day of its next instalment.
     */
    'GET /portals/customer/invoices': {
      query: OfSession;
      reply: { invoices?: PortalInvoice[]; held?: { amount: number; currencyCode: string }[] };
    };
    /** Production: what an advance paid on an invoice that was voided since is left out. */
    'GET /portals/customer/payments': { query: OfSession; reply: { payments: PaymentReply[] }; own: true };
    'GET /portals/customer/receipts': { query: OfSession; reply: { receipts?: PortalReceipt[] }; own: true };
    /**
     * Production: send the `customer` too, so that the printed copy has the address and TIN of the company's own. The
     * `letterhead` needs the settings `invoiceFooter` and `formerPaymentDetails`: by the latter an invoice that holds a
     * copy of the company's former payment details names the present ones.
     */
    'GET /portals/customer/invoices/:invoiceId/print': {
      query: OfSession;
      reply: { document: AccountingDocument; customer?: Customer; letterhead: TenantSettings };
      own: true;
    };
    'POST /portals/customer/invoices/:invoiceId/pay': {
      body: OfSession & { provider: string; customerPhone: string };
      reply: { checkoutUrl?: string; checkoutSessionId?: string };
    };
  }
}
