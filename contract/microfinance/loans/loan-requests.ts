import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { DurationUnit } from '../applications/product.ts';
import type { PickerQuery } from '../clients/borrower-requests.ts';
import type { Channel } from '../lending-policy.ts';
import type { GeneratedDocument, LoanDocumentType } from './loan-document.ts';
import type { Loan, Payment, PaymentLink, PaymentMethod, PayoutMethod, ScheduleLine, SettlementQuote } from './loan.ts';

/** Who deletes or restores. The local server goes by the token instead. */
export interface Acting {
  userId: string;
  role: string;
}

export interface EditReason {
  editReason: string;
}

interface NewPayment {
  loanId: string;
  amount: number;
  paymentDate: string;
  method: PaymentMethod;
  receivedByUserId: string;
  reference?: string;
  notes?: string;
}

interface PaymentPaperwork {
  reference: string;
  mobileMoneyTransactionId: string;
  receivedByUserId?: string;
  notes: string;
}

interface NewLoanTerms {
  duration: number;
  durationUnit: DurationUnit;
  interestRatePerAnnum: number;
  reason: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/loans': {
      /** `status` also takes `arrears`. */
      query: OfTenant & PickerQuery & { status?: string; clientId?: string };
      reply: { loans?: Loan[] };
    };
    'GET /mf/loans/:loanId': { reply: Loan | { loan: Loan } };
    'GET /mf/loans/:loanId/schedule': { reply: { schedule?: ScheduleLine[]; lines?: ScheduleLine[] } | ScheduleLine[] };
    /** Production: the application of a running loan is approved once more, and can be paid out again. */
    'DELETE /mf/loans/:loanId': { body: Acting & { reason?: string } };
    'POST /mf/trash/:resourceType/:resourceId/restore': { body: OfTenant & Acting };

    /**
     * Production: what a loan owes follows from what was paid on which day, whenever it was entered. Interest paid for days
     * to come counts towards the settlement, which may come to 0. It stays waived when an earlier payment is reversed: what
     * that had paid is due at once.
     */
    /** Production: `day` is our own, for money that came earlier. Without it, both are for today. */
    'GET /mf/loans/:loanId/early-settlement': { query: { day?: string }; reply: SettlementQuote };
    /** Production: `day` counts here too. */
    'POST /mf/loans/:loanId/settle': {
      body: OfTenant & { amount: number; method: PayoutMethod; reference?: string; day?: string };
      reply: { interestWaived: number };
    };
    'POST /mf/loans/:loanId/waive-penalty': { body: OfTenant & { reason: string; amount?: number } };
    'POST /mf/loans/:loanId/reschedule': { body: OfTenant & NewLoanTerms; own: true };
    'POST /mf/loans/:loanId/update-arrears': {
      body: OfTenant;
      reply: { penaltyCharged: number; writtenOff: boolean };
      own: true;
    };

    'GET /mf/payments': { query: OfTenant; reply: { payments?: Payment[] } };
    /**
     * Production: a payment counts from its own date, so a late fee that it would have spared goes first. The last one
     * forgives what the rounding of the instalments leaves, less than a shilling each. What a payment link has repaid on
     * that date or later gives way where both are more than the loan owes, and is held for the client.
     */
    'POST /mf/payments': {
      body: NewPayment;
      reply: { payment: Pick<Payment, 'paymentNumber'>; loan: Pick<Loan, 'outstandingPrincipal'> };
    };
    'PUT /mf/payments/:paymentId': { body: PaymentPaperwork & EditReason };
    'POST /mf/payments/:paymentId/reverse': { body: OfTenant & { reason: string }; updates: true };

    'GET /mf/payment-links': { query: { loanId: string }; reply: { links?: PaymentLink[] } };
    'POST /mf/payment-links/reconcile': { body: OfTenant & { linkId: string }; reply: { status: string } };
    /** Production: a link that brings more than the loan still owes repays it, and the rest is held for the client. */
    'POST /mf/payment-links/send-reminder': {
      body: OfTenant & { loanId: string; channel: Channel };
      reply: { paymentLink?: string };
      sends: true;
    };

    'GET /mf/loan-documents': { query: { loanId: string }; reply: ListedOrBare<'documents?', GeneratedDocument> };
    'GET /mf/loan-documents/:generatedDocId': { reply: GeneratedDocument };
    /** Production: it names no guarantor who declined or was released. */
    'POST /mf/loan-documents/generate': {
      body: OfTenant & { loanId: string; documentType: LoanDocumentType; generatedByUserId: string };
      reply: Pick<GeneratedDocument, 'title' | 'documentType' | 'documentNumber' | 'content'>;
    };
  }
}
