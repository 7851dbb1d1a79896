/*
 * Turns the query of a document list into conditions for the store and reads the documents that
 * match. selectionOf gathers the conditions from the smaller builders, and both findDocuments and
 * findInPortions read by it, so a page and a portioned read select alike. A condition is a piece
 * of SQL followed by its values, whose order must match the question marks in the text. What is
 * filtered on stands partly in the JSON of the records and partly in tables of figures that know a
 * document by its position. outsidePeriod needs the count inside the period, so it comes after the
 * page.
 */
import { COST_KINDS } from '#contract/accounting/cost-kinds.ts';
import {
  type DocumentOrder,
  type DocumentQuery,
  IN_FORCE,
  LISTED_BUT_VOIDED,
} from '#contract/accounting/document-requests.ts';
import { currentStatus, isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { heldMoney } from '#contract/accounting/held-money.ts';
import { DOCUMENTS_OF, type LedgerSide } from '#contract/accounting/open-items.ts';
import { bareNumber, LOOSE_SIGNS } from '#contract/accounting/supplier-number.ts';
import { today } from '#contract/calendar-day.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import { inShillings, sumBy } from '#contract/money.ts';
import type { OutsidePeriod } from '#contract/requests.ts';
import { beginsWord, holdsWords, plainLetters, searchableText, searchWords } from '#contract/search-text.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { closedRecords } from '#server/ledger/walls.ts';
import { inView, pageInView, portionsInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import type { RequestParts } from '#server/platform/route.ts';
import type { Stored, Where } from '#server/platform/store/collection.ts';
import { anyOf, type Condition, type Page, pagingOf, spelledIn } from '#server/platform/store/query.ts';
import { customers } from '../parties/party-books.ts';
import { IS_TRADE } from './document-figures.ts';
import { documents } from './document-store.ts';
import { inFiscalState } from './fiscal-invoices.ts';
import { HAS_COSTS } from './item-sums.ts';
import { creditedBy, creditsOn } from './keep-books.ts';
import { IS_OPEN, REFUND } from './open-documents.ts';
import { ACCOUNT_CODE, onAccount } from './purchase-sums.ts';
import { boughtOnly } from './purchases.ts';

/**
 * The name goes into the SQL as it is, so it must be a key known in the code and not text from a
 * request.
 */
const field = (name: keyof AccountingDocument) => `json_extract(data, '$.${name}')`;

/** What `currentStatus` and `shownStatus` answer, as the database can work it out, but for settled credits. It takes the day once. */
const CURRENT_STATUS = `CASE
  WHEN ${field('documentType')} NOT IN ('invoice', 'bill', 'expense') OR ${field('status')} IN ('draft', 'voided')
    THEN ${field('status')}
  WHEN ${field('outstandingAmount')} <= 0 AND ${field('creditedAmount')} > 0
    AND ${field('creditedAmount')} >= ${field('totalAmount')} THEN 'credited'
  WHEN ${field('outstandingAmount')} <= 0 THEN 'paid'
  WHEN ${field('paidAmount')} > 0
    AND EXISTS (SELECT 1 FROM json_each(data, '$.payments') AS payment WHERE payment.value ->> 'amount' > 0)
    THEN 'partially_paid'
  WHEN ${field('documentType')} <> 'expense' AND ${field('dueDate')} > '' AND ${field('dueDate')} < ? THEN 'overdue'
  ELSE CASE ${field('documentType')} WHEN 'invoice' THEN 'sent' WHEN 'bill' THEN 'received' ELSE 'approved' END
END`;

/**
 * Three of the values are no plain status: one leaves out what is voided but keeps drafts, one
 * keeps what is in force, and 'overdue' reaches further than the status of that name.
 */
function withStatus(status: string | undefined): Condition[] {
  if (!status) return [];
  if (status === LISTED_BUT_VOIDED) return [[`${field('status')} <> 'voided'`]];
  if (status === IN_FORCE) return [[`${field('status')} NOT IN ('draft', 'voided', 'cancelled')`]];
  // The day comes before the status, because the question mark inside CURRENT_STATUS stands before
  // the one that is compared.
  if (status !== 'overdue') return [[`${CURRENT_STATUS} = ?`, today(), status]];
  // What `isLate` says: a part may have been paid.
  const isPartLate = `${CURRENT_STATUS} = 'partially_paid' AND ${field('documentType')} <> 'expense'
    AND ${field('dueDate')} > '' AND ${field('dueDate')} < ?`;
  // CURRENT_STATUS tests for part payment before lateness, so an invoice of 100 with 40 paid
  // answers 'partially_paid' even after its due date; the second half brings it in. The day is
  // given three times: once for each CURRENT_STATUS and once for the due date compared directly.
  return [[`(${CURRENT_STATUS} = 'overdue' OR (${isPartLate}))`, today(), today(), today()]];
}

/**
 * These types are also searched by the number of the linked document. That number is looked up in
 * the records, which is why readsIndex refuses them when there is a search.
 */
const FOLLOWS_INVOICE = new Set(['credit_note', 'delivery_note', 'packing_slip']);

/**
 * Takes the word, already in lower case, since just the stored number is lowered here. The link is
 * followed within the same collection and tenant.
 */
const LINKED_NUMBER = `EXISTS (SELECT 1 FROM records AS linked
  WHERE linked.collection = records.collection AND linked.tenant_id = records.tenant_id
    AND linked.id = json_extract(records.data, '$.linkedDocumentId')
    AND instr(lower(json_extract(linked.data, '$.referenceNumber')), ?))`;

/** Takes the accounts, the word and the kinds of cost that it names. */
const CATEGORY = `EXISTS (SELECT 1 FROM json_each(data, '$.lines') AS line
  WHERE ${ACCOUNT_CODE} IN (SELECT value FROM json_each(?)) OR instr(lower(line.value ->> 'category'), ?)
    OR lower(trim(line.value ->> 'category')) IN (SELECT value FROM json_each(?)))`;

/** With the number of the invoice that it follows, so that a list of notes need not read the invoices. */
export function withLinkedNumber(context: TenantContext, document: AccountingDocument): AccountingDocument {
  const { documentType, linkedDocumentId } = document;
  if (!FOLLOWS_INVOICE.has(documentType)) return document;
  // A link that leads nowhere gives an empty reference instead of failing.
  return { ...document, linkedReference: documents.find(context, linkedDocumentId)?.referenceNumber ?? '' };
}

/** Whether a credit still holds anything that can be used or given back. */
export function withWhatIsLeft(context: TenantContext, document: AccountingDocument): AccountingDocument {
  // Drafts, voided documents and those that credit nothing pass through without an isSettled mark.
  const credited = isInForce(document) && creditedBy(context, document);
  if (!credited) return document;
  // Money is held only where payments and credits exceed the price. With a total of 100, 60 paid
  // and 40 credited, nothing is left over and the credit is settled; with 100 paid and 40
  // credited, heldMoney has to share out what remains.
  const isOwed = credited.paidAmount + credited.creditedAmount <= credited.totalAmount;
  const held = isOwed ? [] : heldMoney([credited, ...creditsOn(context, credited)]);
  // A credit that is not among the holders has nothing left, hence 0 and settled.
  const left = held.find(({ holder }) => holder.invoiceId === document.invoiceId)?.left ?? 0;
  return { ...document, isSettled: left === 0 };
}

/** Lists show whole shillings, which may be rounded. */
export const asShown = (amount: string) => `CAST(round(${amount}) AS INTEGER)`;

/** Customers are found by their phone numbers, however these are written. */
export function ofPhone(context: TenantContext, [digits = '']: readonly string[]): Condition[] {
  // Fewer than five digits, or anything but digits, adds no condition, so a short number is not
  // looked for in phone numbers.
  if (!/^\d{5,}$/.test(digits)) return [];
  const found = customers.list(context).filter(({ phone = '' }) => searchableText(phone).includes(digits));
  return [
    ['customer_id IN (SELECT value FROM json_each(?))', JSON.stringify(found.map(({ customerId }) => customerId))],
  ];
}

/** Finds each word in the texts, in the sum as it is shown, or in the phone number of whoever the document is for. */
function withText(context: MemberContext, { search, documentType = '' }: Query): Condition[] {
  // Each word gives one condition, and the conditions must hold together; within a word any one of
  // the tests is enough. Two words may thus be found in different places of the same document.
  return searchWords(search).map((spellings) => {
    const [plain = '', typed = plain] = [spellings[0], spellings.at(-1)];
    const tests = spelledIn('text', spellings);
    // A sum is found both as stored and as rounded: 1234.56 is shown as 1235, and either 1234 or
    // 1235 finds it.
    if (/^\d+(\.\d+)?$/.test(plain)) tests.push([`instr(concat_ws(' ', total, ${asShown('total')}), ?)`, plain]);
    const [inFigures, ...values] = anyOf([...tests, ...ofPhone(context, spellings)]);
    // The tests so far read columns of document_figures and belong inside this subquery. Those
    // added below read the records themselves, so they stand beside it. The company comes first
    // among the values because its question mark does.
    const found = `position IN (SELECT document FROM document_figures WHERE tenant_id = ? AND ${inFigures})`;
    const conditions: Condition[] = [[found, context.tenantId, ...values]];
    if (FOLLOWS_INVOICE.has(documentType)) conditions.push([LINKED_NUMBER, typed]);
    if (documentType === 'expense') {
      // A word can name an account or a kind of cost in either language: it is looked for among
      // the words of the English name, or at the beginning of a word in the Swahili one.
      const isMeant = (english: string, swahili: string) =>
        holdsWords(plainLetters(english), [spellings]) || beginsWord(swahili, spellings);
      const named = accounts.list(context).filter(({ name }) => isMeant(name, swahiliAccountName(name)));
      const kinds = Object.entries(COST_KINDS).filter(([, names]) => isMeant(...names));
      const [codes, stored] = [named.map(({ accountCode }) => accountCode), kinds.map(([kind]) => kind)];
      // The values follow the order in CATEGORY: account codes, the word as typed, then the kinds.
      // An empty list of codes or kinds matches no line, so the typed word can still decide.
      conditions.push([CATEGORY, JSON.stringify(codes), typed, JSON.stringify(stored)]);
    }
    return anyOf(conditions);
  });
}

/** Nothing may be found by what a wall hides: whose a document is, or what it was for. */
export function outsideWalls(context: TenantContext): Condition[] {
  const closed = [...closedRecords(context)];
  // The ids travel as one JSON value, so the SQL has a single question mark however many records
  // are closed.
  return closed.length === 0 ? [] : [['id NOT IN (SELECT value FROM json_each(?))', JSON.stringify(closed)]];
}

/** Takes the company and the customer twice. */
const OF_CUSTOMER = `position IN (
  SELECT document FROM document_figures WHERE tenant_id = ? AND (customer_id = ?
    OR (customer_id = '' AND lower(trim(customer_name)) IN (
      SELECT lower(trim(customer_name)) FROM document_figures WHERE tenant_id = ? AND customer_id = ?))))`;

/** Takes the company. */
const IS_TRADED = `position NOT IN (SELECT document FROM document_figures WHERE tenant_id = ? AND NOT ${IS_TRADE})`;

/** Takes the company and the days. */
const paidIn = (table: 'payment_figures' | 'withheld_figures') =>
  `SELECT document FROM ${table} WHERE tenant_id = ? AND direction IN ('in', 'out') AND day BETWEEN ? AND ?`;

/** Documents that are known by their places. */
function placedIn(context: MemberContext, query: Query): Condition[] {
  const { customerId, open, fiscal, traded, costing, paidStart, paidEnd, withheld } = query;
  const { tenantId } = context;
  const placed: Condition[] = [
    ...(open ? [[IS_OPEN, tenantId] satisfies Condition] : []),
    ...(customerId ? [[OF_CUSTOMER, tenantId, customerId, tenantId, customerId] satisfies Condition] : []),
    ...(fiscal ? [inFiscalState(context, fiscal)] : []),
    ...(traded ? [[IS_TRADED, tenantId] satisfies Condition] : []),
    ...(costing ? [[HAS_COSTS, tenantId] satisfies Condition] : []),
  ];
  // Either end of the payment days may be given alone; the missing one is filled in below.
  if (!paidStart && !paidEnd) return placed;
  const { from = '', to = ALL_TIME.end } = reportScope(context, { periodStart: paidStart, periodEnd: paidEnd });
  // Withheld tax has its own table, and here open documents are not let in as they are below.
  if (withheld) return [...placed, [`position IN (${paidIn('withheld_figures')})`, tenantId, from, to]];
  // What was paid out of held money, or kept back as tax, has no place in the order of payments.
  const isPaid = `(position IN (${paidIn('payment_figures')}) OR ${IS_OPEN})`;
  // The last company id belongs to IS_OPEN, which follows the subquery with its company and two
  // days.
  return [...placed, [isPaid, tenantId, from, to, tenantId]];
}

/**
 * Wraps the field in one replace for each loose sign, the result of one being the input of the
 * next, so a number is compared without them.
 */
const BARE_NUMBER = LOOSE_SIGNS.reduce((sql, sign) => `replace(${sql}, '${sign}', '')`, field('referenceNumber'));

/**
 * These conditions look into the records. readsIndex calls this too, just to learn whether there
 * are any, so a filter added here also changes how the list is read.
 */
function marked({ ofProcess, referenceNumber, accountCode }: Query): Condition[] {
  // The bare number is compared as a whole, whatever its case; when nothing is left of it, no
  // condition is added.
  const number = bareNumber(referenceNumber);
  return [
    ...(ofProcess ? [[`${field('crushingProcessId')} > ''`] satisfies Condition] : []),
    ...(number ? [[`lower(${BARE_NUMBER}) = lower(?)`, number] satisfies Condition] : []),
    ...(accountCode ? [onAccount(accountCode)] : []),
  ];
}

/**
 * What outsidePeriod needs to judge a document and add it up, without its lines. A test added
 * there that reads another field needs that field here as well.
 */
const OWED_FIELDS = [
  'invoiceId',
  'documentType',
  'branchId',
  'status',
  'issueDate',
  'dueDate',
  'outstandingAmount',
  'payments',
  'currencyCode',
  'exchangeRate',
  'deletedAt',
] as const;

/**
 * Values are text or absent, so '0' counts as given wherever the code tests for presence: offset=0
 * is an offset. The limit is the one that is turned into a number before it is tested.
 */
type Query = RequestParts<string>['query'] & Partial<Record<keyof DocumentQuery, string>>;

/**
 * The fields that a list may be sorted by. Another sortBy falls back to the issue date, latest
 * first, and `descending` is then ignored.
 */
const ORDERS: DocumentOrder[] = [
  'referenceNumber',
  'customerName',
  'issueDate',
  'dueDate',
  'totalAmount',
  'paidAmount',
  'outstandingAmount',
];

function typesOf({ documentType, side }: Query) {
  // Estimates and quotations are one list: asking for either finds both.
  if (documentType === 'estimate' || documentType === 'quotation') return { in: ['estimate', 'quotation'] };
  // A type that is named wins over the side; with neither, documents of whatever type are wanted.
  if (documentType || !side) return documentType || undefined;
  // A side other than the two known ones stands for both together.
  const sides: LedgerSide[] = side === 'sales' || side === 'purchases' ? [side] : ['sales', 'purchases'];
  return { in: sides.flatMap((each) => DOCUMENTS_OF[each]) };
}

/**
 * An empty text in the query becomes undefined, so it does not look for documents whose field is
 * empty.
 */
function whereOf(query: Query) {
  const { customerId, linkedDocumentId, convertedFromQuoteId } = query;
  return {
    documentType: typesOf(query),
    customerId: customerId || undefined,
    linkedDocumentId: linkedDocumentId || undefined,
    convertedFromQuoteId: convertedFromQuoteId || undefined,
  } as Where<AccountingDocument>;
}

/**
 * Purchases and the marks stand in the records, which rules the index out. A search allows it
 * 'once' if the type is named and its words are not sought in the records: so for invoices, but
 * not for expenses or credit notes.
 */
function readsIndex(query: Query): boolean | 'once' {
  const { search, documentType = '' } = query;
  if (query.purchases || marked(query).length > 0) return false;
  if (!search) return true;
  // What is linked, and a category, stand in the records.
  return documentType !== '' && documentType !== 'expense' && !FOLLOWS_INVOICE.has(documentType) && 'once';
}

/** Latest first, unless asked otherwise. `onlyIds` are those that the member may read at all. */
function selectionOf(context: MemberContext, query: Query, onlyIds: string[] | undefined) {
  const { customerId, search, branchId } = query;
  const { from, to } = reportScope(context, query);
  const orderBy = ORDERS.find((order) => order === query.sortBy);
  // An empty `onlyIds` still adds its condition and then nothing is found, while undefined sets no
  // limit. Walls matter here when the query has a search or a customer, since a match would then
  // tell something about a closed document.
  const conditions = [
    ...placedIn(context, query),
    ...withStatus(query.status),
    ...marked(query),
    ...(query.purchases ? boughtOnly(context) : []),
    ...(query.refunds ? [[`NOT (${REFUND})`] satisfies Condition] : []),
    ...withText(context, query),
    ...(search || customerId ? outsideWalls(context) : []),
    ...(onlyIds ? [['id IN (SELECT value FROM json_each(?))', JSON.stringify(onlyIds)] satisfies Condition] : []),
  ];
  // customerId must be cleared after whereOf is spread. Left in, it would demand the exact id and
  // lose the documents that OF_CUSTOMER finds by name alone.
  return {
    // The customer is known by place: no record need be looked through.
    where: { ...whereOf(query), customerId: undefined, issueDate: { from, to } },
    options: {
      branchId,
      conditions,
      readsIndex: readsIndex(query),
      orderBy: orderBy ?? 'issueDate',
      descending: orderBy ? Boolean(query.descending) : true,
    },
  };
}

/**
 * Without a limit above 0 the whole list comes back as a single page. The store sorts and cuts the
 * page, except when customer names decide the order and some records are closed to the member.
 */
export function findDocuments(
  context: MemberContext,
  query: Query,
  onlyIds: string[] | undefined,
): Page<Stored<AccountingDocument>> {
  const { where, options } = selectionOf(context, query, onlyIds);
  const paging: Partial<ReturnType<typeof pagingOf>> =
    Number(query.limit) > 0 ? pagingOf(query, { most: Infinity }) : {};
  const page = (part: Partial<typeof paging>) => pageInView(context, documents, where, { ...options, ...part });
  if (options.orderBy !== 'customerName' || closedRecords(context).size === 0) return page(paging);

  // Its place among the others must not tell whose a closed document is.
  const { rows, total } = page({});
  // Sorts by the names as pageInView hands them over, not by the order of the database. This needs
  // the full list, so the page is cut afterwards. The fixed locale keeps the order independent of
  // the server's settings.
  const sorted = rows.toSorted((first, second) => first.customerName.localeCompare(second.customerName, 'en'));
  if (query.descending) sorted.reverse();
  // Without paging the slice runs from 0 to the total and so returns the full list.
  const { offset = 0, limit = total } = paging;
  return { rows: sorted.slice(offset, offset + limit), total };
}

/** All of them, portion by portion; nothing when the query wants a page, or an order that must be made up. */
export function findInPortions(context: MemberContext, query: Query, onlyIds: string[] | undefined) {
  // Undefined tells the caller to use findDocuments instead; it does not mean that nothing was
  // found.
  if (Number(query.limit) > 0 || query.sortBy === 'customerName') return undefined;
  const { where, options } = selectionOf(context, query, onlyIds);
  return portionsInView(context, documents, where, options);
}

/** What the period of a page leaves out, and how much of that is owed. */
export function outsidePeriod(
  context: MemberContext,
  query: Query,
  onlyIds: string[] | undefined,
  inside: number,
): OutsidePeriod | undefined {
  const { from = '', to = '\uffff' } = reportScope(context, query);
  // A report is of its period alone.
  if (query.status === IN_FORCE) return undefined;
  // Answers for a page of a period without a search; an offset of '0' passes, being text.
  if (!query.offset || !query.limit || query.search || !(query.periodStart || query.periodEnd)) return undefined;
  // The same query without its period. One row is enough, as just the total is used.
  const everyDay = { ...query, periodStart: undefined, periodEnd: undefined, limit: '1', offset: '0' };
  // `inside` must be the total of the same query with its period: 6 documents in all and 2 inside
  // leave 4.
  const count = findDocuments(context, everyDay, onlyIds).total - inside;
  if (count === 0) return { count };

  // whereOf brings the types, the customer and the links, but neither the status nor what the
  // member may read; the filter below repeats those.
  const owed = documents.listFields(context, OWED_FIELDS, { ...whereOf(query), outstandingAmount: { above: 0 } });
  const readable = onlyIds && new Set(onlyIds);
  const day = today();
  // 'Listed but voided' is no status that a document can have, so comparing with it would drop
  // everything.
  const wanted = query.status === LISTED_BUT_VOIDED ? undefined : query.status;
  const left = inView(context, owed, query.branchId).filter(
    (document) =>
      isPayable(document.documentType) &&
      isInForce(document) &&
      (document.issueDate < from || document.issueDate > to) &&
      (!readable || readable.has(document.invoiceId)) &&
      (!wanted || currentStatus(document, day) === wanted),
  );
  // Each debt is converted at the rate of its own document before it is added: 10 dollars at 2,500
  // and 100 shillings make 25,100.
  return { count, unpaid: sumBy(left, (document) => inShillings(document.outstandingAmount, document)) };
}
