import type { Commodity } from '#contract/manufacturing/coffee/stock.ts';
import { twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { sumBy } from '#contract/money.ts';
import { clamp } from '#contract/numbers.ts';

/** Some coffee of one kind in one place. An empty `place` is coffee that was recorded without a location. */
export interface Lot {
  commodity: Commodity;
  batch: string;
  crop: string;
  grade: string;
  place: string;
  kg: number;
  bags: number;
}

export interface Draw {
  commodity: Commodity;
  /** Empty for any batch. */
  batch: string;
  kg: number;
  /** The bags that the record names. Without them the weight's share goes. */
  bags?: number;
  only?: (lot: Lot) => boolean;
  /** The lots that pass go before the others; among equals, the oldest. */
  prefer?: (lot: Lot) => boolean;
}

const isAlike = (one: Lot, other: Lot) =>
  one.commodity === other.commodity &&
  one.crop === other.crop &&
  one.grade === other.grade &&
  one.place === other.place;

/** The lots in hand while the records are played through. `onChange` is told of every gain, and every loss as a negative. */
export function createStore(onChange: (change: Lot) => void, onShort: (draw: Draw, held: number) => void) {
  const byBatch = new Map<string, Lot[]>();

  const lotLike = (part: Lot) => byBatch.get(part.batch)?.find((lot) => isAlike(lot, part));

  const hasMoreOf = (part: Lot) => (lotLike(part)?.kg ?? 0) > 0;

  function put(change: Lot): void {
    const lot = lotLike(change);
    if (lot) Object.assign(lot, { kg: twoPlaces(lot.kg + change.kg), bags: lot.bags + change.bags });
    else byBatch.set(change.batch, [...(byBatch.get(change.batch) ?? []), { ...change }]);
    onChange(change);
  }

  const lotsOf = (batch: string) => (batch ? (byBatch.get(batch) ?? []) : [...byBatch.values()].flat());

  /** Takes the weight and its bags out, and answers where they came from. */
  function take(draw: Draw): Lot[] {
    const { commodity, batch, only = () => true, prefer = () => true } = draw;
    const open = lotsOf(batch).filter((lot) => lot.commodity === commodity && lot.kg > 0 && only(lot));
    const taken: Lot[] = [];
    let [wanted, named] = [twoPlaces(draw.kg), draw.bags];
    for (const lot of [...open.filter(prefer), ...open.filter((other) => !prefer(other))]) {
      if (wanted <= 0) break;
      const kg = Math.min(wanted, lot.kg);
      // No bag stays behind without coffee.
      const share = Math.round((lot.bags * kg) / lot.kg);
      const bags = named === undefined || kg === lot.kg ? share : Math.min(named, lot.bags);
      const part = { ...lot, kg, bags };
      put({ ...part, kg: -kg, bags: -part.bags });
      taken.push(part);
      wanted = twoPlaces(wanted - kg);
      named &&= Math.max(0, named - bags);
    }
    if (wanted > 0) onShort(draw, twoPlaces(draw.kg - wanted));
    return taken;
  }

  /**
   * Takes more bags from the lots that the parts came from, or puts some back, and answers what is left to do. A lot
   * without coffee holds none.
   */
  function takeBags(parts: readonly Lot[], count: number): number {
    let wanted = count;
    for (const part of parts) {
      const lot = lotLike(part);
      if (!lot || lot.kg <= 0) continue;
      const bags = clamp(wanted, -part.bags, lot.bags);
      put({ ...part, kg: 0, bags: -bags });
      part.bags += bags;
      wanted -= bags;
    }
    return wanted;
  }

  /** Puts taken coffee back as something else. A new weight or count of bags is shared among the parts by weight. */
  function putAs(parts: readonly Lot[], changes: Partial<Lot>): void {
    const kgOfFirst = (count: number) => sumBy(parts.slice(0, count), ({ kg }) => kg);
    const whole = kgOfFirst(parts.length);
    for (const [index, part] of parts.entries()) {
      const share = (total: number, round: (amount: number) => number) =>
        round(round((total * kgOfFirst(index + 1)) / whole) - round((total * kgOfFirst(index)) / whole));
      const kg = changes.kg === undefined ? part.kg : share(changes.kg, twoPlaces);
      const bags = changes.bags === undefined ? part.bags : share(changes.bags, Math.round);
      put({ ...part, ...changes, kg, bags });
    }
  }

  return { put, take, takeBags, putAs, lotsOf, hasMoreOf };
}

export type Store = ReturnType<typeof createStore>;
