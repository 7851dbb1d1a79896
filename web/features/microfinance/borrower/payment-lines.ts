/*
 * Flattens payments, whose fields may come under several names, into uniform lines for the table,
 * the CSV and the printed history.
 */
import type { BorrowerLoan, BorrowerPayment } from '#contract/microfinance/portal/borrower-portal.ts';

export interface PaymentLine {
  date: string;
  amount: number;
  /**
   * The loan's number if known, else its full id, else ''.
   */
  loan: string;
  method: string;
  reference: string;
}

export function paymentLines(payments: readonly BorrowerPayment[], loans: readonly BorrowerLoan[]): PaymentLine[] {
  // With ||, empty text and 0 count as missing: a totalAmount of 0 with an amount of 5000 gives
  // 5000.
  return payments.map((payment) => ({
    date: payment.paymentDate || payment.paidAt || payment.createdAt || '',
    amount: payment.totalAmount || payment.amount || 0,
    loan:
      loans.find(({ loanId }) => loanId === payment.loanId)?.loanNumber ?? payment.loanNumber ?? payment.loanId ?? '',
    method: payment.method || payment.paymentMethod || '',
    reference: payment.reference || payment.referenceNumber || '',
  }));
}
