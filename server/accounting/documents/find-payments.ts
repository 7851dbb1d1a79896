/*
 * Keeps two tables of figures drawn from the payments inside documents, and answers lists of
 * payments out of them. `findPayments` turns a query into SQL tests with their values, which pick
 * rows from the table of payments or from that of withheld tax. Those rows become sums, or else
 * places, each a document's position and an index among its payments. `paymentsAt` then reads the
 * documents at those places, so the tables hold only what is filtered, sorted or summed.
 */
import { isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, PaymentRow } from '#contract/accounting/document.ts';
import { DOCUMENTS_OF, type LedgerSide } from '#contract/accounting/open-items.ts';
import type { ListedPayment, PaymentOrder } from '#contract/accounting/payment-requests.ts';
import { roundMoney } from '#contract/money.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { beginsWord, searchWords } from '#contract/search-text.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { veiled } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { LONG_LIST, LongList, portionsOf } from '#server/platform/long-list.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { defineTables, type SqlValue } from '#server/platform/store/database.ts';
import { anyOf, type Condition, pagingOf, spelledIn } from '#server/platform/store/query.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';
import { documents } from './document-store.ts';
import { asShown, outsideWalls } from './find-documents.ts';
import { HELD_ACCOUNTS, withoutRefunds } from './open-documents.ts';

const WAY_PAID = ['paymentMethod', 'accountCode', 'paymentReference'].map((name) => `payment.value ->> '$.${name}'`);

const isTaken = (record: string) => `${record}.data ->> '$.status' NOT IN ('draft', 'voided')`;

const AMOUNT = `payment.value ->> 'amount'`;
/**
 * The order counts: `withheld_figures` takes the first as `tax` and the second as `vat`. A figure
 * that is missing reads as 0, so it fails the `> 0` test there.
 */
const WITHHELD = ['withholdingTaxAmount', 'vatWithheldAmount'].map((name) => `ifnull(payment.value ->> '${name}', 0)`);

const PAYMENTS = {
  of: documents,
  key: 'tenant_id, direction, day, document, place',
  // Gives a row for each payment, with `payment.key` as its index in the array. That index is
  // stored as `place`, by which `paymentsAt` finds the payment again.
  each: (record: string) => `json_each(${record}.data, '$.payments') AS payment`,
};

/**
 * The columns that both tables share, each declaration with the expression that fills it. Any type
 * but an invoice counts as `out`. A payment without a date gets the day '', which passes an end
 * bound but fails a start bound.
 */
function figuresOf(record: string): Record<string, string> {
  const field = (name: keyof AccountingDocument) => `${record}.data ->> '$.${name}'`;
  return {
    'direction TEXT NOT NULL': `CASE ${field('documentType')} WHEN 'invoice' THEN 'in' ELSE 'out' END`,
    'day TEXT NOT NULL': `ifnull(payment.value ->> 'paymentDate', '')`,
    'place INTEGER NOT NULL': 'payment.key',
    'id TEXT NOT NULL': `${record}.id`,
    'type TEXT NOT NULL': field('documentType'),
    'branch_id TEXT NOT NULL': `ifnull(${field('branchId')}, '')`,
    currency: field('currencyCode'),
    rate: `payment.value ->> 'exchangeRate'`,
    amount: AMOUNT,
  };
}

/**
 * Payments lie inside their documents. This keeps them in the order of their days, but for what was taken from money that
 * is held, or stated as kept back.
 */
defineRecordFigures({
  ...PAYMENTS,
  table: 'payment_figures',
  // The account decides, or the method where the account is missing or empty. With neither, '' is
  // tested, since NULL would make the whole test fail. The kept-back flag must be absent or null,
  // as a stored `false` would read as 0.
  only: (record) => `${isTaken(record)}
    AND coalesce(nullif(payment.value ->> 'accountCode', ''), payment.value ->> 'paymentMethod', '') NOT IN ${HELD_ACCOUNTS}
    AND payment.value ->> 'isKeptBack' IS NULL`,
  figures: (record) => {
    const field = (name: keyof AccountingDocument) => `${record}.data ->> '$.${name}'`;
    // What a search can find. `concat_ws` passes over NULLs, so a missing reference doesn't blank
    // the whole text, and the amount goes in twice, as stored and as `asShown` writes it.
    const shown = [field('referenceNumber'), field('customerName'), `payment.value ->> 'paymentDate'`, ...WAY_PAID];
    return {
      ...figuresOf(record),
      'number TEXT NOT NULL': `ifnull(${field('referenceNumber')}, '')`,
      'text TEXT NOT NULL': `lower(concat_ws(' ', ${[...shown, AMOUNT, asShown(AMOUNT)].join(', ')}))`,
    };
  },
});

/** Those from which tax was withheld, whatever paid them. Their documents' rates count. */
defineRecordFigures({
  ...PAYMENTS,
  table: 'withheld_figures',
  only: (record) => `${isTaken(record)} AND (${WITHHELD.map((amount) => `${amount} > 0`).join(' OR ')})`,
  figures: (record) => ({
    ...figuresOf(record),
    rate: `${record}.data ->> '$.exchangeRate'`,
    tax: WITHHELD[0] ?? '',
    vat: WITHHELD[1] ?? '',
  }),
});

// An earlier version kept the order alone.
defineTables(`
  DROP TRIGGER IF EXISTS payment_order_with_document;
  DROP TRIGGER IF EXISTS payment_order_of_changed_document;
  DROP TRIGGER IF EXISTS payment_order_without_document;
  DROP TABLE IF EXISTS payment_order`);

/** A word of a search in the `text` of a payment, which holds its method in English only. */
export function inPayment(word: string[]): Condition[] {
  const named = Object.entries(PAID_BY).filter(([, [, swahili]]) => beginsWord(swahili, word));
  // Turns a key such as `bankTransfer` into `bank_transfer`, to be looked for among the ways paid
  // in the text.
  const codes = named.map(([method]) => method.replaceAll(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`));
  return [...spelledIn('text', word), ...codes.map((code): Condition => ['instr(text, ?)', code])];
}

type Conditions = Record<string, SqlValue | undefined>;

const [SINCE, UNTIL] = ['day >= ?', 'day <= ?'];

/**
 * `sortBy` reaches the SQL only as a key of this table, so its own text never becomes part of the
 * statement.
 */
const ORDERS: Record<PaymentOrder, string> = {
  paymentDate: 'day',
  amount: 'amount',
  referenceNumber: 'number COLLATE NOCASE',
};

const isOrder = (text = ''): text is PaymentOrder => Object.hasOwn(ORDERS, text);

interface PaymentPlace {
  /**
   * The document's `position` in `records`, not its id.
   */
  document: number;
  /** Among the document's payments. */
  place: number;
}

function paymentsAt(context: MemberContext, places: readonly PaymentPlace[]): PaymentRow[] {
  // `key` is the index in `places`, so ordering by it keeps the order asked for. The join drops a
  // document that is gone, which is why rows carry `key` instead of being counted.
  const found = context.db.all<{ key: number; data: string }>(
    'SELECT key, data FROM json_each(?) AS shown JOIN records ON position = shown.value ORDER BY key',
    JSON.stringify(places.map(({ document }) => document)),
  );
  const paid = veiled(
    context,
    documents,
    found.map(({ data }): Stored<AccountingDocument> => JSON.parse(data)),
  );
  const accountNames = new Map(accounts.list(context).map(({ accountCode, name }) => [accountCode, name]));
  return found.flatMap(({ key }, index): PaymentRow[] => {
    const document = paid[index];
    // Documents line up with `found` by index, but places are reached through `key`. A payment
    // that isn't there gives no row.
    const payment = document?.payments[places[key]?.place ?? -1];
    if (!payment) return [];
    const { invoiceId, documentType, status, referenceNumber, customerId, customerName, currencyCode } = document;
    const accountName = accountNames.get(payment.accountCode) ?? '';
    const of = { invoiceId, documentType, documentStatus: status, referenceNumber, customerId, customerName };
    return [{ ...payment, ...of, currencyCode, documentRate: document.exchangeRate, accountName }];
  });
}

/** Sums that look like payments. An invoice that is paid twice in a month counts once. */
function monthsOf({ db }: MemberContext, matching: string, values: SqlValue[]): ListedPayment[] {
  // `is_first` marks one payment of a document in a month: an invoice paid three times in May adds
  // three amounts but a count of 1. The window spans currencies and rates, so with two rates only
  // one of the groups counts it. Amounts of zero or less are gone before the marking.
  const months = db.all<{ month: string; currencyCode: string; exchangeRate: number; amount: number; count: number }>(
    `SELECT month, currency AS currencyCode, rate AS exchangeRate, total(amount) AS amount, sum(is_first) AS count
     FROM (SELECT substr(day, 1, 7) AS month, currency, rate, amount,
       row_number() OVER (PARTITION BY document, substr(day, 1, 7)) = 1 AS is_first ${matching} AND amount > 0)
     GROUP BY month, currency, rate`,
    ...values,
  );
  return months.map(({ month, amount, count, ...money }, place) => ({
    ...money,
    invoiceId: `sum-${place}`,
    paymentDate: `${month}-01`,
    amount: roundMoney(amount),
    summedCount: count,
  }));
}

/** Sums that look like payments, one for each currency and rate. */
function ratesOf({ db }: MemberContext, matching: string, values: SqlValue[], isWithheld: boolean): ListedPayment[] {
  const [tax, vat] = isWithheld ? ['total(tax)', 'total(vat)'] : [0, 0];
  const sums = db.all<Omit<ListedPayment, 'invoiceId' | 'paymentDate'>>(
    `SELECT currency AS currencyCode, rate AS exchangeRate, rate AS documentRate, total(amount) AS amount,
       ${tax} AS withholdingTaxAmount, ${vat} AS vatWithheldAmount, count(*) AS summedCount
     ${matching} GROUP BY currency, rate`,
    ...values,
  );
  return sums.map((sum, place) => ({ ...sum, invoiceId: `sum-${place}`, paymentDate: '' }));
}

/** On documents of one side; on their credits only tax can have been withheld. */
function ofSide(context: MemberContext, side: LedgerSide, isWithheld: boolean): Condition[] {
  const types = DOCUMENTS_OF[side].filter((type) => isWithheld || isPayable(type));
  // Each row has one of these two directions, so the test removes none. It names the column
  // between tenant and day in the key, which lets SQLite use the key for the day bounds.
  return [
    [`direction IN ('in', 'out') AND type IN (SELECT value FROM json_each(?))`, JSON.stringify(types)],
    ...(side === 'purchases' ? [withoutRefunds(context)] : []),
  ];
}

/** Payments with their documents, latest first unless asked otherwise. */
export function findPayments(context: MemberContext, query: RequestParts<string>['query']) {
  const { direction, side, search, limit, sortBy } = query;
  const { from, to, branchIds } = reportScope(context, query);
  const isWithheld = Boolean(query.withheld);
  const isOfSide = side === 'sales' || side === 'purchases';
  // A side takes the place of a direction. The '' added to the branches keeps documents that have
  // no branch in view.
  const conditions: Conditions = {
    'tenant_id = ?': context.tenantId,
    'direction = ?': (!isOfSide && direction) || undefined,
    [SINCE]: from,
    [UNTIL]: to,
    'branch_id IN (SELECT value FROM json_each(?))': branchIds && JSON.stringify([...branchIds, '']),
  };
  const closed = search ? outsideWalls(context) : [];
  const wanted = [
    ...Object.entries(conditions).filter((entry): entry is [string, SqlValue] => entry[1] !== undefined),
    ...(isOfSide ? ofSide(context, side, isWithheld) : []),
    ...searchWords(search).map((word) => anyOf(inPayment(word))),
  ];
  // Tests and values are flattened in the same order, so each `?` meets its own value.
  const selected = (tests: (readonly [string, ...SqlValue[]])[]) => ({
    matching: `FROM ${isWithheld ? 'withheld_figures' : 'payment_figures'} WHERE ${tests.map(([condition]) => condition).join(' AND ')}`,
    values: tests.flatMap(([, ...own]) => own),
  });
  const count = (tests: (readonly [string, ...SqlValue[]])[]) => {
    const { matching, values } = selected(tests);
    return context.db.first<{ count: number }>(`SELECT count(*) AS count ${matching}`, ...values)?.count ?? 0;
  };
  const { matching, values } = selected([...wanted, ...closed]);
  if (query.summed === 'rate') return { payments: ratesOf(context, matching, values, isWithheld) };
  if (query.summed === 'month') return { payments: monthsOf(context, matching, values) };
  // Document and place settle ties, so the order is the same for each page and no payment is
  // repeated or skipped between two.
  const latest = 'day DESC, document DESC, place DESC';
  const order = isOrder(sortBy) ? `${ORDERS[sortBy]} ${query.descending ? 'DESC' : 'ASC'}, ${latest}` : latest;
  // A limit that is missing, zero or not a number becomes -1, which SQLite reads as no limit.
  const paging = Number(limit) > 0 ? pagingOf(query, { most: Infinity }) : { limit: -1, offset: 0 };

  const found = context.db.all<PaymentPlace>(
    `SELECT document, place ${matching} ORDER BY ${order} LIMIT ? OFFSET ?`,
    ...values,
    paging.limit,
    paging.offset,
  );
  const total = paging.limit < 0 ? found.length : count([...wanted, ...closed]);
  const read = (some: readonly PaymentPlace[]) => paymentsAt(context, some);
  // So far only places are in memory; `read` is handed on with them instead of loading every
  // document here.
  if (paging.limit < 0 && total > LONG_LIST) return new LongList('payments', portionsOf(found, read), { total });
  const payments = read(found);
  if (!query.offset) return { payments, total };
  // Counts what the day bounds hide: with 40 payments inside them and 100 on all days,
  // `outside.count` is 60. Without a bound the two lists are equally long and nothing is counted.
  const everyDay = wanted.filter(([test]) => test !== SINCE && test !== UNTIL);
  const outside = !search && everyDay.length < wanted.length ? { count: count(everyDay) - total } : undefined;
  return { payments, total, offset: Number(query.offset), outside };
}
