import { roundQuantity } from './stock.ts';

/** A movement of one item, as far as costs depend on it. Values are in whole minor units. */
export interface StockFact {
  id: string;
  /** The shop, the store or the tank. */
  shop: string;
  /** Compares as text. */
  day: string;
  /** Negative when it leaves, 0 when only the value changes. */
  quantity: number;
  /** Signed. Absent when the cost is that of `from`, or else the shop's average. */
  own?: number | undefined;
  /** The movement whose cost it takes. With a value of its own, the receipt that it corrects or takes back. */
  from?: string | undefined;
  /** A count that found nothing: whatever is recorded after it came after it. */
  foundNone?: boolean | undefined;
}

/** Goods on their way out, some of which may not have found their cost yet. */
interface Leaving {
  fact: StockFact;
  left: number;
  value: number;
  /** What came back while it had no cost. */
  returned: StockFact[];
}

interface Shelf {
  quantity: number;
  value: number;
  waiting: Leaving[];
}

/** What comes in at a cost of its own is there before anything else happens on its day, unless a count found nothing. */
function inOrder(facts: readonly StockFact[]): StockFact[] {
  const emptied = new Set<string>();
  const ranked = facts.map((fact) => {
    const shelf = `${fact.day} ${fact.shop}`;
    if (fact.foundNone) emptied.add(shelf);
    return { fact, isFirst: fact.own !== undefined && !emptied.has(shelf) };
  });
  ranked.sort(({ fact: one, isFirst }, { fact: other, isFirst: isOtherFirst }) => {
    if (one.day !== other.day) return one.day < other.day ? -1 : 1;
    return Number(isOtherFirst) - Number(isFirst);
  });
  return ranked.map(({ fact }) => fact);
}

/** Receipts with what later corrected their price or took a part of them back, as though typed so at once. */
function corrected(facts: readonly StockFact[]): StockFact[] {
  const corrections = new Map<string, { quantity: number; value: number }>();
  const known = new Set(facts.map(({ id }) => id));
  const isCorrection = ({ own, from }: StockFact) => own !== undefined && from !== undefined && known.has(from);
  for (const fact of facts) {
    if (!isCorrection(fact)) continue;
    const sum = corrections.get(fact.from ?? '') ?? { quantity: 0, value: 0 };
    sum.quantity += fact.quantity;
    sum.value += fact.own ?? 0;
    corrections.set(fact.from ?? '', sum);
  }
  if (corrections.size === 0) return [...facts];
  return facts.flatMap((fact) => {
    const sum = corrections.get(fact.id);
    if (isCorrection(fact)) return [];
    return sum
      ? { ...fact, quantity: roundQuantity(fact.quantity + sum.quantity), own: (fact.own ?? 0) + sum.value }
      : fact;
  });
}

/**
 * What each movement of an item changes the value of its stock by, from all of the item's movements in the order in which
 * they were recorded. Each shop keeps its own average. What leaves an empty shop takes the cost of the next arrival, or
 * the `known` cost of a unit as long as nothing arrives.
 */
export function costsOf(
  facts: readonly StockFact[],
  known: (fact: StockFact) => number = () => 0,
): Map<string, number> {
  const values = new Map<string, number>();
  for (const { id, own } of facts) if (own !== undefined) values.set(id, own);
  const shelves = new Map<string, Shelf>();
  const byId = new Map(facts.map((fact) => [fact.id, fact]));
  /** By the movement whose cost they take, which has none yet. */
  const awaiting = new Map<string, StockFact[]>();
  const leaving = new Map<string, Leaving>();

  function shelfOf(shop: string): Shelf {
    const found = shelves.get(shop);
    if (found) return found;
    const shelf: Shelf = { quantity: 0, value: 0, waiting: [] };
    shelves.set(shop, shelf);
    return shelf;
  }

  function draw(goods: Leaving, shelf: Shelf): void {
    const taken = Math.min(goods.left, shelf.quantity);
    if (taken <= 0) return;
    const value = taken === shelf.quantity ? shelf.value : Math.round((shelf.value * taken) / shelf.quantity);
    shelf.quantity = roundQuantity(shelf.quantity - taken);
    shelf.value -= value;
    goods.left = roundQuantity(goods.left - taken);
    goods.value += value;
  }

  /** Once all of it has a cost, whatever came back or went on to another shop has one too. */
  function close(goods: Leaving): void {
    const { fact, returned } = goods;
    const quantity = -fact.quantity;
    const priced = returned.reduce((rest, back) => rest - back.quantity, quantity);
    const unitCost = priced > 0.0005 ? goods.value / priced : known(fact);
    for (const back of returned) {
      const value = Math.round(unitCost * back.quantity);
      values.set(back.id, (values.get(back.id) ?? 0) + value);
      goods.value += value;
    }
    values.set(fact.id, 0 - goods.value);
    const followers = awaiting.get(fact.id) ?? [];
    awaiting.delete(fact.id);
    for (const follower of followers) arrive(follower, costFrom(follower));
  }

  function arrive({ id, shop, quantity, own }: StockFact, value: number): void {
    const shelf = shelfOf(shop);
    shelf.quantity = roundQuantity(shelf.quantity + quantity);
    shelf.value += value;
    if (own === undefined) values.set(id, (values.get(id) ?? 0) + value);
    while (shelf.waiting[0] && shelf.quantity > 0) {
      const [first] = shelf.waiting;
      draw(first, shelf);
      if (first.left > 0) break;
      shelf.waiting.shift();
      close(first);
    }
  }

  function costFrom({ from = '', quantity }: StockFact): number {
    const source = byId.get(from);
    return source ? Math.round((Math.abs(values.get(from) ?? 0) * quantity) / Math.abs(source.quantity)) : 0;
  }

  function leave(fact: StockFact): void {
    const shelf = shelfOf(fact.shop);
    const goods: Leaving = { fact, left: -fact.quantity, value: 0, returned: [] };
    draw(goods, shelf);
    if (goods.left === 0) return close(goods);
    leaving.set(fact.id, goods);
    shelf.waiting.push(goods);
    // A return that is dated before its sale.
    const followers = Map.groupBy(awaiting.get(fact.id) ?? [], ({ shop }) => shop === fact.shop);
    awaiting.delete(fact.id);
    for (const follower of [...(followers.get(false) ?? []), ...(followers.get(true) ?? [])]) follow(follower);
  }

  /** Goods that left an empty shop and are back before anything arrived there cancel out. */
  function comeBack(fact: StockFact, source: Leaving): void {
    const { waiting } = shelfOf(fact.shop);
    const quantity = Math.min(source.left, fact.quantity);
    source.left = roundQuantity(source.left - quantity);
    source.returned.push({ ...fact, quantity });
    if (source.left > 0) return;
    waiting.splice(waiting.indexOf(source), 1);
    close(source);
    const rest = roundQuantity(fact.quantity - quantity);
    if (rest > 0) arrive({ ...fact, quantity: rest }, costFrom({ ...fact, quantity: rest }));
  }

  function follow(fact: StockFact): void {
    const { from = '' } = fact;
    if (values.has(from)) return arrive(fact, costFrom(fact));
    const source = leaving.get(from);
    if (source && source.fact.shop === fact.shop) return comeBack(fact, source);
    awaiting.set(from, [...(awaiting.get(from) ?? []), fact]);
  }

  /** At the cost that was known then, since nothing is left that could arrive. */
  function settle(goods: Leaving): void {
    const { waiting } = shelfOf(goods.fact.shop);
    waiting.splice(waiting.indexOf(goods), 1);
    goods.value += Math.round(known(goods.fact) * goods.left);
    goods.left = 0;
    close(goods);
  }

  for (const fact of inOrder(corrected(facts))) {
    if (fact.own !== undefined && fact.quantity >= 0) arrive(fact, fact.own);
    else if (fact.quantity < 0) leave(fact);
    else if (fact.from !== undefined && byId.has(fact.from)) follow(fact);
    else {
      const { quantity, value } = shelfOf(fact.shop);
      arrive(fact, Math.round((quantity > 0 ? value / quantity : known(fact)) * fact.quantity));
    }
  }

  // What still feeds another shop goes first, and of those what is itself fed by none.
  while (awaiting.size > 0) {
    const fed = new Set([...awaiting.values()].flat().map(({ shop }) => shop));
    const sources = [...awaiting.keys()].flatMap((id) => leaving.get(id) ?? []);
    const next = sources.find(({ fact }) => !fed.has(fact.shop)) ?? sources[0];
    if (!next) break;
    settle(next);
  }
  for (const { waiting } of shelves.values()) while (waiting[0]) settle(waiting[0]);
  return values;
}
