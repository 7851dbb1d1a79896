/*
 * Adds the quote, agreement and reversal endpoints to the shared `Requests` map by declaration
 * merging. A quote takes a whole `SaleRequest` and needs no agreement, while the calls on an
 * existing one share the shape in `OnAgreement`.
 */
import type { Frequency, Quote } from '../../accounting/instalment-sale.ts';
import type { Scoped } from '../register-requests.ts';
import type { SaleRequest } from './sales-records.ts';

/**
 * The default `object` adds no fields, so a call such as `accounting-retry` sends the id alone.
 * Others pass their extra fields, which are joined to the id.
 */
type OnAgreement<Body = object> = { query: Scoped; body: { agreementId: string } & Body };

export interface Reschedule {
  frequency: Frequency;
  installmentCount: number;
  reason: string;
  intervalDays?: number;
  firstDueDate?: string;
  extraCharge?: number;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tarvolt360/sales-agreements/quote': { body: SaleRequest; reply: { quote: Quote }; own: true };
    'POST /tarvolt360/sales-agreements/sign': OnAgreement<{ signedByName: string; buyerSignatureRef: string }> & {
      own: true;
    };
    'POST /tarvolt360/sales-agreements/reschedule': OnAgreement<Reschedule>;
    'POST /tarvolt360/sales-agreements/waive-penalty': OnAgreement<{ amount: number; reason: string }>;
    'POST /tarvolt360/sales-agreements/transfer-ownership': OnAgreement<{ plateNumber: string }>;
    'POST /tarvolt360/sales-agreements/accounting-retry': OnAgreement & { reply: { failed?: number } };
    'POST /tarvolt360/sales-payments/reverse': {
      query: Scoped;
      body: { paymentId: string; reason: string };
      updates: true;
    };
  }
}
