import { inOrder } from '#contract/in-order.ts';
import { readIn } from '../both-languages.ts';
import { currencyCode as currencyOf, inShillings, NEGLIGIBLE_AMOUNT, roundMoney, sumBy, toAmount } from '../money.ts';
import type { Words } from '../wording.ts';
import { isInForce } from './document-status.ts';
import type { AccountingDocument, DocumentInput, DocumentPayment, PaymentInput } from './document.ts';
import {
  accountOf,
  holderOn,
  holdingAccount,
  isFromHeld,
  isRefund,
  type PaidFrom,
  type Refund,
} from './holding-accounts.ts';
import { ledgerSource, sourceAccountCode } from './payment-source.ts';

export const HOLDERS = { sales: ['customer_advance', 'credit_note'], purchases: ['vendor_credit'] } as const;

/** Tax that was withheld from a payment lies here: what a customer kept back, and what the company kept back itself. */
export const WITHHELD_ACCOUNTS = { sales: '1420', purchases: '2120' } as const;

type Party = Pick<AccountingDocument, 'customerId' | 'customerName'> &
  Partial<Pick<AccountingDocument, 'orderNumber' | 'sourceModule'>>;

/** Stands for a customer until somebody finds out who sent the money. */
export const UNKNOWN_PAYER: Words = ['Unidentified payer', 'Mlipaji asiyejulikana'];

const nameOf = ({ customerName }: Party) => readIn('en', customerName).trim().toLowerCase();

/** A name tells them apart only where a document, such as a hotel guest's, has no customer's id. */
export function isSameParty(one: Party, other: Party): boolean {
  if (one.customerId && other.customerId) return one.customerId === other.customerId;
  return nameOf(one) !== '' && nameOf(one) === nameOf(other);
}

/** A hotel's invoices, and the money that came for a stay, carry its code. */
const isOfSameStay = (holder: Party, document: Party) =>
  document.sourceModule === 'hotel' && Boolean(document.orderNumber) && document.orderNumber === holder.orderNumber;

/**
 * Held money pays only what its own customer or supplier owes, or what is owed for the same stay: a travel agent's deposit
 * is held for the guest. What names nobody is for whoever turns out to own it.
 */
export function mayPayFor(holder: Party, document: Party): boolean {
  const isUnclaimed =
    !holder.customerId && ['', ...UNKNOWN_PAYER.map((name) => name.toLowerCase())].includes(nameOf(holder));
  return isUnclaimed || isSameParty(holder, document) || isOfSameStay(holder, document);
}

/** Neither what an advance or a credit paid, nor tax that the document states itself, is money that came or went. */
export const isMoneyMoved = (payment: PaidFrom & Pick<DocumentPayment, 'isKeptBack'>) =>
  !isFromHeld(payment) && !payment.isKeptBack;

/** A credit's money was received for another document. A deposit's was not. */
export function isFromCredit(payment: PaidFrom): boolean {
  return isFromHeld(payment) && holderOn(accountOf(payment)) !== 'customer_advance';
}

/** What came in for a document, without what a credit paid: that money was received for another one. */
export function receivedAmount({
  paidAmount,
  payments = [],
}: {
  paidAmount?: number | undefined;
  payments?: readonly (PaidFrom & { amount?: number | undefined })[] | undefined;
}): number {
  const credits = payments.filter(isFromCredit);
  return roundMoney(toAmount(paidAmount) - sumBy(credits, ({ amount }) => amount));
}

export interface Drawing<Document> {
  /** The invoice or bill that was paid, or the refund. */
  document: Document;
  isRefund: boolean;
  amount: number;
  day: string;
}

type Holder = Pick<AccountingDocument, 'invoiceId' | 'documentType' | 'referenceNumber' | 'customerId'>;

const mayBeSame = (one: string, other: string) => !one || !other || one === other;

/** A server of its own need not note the holder's id, but it keeps the account and the reference that it was sent. */
function isDrawnFrom(payment: DocumentPayment, document: AccountingDocument, holder: Holder): boolean {
  if (accountOf(payment) !== holdingAccount(holder.documentType)) return false;
  if (payment.advanceId) return payment.advanceId === holder.invoiceId;
  const isNamed =
    payment.paymentReference === holder.referenceNumber && mayBeSame(document.customerId, holder.customerId);
  return isNamed || document.linkedDocumentId === holder.invoiceId;
}

/** What was used or refunded of the money that a document holds. */
export function drawingsOn<Document extends AccountingDocument>(
  holder: Holder,
  documents: readonly Document[],
): Drawing<Document>[] {
  return documents.filter(isInForce).flatMap((document): Drawing<Document>[] => {
    const { payments, issueDate } = document;
    if (isRefund(document)) {
      const amount = document.status === 'paid' ? document.totalAmount : document.paidAmount;
      const isOwn = document.linkedDocumentId === holder.invoiceId && amount > 0;
      return isOwn ? [{ document, isRefund: true, amount, day: payments[0]?.paymentDate || issueDate }] : [];
    }
    return payments
      .filter((payment) => isDrawnFrom(payment, document, holder))
      .map(({ amount, paymentDate }) => ({ document, isRefund: false, amount, day: paymentDate }));
  });
}

export interface HeldMoney<Document> {
  holder: Document;
  /** In the holder's currency: what it ever held, what of that was used or refunded, and what is left. */
  held: number;
  drawn: number;
  left: number;
  /** What of the rest can be given back in cash, and what only as tax that was withheld. */
  inCash: number;
  asTax: number;
  drawings: Drawing<Document>[];
}

/** Tax that the payer kept back: it settles the debt, but never came in cash. */
export const withheldOn = ({ payments = [] }: Partial<Pick<AccountingDocument, 'payments'>>) =>
  sumBy(payments, (payment) => toAmount(payment.withholdingTaxAmount) + toAmount(payment.vatWithheldAmount));

/** The part of it that the document itself states, whatever has been paid. */
export const taxKeptOn = ({ payments = [] }: Partial<Pick<AccountingDocument, 'payments'>>) =>
  withheldOn({ payments: payments.filter(({ isKeptBack }) => isKeptBack) });

/** Whether what counts as paid is such tax alone. */
export const isOnlyWithheld = (document: Pick<AccountingDocument, 'paidAmount' | 'payments'>) =>
  document.paidAmount > 0 && roundMoney(document.paidAmount - withheldOn(document)) <= 0;

type InCurrency = Pick<AccountingDocument, 'currencyCode' | 'exchangeRate'>;

/** From one document's currency to another's, each at its own rate. */
export function restatedFor(to: InCurrency, amount: number, from: InCurrency): number {
  const isSame = currencyOf(from.currencyCode) === currencyOf(to.currencyCode);
  return isSame ? amount : inShillings(amount, from) / inShillings(1, to);
}

/** The side on which a refund took back tax that had been withheld; none where cash moved. */
export function taxSideOf({ accountCode, paymentMethod = '', lines }: Refund): 'sales' | 'purchases' | undefined {
  const codes = [lines?.[0]?.accountCode || accountCode, sourceAccountCode(paymentMethod)];
  return (['sales', 'purchases'] as const).find((side) => codes.includes(WITHHELD_ACCOUNTS[side]));
}

type Paid = InCurrency & Pick<AccountingDocument, 'payments'>;

/** Withheld tax with which these credits have paid other documents. */
function taxUsed(to: InCurrency, credits: readonly { invoiceId: string }[], drawers: readonly Paid[]): number {
  return sumBy(drawers, (drawer) => {
    const own = drawer.payments.filter(({ advanceId }) => credits.some(({ invoiceId }) => invoiceId === advanceId));
    return restatedFor(
      to,
      sumBy(own, ({ taxAmount }) => toAmount(taxAmount)),
      drawer,
    );
  });
}

/**
 * Tax that was withheld from a payment never came in cash, so it does not go back in cash either: it comes off the tax
 * that was withheld, or pays another invoice. In the credited document's currency, from all refunds of its credits and
 * all that was paid from them.
 */
export function refundable(
  credited: InCurrency & Partial<Pick<AccountingDocument, 'payments' | 'paidAmount'>>,
  refunds: readonly (Refund & InCurrency & { totalAmount: number })[],
  credits: readonly { invoiceId: string }[] = [],
  drawers: readonly Paid[] = [],
): { inCash: number; asTax: number } {
  const { payments = [], paidAmount } = credited;
  const fromCredits = sumBy(payments, ({ taxAmount }) => toAmount(taxAmount));
  const withheld = withheldOn({ payments }) + fromCredits - taxUsed(credited, credits, drawers);
  // A server need not list the payments.
  const cash = payments.length > 0 ? sumBy(payments, ({ amount }) => amount) - fromCredits : toAmount(paidAmount);
  const given = (asTax: boolean) =>
    sumBy(refunds, (refund) =>
      Boolean(taxSideOf(refund)) === asTax ? restatedFor(credited, refund.totalAmount, refund) : 0,
    );
  return { inCash: roundMoney(cash - given(false)), asTax: roundMoney(withheld - given(true)) };
}

/** Credits take off the debt in their order, and hold what is then left of them: 300 credited on a paid invoice is 300. */
function heldByCredits<Document extends AccountingDocument>(credits: Document[], credited: Document | undefined) {
  let debt = credited ? Math.max(credited.totalAmount - toAmount(credited.paidAmount), 0) : 0;
  return credits
    .toSorted((first, second) => inOrder(first.createdAt, second.createdAt))
    .map((credit): [Document, number] => {
      const rate = credited ? restatedFor(credited, 1, credit) : 1;
      const used = Math.min(debt, credit.totalAmount * rate);
      debt -= used;
      return [credit, roundMoney(credit.totalAmount - used / rate)];
    });
}

/**
 * What each advance and credit in force holds, told from all the documents of that side: `documents` has the invoices
 * and the refunds too. A server may count what was drawn in `paidAmount` or not; nothing is counted twice.
 */
export function heldMoney<Document extends AccountingDocument>(documents: readonly Document[]): HeldMoney<Document>[] {
  const inForce = documents.filter(isInForce);
  const byId = new Map(inForce.map((document) => [document.invoiceId, document]));
  const drawers = inForce.filter((document) => isRefund(document) || document.payments.some(isFromHeld));
  const advances = inForce.filter(({ documentType }) => documentType === 'customer_advance');
  const credits = inForce.filter(
    ({ documentType }) => documentType === 'credit_note' || documentType === 'vendor_credit',
  );
  const byCredited = Map.groupBy(credits, ({ documentType, linkedDocumentId = '', invoiceId }) => {
    const isOff = byId.get(linkedDocumentId)?.documentType === (documentType === 'credit_note' ? 'invoice' : 'bill');
    return isOff ? linkedDocumentId : invoiceId;
  });
  const refunds = Map.groupBy(drawers.filter(isRefund), ({ linkedDocumentId }) => linkedDocumentId);

  function moneyOn(holder: Document, held: number, credited?: Document, most = { inCash: held, asTax: 0 }) {
    const drawings = drawingsOn(holder, drawers);
    const drawn = roundMoney(
      Math.max(
        sumBy(drawings, ({ amount }) => amount),
        toAmount(holder.paidAmount),
      ),
    );
    const rest = roundMoney(held - drawn);
    const left = rest > NEGLIGIBLE_AMOUNT ? rest : 0;
    const upTo = (amount: number) =>
      Math.max(Math.min(left, roundMoney(restatedFor(holder, amount, credited ?? holder))), 0);
    return { holder, held, drawn, left, inCash: upTo(most.inCash), asTax: upTo(most.asTax), drawings };
  }

  return [
    ...advances.map((advance) => moneyOn(advance, advance.totalAmount)),
    ...[...byCredited].flatMap(([id, own]) => {
      const credited = own[0]?.invoiceId === id ? undefined : byId.get(id);
      const given = own.flatMap(({ invoiceId }) => refunds.get(invoiceId) ?? []);
      const most = credited && refundable(credited, given, own, drawers);
      return heldByCredits(own, credited).map(([credit, held]) => moneyOn(credit, held, credited, most));
    }),
  ];
}

interface Drawn {
  amount: number;
  day?: string | undefined;
}

interface Returned extends Drawn {
  /** The exchange rate of that day, where the money is in another currency. */
  paymentRate?: number | undefined;
}

/** Pays an invoice or a bill out of what is held. */
export function useOfHeld(holder: AccountingDocument, { amount, day }: Drawn): PaymentInput {
  return {
    paidAmount: amount,
    paymentMethod: ledgerSource(holdingAccount(holder.documentType) ?? ''),
    paymentReference: holder.referenceNumber,
    ...(day && { paymentDate: day }),
    ...(holder.currencyCode !== 'TZS' && { exchangeRate: holder.exchangeRate }),
  };
}

/** Gives held money back from the cash or bank account `source`. A supplier's comes into it, so the two change places. */
export function refundOfHeld(
  holder: AccountingDocument,
  source: string,
  { amount, day, paymentRate }: Returned,
): DocumentInput {
  const { invoiceId, referenceNumber, documentType, customerId, customerName, currencyCode, exchangeRate } = holder;
  const held = holdingAccount(documentType) ?? '';
  const comesIn = documentType === 'vendor_credit';
  const accountCode = comesIn ? (sourceAccountCode(source) ?? '') : held;
  return {
    documentType: 'expense',
    status: 'paid',
    linkedDocumentId: invoiceId,
    customerId,
    customerName,
    currencyCode,
    exchangeRate,
    ...(paymentRate && { paymentRate }),
    ...(day && { issueDate: day }),
    accountCode,
    paymentMethod: comesIn ? ledgerSource(held) : source,
    lines: [{ description: `Refund of ${referenceNumber}`, quantity: 1, unitPrice: amount, taxRate: 0, accountCode }],
  };
}
