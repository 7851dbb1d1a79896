import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isWalkIn } from '#contract/accounting/walk-in.ts';
import { readIn } from '#contract/both-languages.ts';
import { addDays } from '#contract/calendar-day.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { dayOfRecord, type Details, detailText } from '#contract/manufacturing/action.ts';
import { DELETED_INVOICE, invoiceOfLoad, MATCHED_INVOICE, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { productNamed } from '#contract/manufacturing/crushing/products.ts';
import { netTonnes } from '#contract/manufacturing/crushing/stock-position.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import '#server/accounting/documents/document-figures.ts';
import '#server/accounting/documents/goods-costs.ts';
import { actions } from '../action-records.ts';
import { crushingSettings } from './crushing-rights.ts';
import { type LoadPaper, loadPapers } from './load-papers.ts';

// Which weighed load belongs to which invoice. Neither paper need name the other, and either may come first.

/** How long a load waits for an invoice that doesn't weigh exactly as much, and an invoice for a load that names nobody. */
const DAYS_APART = 31;

/** Scales differ by a little, so the next load isn't taken for the last few kilograms of an invoice. */
const WEIGHED_OUT = 0.95;

/** How many invoices are tried for a load that names nobody. */
const MOST_TRIED = 20;

export function invoiceNamed(context: TenantContext, reference: string): AccountingDocument | undefined {
  if (!reference) return undefined;
  // Nearly always it is in capitals, and then no other invoice is looked at.
  const spelt = documents.list(context, { referenceNumber: reference.toUpperCase() });
  const found = spelt.find(({ documentType }) => documentType === 'invoice');
  if (found) return found;
  const alike = documents.list(
    context,
    { documentType: 'invoice' },
    { search: { text: reference, fields: ['referenceNumber'] } },
  );
  return alike.find(({ referenceNumber }) => isSameName(referenceNumber, reference));
}

export const customerOf = (paper: Details = {}) => ({
  customerId: detailText(paper, 'Customer id'),
  customerName: detailText(paper, 'Customer'),
});

/** What a ticket and its gate pass tell, for as long as neither changes. */
const told = new WeakMap<LoadPaper, { pass: LoadPaper | undefined; load: ReturnType<typeof readLoad> }>();

function readLoad({ record: ticket }: LoadPaper, pass?: LoadPaper) {
  const { actionId, details } = ticket;
  return {
    actionId,
    details,
    day: dayOfRecord(ticket),
    product: detailText(details, 'Product'),
    tonnes: roundQuantity(netTonnes(details)),
    ...invoiceOfLoad(details, pass?.record.details),
    /** Whom the ticket and its gate pass name. */
    customers: [details, pass?.record.details]
      .map(customerOf)
      .filter(({ customerId, customerName }) => customerId !== '' || customerName !== ''),
  };
}

/** Every ticket, with its item and the reference of its invoice: its own, its gate pass's, or a matched one. */
export function weighedLoads(context: TenantContext) {
  const { products } = crushingSettings(context);
  const items = new Map<string, string | undefined>();
  const atTheGate = new Map(loadPapers(context, TYPE.pass).map((pass) => [pass.number, pass]));
  return loadPapers(context, TYPE.ticket).map((ticket) => {
    const pass = atTheGate.get(ticket.number);
    const known = told.get(ticket);
    const load = known && known.pass === pass ? known.load : readLoad(ticket, pass);
    if (load !== known?.load) told.set(ticket, { pass, load });
    const { product } = load;
    if (!items.has(product)) items.set(product, productNamed(products, product)?.inventoryItemId);
    return { ...load, itemId: items.get(product) };
  });
}

export type Load = ReturnType<typeof weighedLoads>[number];

/** Where the search for a mixture of loads gives up, since each load can double the weights that they make up. */
const MOST_MIXED = 200;
const MOST_WEIGHTS = 20_000;

const kilograms = (tonnes: number) => Math.round(tonnes * 1000);

/** The loads that together weigh exactly this much: one alone, else the latest in a row, else the latest that do. */
function loadsWeighing(tonnes: number, loads: readonly Load[]): Load[] {
  const single = loads.findLast((load) => load.tonnes === tonnes);
  if (single) return [single];
  const wanted = kilograms(tonnes);
  const latestFirst = loads.filter((load) => load.tonnes > 0).toReversed();
  let inARow = 0;
  for (const [index, load] of latestFirst.entries()) {
    inARow += kilograms(load.tonnes);
    if (inARow === wanted) return latestFirst.slice(0, index + 1);
  }
  const madeUp = new Map<number, Load[]>([[0, []]]);
  for (const load of latestFirst.slice(0, MOST_MIXED)) {
    const before = [...madeUp];
    for (const [weight, chosen] of before) {
      const together = weight + kilograms(load.tonnes);
      if (together <= wanted && !madeUp.has(together)) madeUp.set(together, [...chosen, load]);
    }
    const found = madeUp.get(wanted);
    if (found) return found;
    if (madeUp.size > MOST_WEIGHTS) break;
  }
  return [];
}

export function quarryLines(context: TenantContext, invoice: AccountingDocument) {
  const itemIds = new Set(crushingSettings(context).products.flatMap(({ inventoryItemId }) => inventoryItemId ?? []));
  return invoice.lines.flatMap(({ productId: itemId = '', quantity }) =>
    itemIds.has(itemId) ? { itemId, quantity } : [],
  );
}

function setMatch(context: TenantContext, load: Load, reference = ''): void {
  const { [MATCHED_INVOICE]: _earlier, [DELETED_INVOICE]: _deleted, ...details } = load.details;
  const isNamed = load.named !== '' && load.named === reference;
  load.details = {
    ...details,
    ...(reference && !isNamed && { [MATCHED_INVOICE]: reference }),
    ...(load.named && !isNamed && { [DELETED_INVOICE]: load.named }),
  };
  load.invoice = reference;
  load.isMatched = !isNamed;
  actions.update(context, load.actionId, { details: load.details });
}

export type Buyer = Pick<AccountingDocument, 'customerId' | 'customerName'>;

/** Two customers of one name are told apart by their ids, where both papers know them. */
export const isSameBuyer = (one: Buyer, other: Buyer) =>
  one.customerId && other.customerId
    ? one.customerId === other.customerId
    : nameKey(one.customerName) !== '' && isSameName(one.customerName, other.customerName);

const isFor = ({ customers }: Load, buyer: Buyer) => customers.some((customer) => isSameBuyer(customer, buyer));
const namesNobody = ({ customers }: Load) => customers.length === 0;

const isUnnamedSale = ({ customerId, customerName }: Buyer) =>
  isWalkIn({ customerId, customerName: readIn('en', customerName) });

/** Who pays at the gate is nobody in the book, so no paper needs to name him as the invoice does. */
const mayBeFor = (load: Load, invoice: Buyer) =>
  isFor(load, invoice) || (isUnnamedSale(invoice) && load.customers.every(({ customerId }) => !customerId));

/** Those that weigh exactly what these lines say: the buyer's own, or else those that name nobody too. */
function loadsOfLines(lines: readonly { quantity: number }[], free: readonly Load[], buyer: Buyer): Load[] {
  const chosen: Load[] = [];
  for (const { quantity } of lines) {
    const left = free.filter((load) => !chosen.includes(load));
    const own = loadsWeighing(
      quantity,
      left.filter((load) => isFor(load, buyer)),
    );
    const possible = left.filter((load) => mayBeFor(load, buyer) || namesNobody(load));
    chosen.push(...(own.length > 0 ? own : loadsWeighing(quantity, possible)));
  }
  return chosen;
}

const earliestLoad = ({ issueDate }: AccountingDocument) => addDays(issueDate, -DAYS_APART);

/**
 * An invoice that no ticket names is for the latest unbilled loads of its product that weigh exactly as much. Other
 * loads of its buyer go with it until all of its tonnes have been weighed. Once its quantity is corrected it may be for
 * others.
 */
export function matchLoads(context: TenantContext, invoice: AccountingDocument, known?: Load[]): void {
  const lines = quarryLines(context, invoice);
  const loads = lines.length > 0 ? (known ?? weighedLoads(context)) : [];
  const reference = nameKey(invoice.referenceNumber);
  for (const load of loads) {
    // It is back from the Trash.
    if (load.isMatched && load.named === reference) setMatch(context, load, reference);
    // The invoice may have named their customer before.
    const isOwn = load.isMatched && load.invoice === reference;
    if (isOwn && !namesNobody(load) && !mayBeFor(load, invoice)) setMatch(context, load);
  }
  const ofInvoice = loads.filter((load) => load.invoice === reference);
  const earliest = earliestLoad(invoice);
  for (const [itemId, ofItem] of Map.groupBy(lines, (line) => line.itemId)) {
    const tied = ofInvoice.filter((load) => load.itemId === itemId);
    const before = tied.filter(({ isMatched }) => isMatched);
    const invoiced = sumBy(ofItem, ({ quantity }) => quantity);
    if (roundQuantity(sumBy(tied, ({ tonnes }) => tonnes) - invoiced) === 0) continue;
    const free = loads.filter((load) => load.itemId === itemId && (!load.invoice || before.includes(load)));
    let chosen = ofInvoice.every(({ isMatched }) => isMatched) ? loadsOfLines(ofItem, free, invoice) : [];
    if (chosen.length === 0) {
      let weighed = sumBy(tied, (load) => (load.isMatched ? 0 : load.tonnes));
      chosen = free.filter((load) => {
        const isAlike = Math.abs(invoiced - weighed - load.tonnes) <= invoiced * (1 - WEIGHED_OUT);
        const isTheirs = isFor(load, invoice) || (isAlike && mayBeFor(load, invoice));
        const isPossible = before.includes(load) || (isTheirs && load.day >= earliest);
        if (!isPossible || weighed >= invoiced * WEIGHED_OUT) return false;
        weighed += load.tonnes;
        return true;
      });
    }
    for (const load of before) if (!chosen.includes(load)) setMatch(context, load);
    for (const load of chosen) if (!before.includes(load)) setMatch(context, load, reference);
  }
}

type Taker = Buyer & Pick<AccountingDocument, 'invoiceId' | 'referenceNumber' | 'status'> & { quantity: number };

/** The invoices since this day that took the item out of stock, with how much of it, oldest first. */
const takersOf = ({ db, tenantId }: TenantContext, itemId: string, from: string) =>
  db.all<Taker>(
    `SELECT figures.id AS invoiceId, figures.status, customer_id AS customerId, customer_name AS customerName,
       data ->> '$.referenceNumber' AS referenceNumber, total(quantity) AS quantity
     FROM document_figures AS figures JOIN goods_costs AS goods
       ON goods.tenant_id = figures.tenant_id AND sold_by = figures.id AND item = ?
     JOIN records ON position = figures.document
     WHERE figures.tenant_id = ? AND type = 'invoice' AND day >= ?
     GROUP BY day, figures.document ORDER BY day, figures.document`,
    itemId,
    tenantId,
    from,
  );

/** The invoices that took this item out of stock with more of it than their loads have weighed, oldest first. */
function invoicesAwaiting(context: TenantContext, load: Load, loads: readonly Load[]): AccountingDocument[] {
  const { itemId = '' } = load;
  const weighed = new Map<string, number>();
  for (const { invoice, itemId: other, tonnes } of loads) {
    if (invoice && other === itemId) weighed.set(invoice, (weighed.get(invoice) ?? 0) + tonnes);
  }
  const from = namesNobody(load) ? addDays(load.day, -DAYS_APART) : '';
  const open = takersOf(context, itemId, from).filter(
    (taker) => isInForce(taker) && (weighed.get(nameKey(taker.referenceNumber)) ?? 0) < taker.quantity * WEIGHED_OUT,
  );
  const own = namesNobody(load) ? [] : open.filter((taker) => isFor(load, taker));
  const others = open.filter((taker) => !own.includes(taker) && (namesNobody(load) || mayBeFor(load, taker)));
  return [...own, ...others.slice(-MOST_TRIED)].map(({ invoiceId }) => documents.get(context, invoiceId));
}

/** Unlike a draft, it won't be sent any more. */
const isVoid = (invoice: AccountingDocument) => !isInForce(invoice) && invoice.status !== 'draft';

function isDeleted(context: TenantContext, reference: string): boolean {
  const named = invoiceNamed(context, reference);
  if (named) return isVoid(named);
  return documents
    .listTrash(context, { documentType: 'invoice' })
    .some(({ referenceNumber }) => nameKey(referenceNumber) === reference);
}

/** A load that is weighed, or told whose it is, after its invoice was raised goes with that one, but not with `saving`. */
export function matchInvoices(
  context: TenantContext,
  changed: readonly Load[],
  loads: Load[],
  saving?: AccountingDocument,
): void {
  for (const load of changed) {
    if (!load.isMatched && isDeleted(context, load.named)) setMatch(context, load);
    const matched = load.isMatched ? invoiceNamed(context, load.invoice) : undefined;
    if (matched && !namesNobody(load) && !mayBeFor(load, matched)) {
      setMatch(context, load);
      matchLoads(context, matched, loads);
    }
    for (const invoice of load.invoice ? [] : invoicesAwaiting(context, load, loads)) {
      if (invoice.invoiceId === saving?.invoiceId) continue;
      matchLoads(context, invoice, loads);
      if (load.invoice) break;
    }
  }
}

/**
 * This buyer's invoices in force, oldest first. One that is being saved counts as it will be. Walk-in customers share no
 * loads, so theirs are only those.
 */
export function invoicesTo(context: TenantContext, buyer: Buyer, saving: readonly AccountingDocument[]) {
  const search = { text: buyer.customerName, fields: ['customerName'] as const };
  const stored =
    buyer.customerName && !isUnnamedSale(buyer) ? documents.list(context, { documentType: 'invoice' }, { search }) : [];
  const all = new Map([...stored, ...saving].map((invoice) => [invoice.invoiceId, invoice]));
  return [...all.values()]
    .filter((invoice) => isInForce(invoice) && isSameBuyer(invoice, buyer))
    .toSorted((one, other) => one.issueDate.localeCompare(other.issueDate));
}

/** Whether a load goes with this buyer's invoices, although it belongs to none of them. */
function isSpare(context: TenantContext, load: Load, buyer: Buyer): boolean {
  if (!isFor(load, buyer)) return false;
  // One that names an invoice which was voided, or with a slip, waits for the right one.
  const named = invoiceNamed(context, load.invoice);
  return !named || !isInForce(named) || isSameBuyer(named, buyer);
}

/**
 * How much of each of one buyer's invoices has been weighed, by item: first by the loads that belong to it, then by what is
 * left of all the buyer's loads.
 */
export function weighedOf(
  context: TenantContext,
  buyer: Buyer,
  invoices: readonly AccountingDocument[],
  loads: readonly Load[],
) {
  const claims = invoices.flatMap((invoice) =>
    [...Map.groupBy(quarryLines(context, invoice), ({ itemId }) => itemId)].map(([itemId, lines]) => {
      const invoiced = sumBy(lines, ({ quantity }) => quantity);
      return { invoice, itemId, invoiced, weighed: 0, needsMore: false, reference: nameKey(invoice.referenceNumber) };
    }),
  );
  const left = new Map<Load, number>();
  const take = (claim: (typeof claims)[number], load: Load) => {
    const tonnes = left.get(load) ?? load.tonnes;
    const taken = load.itemId === claim.itemId ? Math.max(Math.min(tonnes, claim.invoiced - claim.weighed), 0) : 0;
    claim.weighed = roundQuantity(claim.weighed + taken);
    left.set(load, roundQuantity(tonnes - taken));
  };
  const references = new Set(claims.map(({ reference }) => reference));
  const itemIds = new Set(claims.map(({ itemId }) => itemId));
  const hasName = !isUnnamedSale(buyer);
  const theirs = loads.filter(
    (load) =>
      itemIds.has(load.itemId ?? '') && (references.has(load.invoice) || (hasName && isSpare(context, load, buyer))),
  );
  for (const claim of claims) {
    for (const load of theirs) if (load.invoice === claim.reference) take(claim, load);
    claim.needsMore = claim.weighed < claim.invoiced;
  }
  for (const claim of claims) for (const load of theirs) if (load.day >= earliestLoad(claim.invoice)) take(claim, load);
  return claims;
}

/** Frees the loads of a voided or deleted invoice for the one that replaces it. */
export function releaseLoads(context: TenantContext, invoice: AccountingDocument, loads: readonly Load[]): void {
  if (quarryLines(context, invoice).length === 0) return;
  const reference = nameKey(invoice.referenceNumber);
  for (const load of loads) {
    if (load.invoice === reference && (load.isMatched || isVoid(invoice))) setMatch(context, load);
  }
}
