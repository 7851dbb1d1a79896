import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isMoneyMoved } from '#contract/accounting/held-money.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { CheckoutSession, Transaction } from '#contract/payments/collection.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { getInScope, listInView, portionsInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { gather, LongList, portionsOf } from '#server/platform/long-list.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { checkoutSessions } from './checkout-sessions.ts';
import { UNKNOWN_PAYER } from './collect-money.ts';

export function invoiceInScope(context: MemberContext, invoiceId: string): AccountingDocument {
  const document = getInScope(context, documents, invoiceId);
  return document.documentType === 'invoice' ? document : refuseAsMissing('invoice');
}

/** The money that came in with a document. An invoice settled from an advance brought none. */
function moneyIn(document: AccountingDocument) {
  if (document.documentType === 'invoice') {
    return document.payments.filter(isMoneyMoved).map((payment) => ({ ...payment, type: 'payment' as const }));
  }
  if (document.documentType !== 'customer_advance') return [];
  const { invoiceId, issueDate, orderNumber = '', totalAmount, exchangeRate, paymentMethod = 'cash' } = document;
  return [
    {
      type: 'advance' as const,
      paymentId: invoiceId,
      paymentDate: issueDate,
      paymentReference: orderNumber,
      amount: totalAmount,
      exchangeRate,
      paymentMethod,
      accountCode: cashAccountFor(paymentMethod),
    },
  ];
}

function declined(session: Stored<CheckoutSession>): Transaction {
  return {
    type: 'checkout',
    id: session.sessionId,
    date: calendarDay(session.updatedAt),
    ref: session.gatewayReference,
    payer: session.payerName || UNKNOWN_PAYER,
    phone: session.payerPhone ?? '',
    amount: session.amount,
    currencyCode: BASE_CURRENCY,
    exchangeRate: 1,
    gateway: session.provider,
    method: 'mobile_money',
    status: 'failed',
    invoiceId: session.invoiceId,
  };
}

/** Read from the books, so that a payment recorded or deleted in accounting shows here as it does there. Latest first. */
export async function listTransactions(context: MemberContext): Promise<LongList> {
  const sessions = listInView(context, checkoutSessions);
  const sessionOf = new Map(sessions.map((session) => [session.gatewayReference, session]));
  const phoneOf = new Map(customers.list(context).map(({ customerId, phone }) => [customerId, phone]));
  const accountNames = new Map(accounts.list(context).map(({ accountCode, name }) => [accountCode, name]));

  const rowsOf = (document: AccountingDocument) =>
    moneyIn(document).map((money): Transaction => {
      const session = sessionOf.get(money.paymentReference);
      return {
        type: money.type,
        id: money.paymentId,
        date: money.paymentDate,
        ref: money.paymentReference || document.referenceNumber,
        payer: document.customerName,
        phone: session?.payerPhone || document.customerPhone || phoneOf.get(document.customerId) || '',
        amount: money.amount,
        currencyCode: document.currencyCode,
        exchangeRate: money.exchangeRate,
        gateway: session?.provider,
        method: money.paymentMethod,
        status: 'completed',
        invoiceId: money.type === 'payment' ? document.invoiceId : undefined,
        documentNumber: document.referenceNumber,
        accountName: accountNames.get(money.accountCode),
      };
    });

  const { portions } = portionsInView(context, documents, {}, {});
  const received = await gather(portions(), (some) => some.filter(isInForce).flatMap(rowsOf));
  const all = [...received, ...sessions.filter(({ status }) => status === 'failed').map(declined)]
    .toReversed()
    .toSorted((first, second) => (second.date < first.date ? -1 : Number(second.date > first.date)));
  return new LongList(
    'transactions',
    portionsOf(all, (some) => some),
    { total: all.length },
  );
}
