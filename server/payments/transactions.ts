/*
 * Lists the money that came in, read from invoice payments, customer advances and declined links
 * as one SQL table. listTransactions first finds the places of the matching entries, then
 * transactionReader loads the records at those places and makes rows of them. conditionsOf narrows
 * by search, source and branch for the list, and by branch for the daily sums. Checkout sessions
 * tie a payment to its gateway through the gateway reference, which is stored as the payment's
 * reference.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay, startOfMonth, today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { CheckoutSession, CollectedSum, Transaction } from '#contract/payments/collection.ts';
import { searchWords } from '#contract/search-text.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { asShown, ofPhone, outsideWalls } from '#server/accounting/documents/find-documents.ts';
import { inPayment } from '#server/accounting/documents/find-payments.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { branchesInView, getInScope, listInView, veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { LONG_LIST, LongList, portionsOf } from '#server/platform/long-list.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { anyOf, type Condition, pagingOf } from '#server/platform/store/query.ts';
import { checkoutSessions } from './checkout-sessions.ts';
import { UNKNOWN_PAYER } from './collect-money.ts';

export function invoiceInScope(context: MemberContext, invoiceId: string): AccountingDocument {
  const document = getInScope(context, documents, invoiceId);
  // The store holds other types too, such as customer advances, so the id of one of those is
  // answered as a missing invoice.
  return document.documentType === 'invoice' ? document : refuseAsMissing('invoice');
}

interface Place {
  kind: Transaction['type'];
  /** Of the record, and of the payment in it. */
  position: number;
  /**
   * The index in the invoice's payments. It is 0 for an advance or a declined link, which have one
   * sum each.
   */
  place: number;
}

/**
 * UNION ALL matches columns by position, not by name. A change here must also be made by hand in
 * the checkout part of MONEY_IN, which writes its own columns in this order.
 */
const FIGURES = 'day, document AS position, id, branch_id AS branch, currency, rate';

/** Payments on invoices, money held for want of one, and links that were declined. It takes the company three times. */
const MONEY_IN = `(
  SELECT 'payment' AS kind, place, ${FIGURES}, amount, text FROM payment_figures WHERE tenant_id = ? AND direction = 'in'
  UNION ALL
  SELECT 'advance', 0, ${FIGURES}, total, concat_ws(' ', text, total, ${asShown('total')}) FROM document_figures
    WHERE tenant_id = ? AND type = 'customer_advance' AND status NOT IN ('draft', 'voided')
  UNION ALL
  SELECT 'checkout', 0, date(data ->> '$.updatedAt', '+3 hours'), position, id, ifnull(data ->> '$.branchId', ''),
    '${BASE_CURRENCY}', 1, data ->> '$.amount',
    lower(concat_ws(' ', data ->> '$.gatewayReference', data ->> '$.payerName', data ->> '$.payerPhone', data ->> '$.amount'))
    FROM records
    WHERE collection = '${checkoutSessions.name}' AND tenant_id = ? AND NOT trashed AND data ->> '$.status' = 'failed'
) AS money`;

/**
 * An advance keeps its reference as the order number, while a payment keeps it in the payment at
 * its place. The names kind, place and position are those of the MONEY_IN row around it.
 */
const REFERENCE = `(SELECT CASE kind WHEN 'advance' THEN data ->> '$.orderNumber'
  ELSE data ->> ('$.payments[' || place || '].paymentReference') END FROM records WHERE records.position = money.position)`;

type Query = RequestParts<string>['query'];

/**
 * Each condition is its SQL followed by the values for its question marks. They must stay together
 * and in order, because the callers join the SQL and flatten the values separately.
 */
function conditionsOf(context: MemberContext, { search, source }: Query, sessions: readonly CheckoutSession[]) {
  const branchIds = branchesInView(context);
  // One condition for each word, so all words must match, but each may do so in the entry's text
  // or through the payer's phone.
  const conditions = searchWords(search).map((word) => {
    const ofPayer = ofPhone(context, word).map(([sql, ...ids]): Condition => [
      `position IN (SELECT document FROM document_figures WHERE tenant_id = ? AND ${sql})`,
      context.tenantId,
      ...ids,
    ]);
    return anyOf([...inPayment(word), ...ofPayer]);
  });
  if (search) conditions.push(...outsideWalls(context));
  if (branchIds) conditions.push(['branch IN (SELECT value FROM json_each(?))', JSON.stringify([...branchIds, ''])]);
  if (source === 'gateway' || source === 'manual') {
    const paid = JSON.stringify(sessions.map(({ invoiceId }) => invoiceId));
    const references = JSON.stringify(sessions.map(({ gatewayReference }) => gatewayReference));
    // The ifnull matters for manual entries. A payment without a reference would otherwise compare
    // as NULL, NOT would leave it NULL, and the row would be in neither list.
    const isThrough = `(kind = 'checkout' OR ((kind = 'advance' OR id IN (SELECT value FROM json_each(?)))
      AND ifnull(${REFERENCE}, '') IN (SELECT value FROM json_each(?))))`;
    // The values follow the order of the question marks in isThrough: invoices first, then
    // references.
    conditions.push([source === 'manual' ? `NOT ${isThrough}` : isThrough, paid, references]);
  }
  return conditions;
}

/**
 * The date is that of the last change, as in the checkout part of MONEY_IN. A link collects only
 * the base currency, hence the rate of 1.
 */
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

/**
 * Gives an advance the shape of a payment on an invoice, so that rowOf can treat the two alike.
 */
function advanceIn({
  invoiceId,
  issueDate,
  orderNumber = '',
  totalAmount,
  exchangeRate,
  ...advance
}: AccountingDocument) {
  // The default also decides the account: an advance without a method is shown in the cash
  // account.
  const { paymentMethod = 'cash' } = advance;
  return {
    paymentId: invoiceId,
    paymentDate: issueDate,
    paymentReference: orderNumber,
    amount: totalAmount,
    exchangeRate,
    paymentMethod,
    accountCode: cashAccountFor(paymentMethod),
  };
}

/** Gives the function that reads what lies at some places. */
function transactionReader(context: MemberContext, sessions: readonly CheckoutSession[]) {
  // The three maps are built once and serve every call of the reader, also when a long list is
  // read in portions.
  const sessionOf = new Map(sessions.map((session) => [session.gatewayReference, session]));
  const phoneOf = new Map(customers.list(context).map(({ customerId, phone }) => [customerId, phone]));
  const accountNames = new Map(accounts.list(context).map(({ accountCode, name }) => [accountCode, name]));

  function rowOf(document: AccountingDocument, { kind, place }: Place): Transaction | undefined {
    const money = kind === 'advance' ? advanceIn(document) : document.payments[place];
    // No payment lies at that place, so the entry gives no row.
    if (!money) return undefined;
    const session = sessionOf.get(money.paymentReference);
    // The phone is the first that is not empty: the one given with the link, then the document's,
    // then the customer's in the party books.
    return {
      type: kind,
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
      invoiceId: kind === 'payment' ? document.invoiceId : undefined,
      documentNumber: document.referenceNumber,
      accountName: accountNames.get(money.accountCode),
    };
  }

  return (places: readonly Place[]): Transaction[] => {
    // In json_each the key is the index in the places asked for. It brings each record back to its
    // place, also when several payments lie in one invoice and its record comes more than once.
    const found = context.db
      .all<{ key: number; data: string }>(
        'SELECT key, data FROM json_each(?) AS shown JOIN records ON position = shown.value ORDER BY key',
        JSON.stringify(places.map(({ position }) => position)),
      )
      .flatMap(({ key, data }) => (places[key] ? [{ key, at: places[key], data }] : []));
    const links = found.filter(({ at }) => at.kind === 'checkout');
    const paid = found.filter(({ at }) => at.kind !== 'checkout');
    // The result is read by index next to paid, so the two lists must stay in step.
    const shown = veiled(
      context,
      documents,
      paid.map(({ data }): Stored<AccountingDocument> => JSON.parse(data)),
    );
    const rows = [
      ...links.map(({ key, data }) => ({ key, row: declined(JSON.parse(data)) })),
      ...paid.map(({ key, at }, index) => ({ key, row: shown[index] && rowOf(shown[index], at) })),
    ];
    // Links and documents were handled apart, so the key restores the order that the query gave.
    return rows.toSorted((first, second) => first.key - second.key).flatMap(({ row }) => row ?? []);
  };
}

/** Read from the books, so that a payment recorded or deleted in accounting shows here as it does there. Latest first. */
export function listTransactions(context: MemberContext, query: Query) {
  const { tenantId, db } = context;
  const sessions = listInView(context, checkoutSessions);
  const conditions = conditionsOf(context, query, sessions);
  // TRUE keeps the WHERE clause valid when there are no conditions.
  const matching = `FROM ${MONEY_IN} WHERE ${['TRUE', ...conditions.map(([sql]) => sql)].join(' AND ')}`;
  // MONEY_IN takes the tenant three times and stands before the conditions, so its values go
  // first.
  const values = [tenantId, tenantId, tenantId, ...conditions.flatMap(([, ...own]) => own)];
  // An absent, zero or unreadable limit asks for everything; the offset is then ignored. SQLite
  // reads LIMIT -1 as no limit.
  const { limit, offset } = Number(query.limit) > 0 ? pagingOf(query) : { limit: -1, offset: 0 };
  const places = db.all<Place>(
    `SELECT kind, position, place ${matching} ORDER BY day DESC, position DESC, place DESC LIMIT ? OFFSET ?`,
    ...values,
    limit,
    offset,
  );
  const read = transactionReader(context, sessions);
  if (limit < 0 && places.length > LONG_LIST)
    return new LongList('transactions', portionsOf(places, read), { total: places.length });
  // A full list is its own count. A page needs a second query with the same conditions and values,
  // without the limit.
  const total =
    limit < 0
      ? places.length
      : (db.first<{ count: number }>(`SELECT count(*) AS count ${matching}`, ...values)?.count ?? 0);
  return { transactions: read(places), total, offset };
}

/** What came in on each day of this month. */
export function collectedByDay(context: MemberContext): CollectedSum[] {
  // With no search and no source the branch condition is the only one that can come back, so the
  // first is taken. A new condition that is always added in conditionsOf would have to be handled
  // here too.
  const [inView, ...branches] = conditionsOf(context, {}, [])[0] ?? ['TRUE'];
  const { tenantId } = context;
  // Days are also split by currency and rate, so amounts in different money are never added up.
  // The start of the month fills the mark after the three tenants, and the branch values come
  // last.
  return context.db.all<CollectedSum>(
    `SELECT day AS date, currency AS currencyCode, rate AS exchangeRate, total(amount) AS amount, 'completed' AS status
     FROM ${MONEY_IN} WHERE kind <> 'checkout' AND day >= ? AND ${inView} GROUP BY day, currency, rate`,
    tenantId,
    tenantId,
    tenantId,
    startOfMonth(today()),
    ...branches,
  );
}
