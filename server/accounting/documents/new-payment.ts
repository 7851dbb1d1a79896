import type { AccountingDocument, DocumentPayment, PaymentInput } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { newId } from '#server/platform/store/ids.ts';
import { cashAccountFor } from './document-postings.ts';

export function newPayment(document: AccountingDocument, input: PaymentInput): DocumentPayment {
  return {
    paymentId: newId('payment'),
    amount: roundMoney(input.paidAmount),
    withholdingTaxAmount: roundMoney(input.withholdingTaxAmount ?? 0),
    vatWithheldAmount: roundMoney(input.vatWithheldAmount ?? 0),
    exchangeRate: document.currencyCode === BASE_CURRENCY ? 1 : (input.exchangeRate ?? document.exchangeRate),
    paymentMethod: input.paymentMethod || 'cash',
    accountCode: cashAccountFor(input.paymentMethod),
    paymentDate: input.paymentDate || today(),
    paymentReference: input.paymentReference?.trim() ?? '',
  };
}
