import * as v from 'valibot';
import { amount as anyAmount, documentDay, shortText } from '../field-shapes.ts';
import { GATEWAY_KEYS, type GatewayKey } from './gateways.ts';

const amount = v.pipe(anyAmount, v.minValue(0.01));
const text = v.optional(shortText);

/** Money that arrived outside any gateway. */
export const paymentRecordInput = v.object({
  branchId: text,
  invoiceId: text,
  direction: v.optional(v.literal('inbound')),
  amount,
  currencyCode: v.optional(v.string(), 'TZS'),
  paymentMethod: v.pipe(v.string(), v.nonEmpty()),
  referenceNumber: text,
  paidAt: v.optional(documentDay),
});

export const checkoutInput = v.object({
  provider: v.picklist(GATEWAY_KEYS),
  invoiceId: text,
  amount,
  description: text,
  payerName: text,
  payerPhone: text,
});

export type PaymentRecordInput = v.InferOutput<typeof paymentRecordInput>;

/** A payment link. It is always in shillings. */
export interface CheckoutSession extends v.InferOutput<typeof checkoutInput> {
  sessionId: string;
  branchId: string;
  redirectUrl?: string;
  /** The page of ours to which the payer goes back. */
  returnPath?: string;
  /** `pending`, `completed`, or another state of the gateway. */
  status?: string;
  /** What the gateway calls the payment, and so its reference in the books. */
  gatewayReference: string;
  /** For a link that repays a client's loan: the loan, and once it is paid the repayment that it made. */
  loanId?: string;
  repaymentId?: string;
  /** The advance that holds what the loan did not need. */
  heldId?: string | undefined;
  /** For a link that asks for a rental's deposit. */
  rentalDepositId?: string;
  /** For a link that a law firm made for a case: the case, and the customer whose money comes by it. */
  matterId?: string;
  customerId?: string | undefined;
  createdAt?: string;
}

/** One call that a gateway made to the server. */
export interface CallbackEvent {
  eventId: string;
  branchId: string;
  receivedAt?: string;
  createdAt?: string;
  eventType?: string;
  type?: string;
  provider?: string;
  reference?: string;
  sessionId?: string;
  httpStatus?: number;
  durationMs?: number;
  status?: string;
}

/** What came in on one day, in one currency and at one rate. */
export type CollectedSum = Pick<Transaction, 'date' | 'amount' | 'currencyCode' | 'exchangeRate' | 'status'>;

export interface Transaction {
  /** A payment on an invoice, money held for want of one, or a payment link that was declined. */
  type: 'payment' | 'advance' | 'checkout';
  id: string;
  date: string;
  ref: string;
  payer: string;
  phone: string;
  amount: number;
  currencyCode: string;
  exchangeRate: number;
  gateway?: GatewayKey | undefined;
  method: string;
  status: 'completed' | 'failed';
  invoiceId?: string | undefined;
  /** The number of the invoice or of the advance. */
  documentNumber?: string | undefined;
  accountName?: string | undefined;
}
