/*
 * Adds the rental deposit and document endpoints to the shared `Requests` map by declaration
 * merging, with `OnDocument` giving both document calls the same body and an optional
 * `sandboxNote` in the reply.
 */
import type { Scoped } from '../register-requests.ts';

interface OnDocument<Reply> {
  query: Scoped;
  body: { kycDocumentId: string };
  reply: Reply & { sandboxNote?: string };
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tarvolt360/rental-deposits/payment-request': {
      body: { rentalDepositId: string };
      reply: { checkoutUrl?: string; gatewayStatus?: string };
    };
    'POST /tarvolt360/rental-kyc/verify': OnDocument<{ verificationStatus?: string }>;
    'POST /tarvolt360/rental-kyc/ocr': OnDocument<{ documentNumber?: string }>;
  }
}
