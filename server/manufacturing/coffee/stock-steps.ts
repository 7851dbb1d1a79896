import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { batchOf } from '#contract/manufacturing/coffee/chain.ts';
import { type Commodity, stageNamed } from '#contract/manufacturing/coffee/stock.ts';
import { acceptedKg, type Conversion, CONVERSIONS } from '#contract/manufacturing/coffee/weight-chain.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import type { Draw, Lot, Store } from './store.ts';

/** What the earlier records have left for the later ones. */
export interface Works {
  store: Store;
  /** By movement id. */
  onTheRoad: Map<string, Lot[]>;
  /** By release reference, and by the id of a sale that names none. */
  deals: Map<string, Deal>;
}

/** A sale and its shipments are one dispatch: what has left is the larger of the two weights. */
interface Deal {
  sold: number;
  shipped: number;
  /** What left with the sales, and its bags that are not yet shipped. */
  taken: Lot[];
  bagsAhead: number;
  goods: Details;
}

const newDeal = (): Deal => ({ sold: 0, shipped: 0, taken: [], bagsAhead: 0, goods: {} });

const bagsOf = (parts: readonly Lot[]) => sumBy(parts, ({ bags }) => bags);

type Step = (works: Works, details: Details, actionId: string) => void;

const placeOf = (details: Details) => detailText(details, 'locationId');

/** None where the record leaves the field empty. */
const namedBags = (details: Details) => detailNumber(details, 'Bag count') || undefined;

/** Green coffee unless the record names a form. A company's own form is none of the ledger's commodities. */
const commodityOf = (details: Details) => stageNamed(detailText(details, 'Stage') || 'green')?.commodity;

function drawOf(details: Details, commodity: Commodity, kg: number): Draw {
  return { commodity, kg, batch: batchOf(details), prefer: ({ place }) => place === placeOf(details) };
}

/** Only green coffee is held by grade. */
function gradeOf(details: Details, commodity: Commodity): string {
  return commodity === 'clean' ? detailText(details, 'Grade') : '';
}

/** Coffee that was never graded may stand in for a grade; another grade may not. */
function gradedDraw(details: Details, commodity: Commodity, kg: number): Draw {
  const grade = nameKey(gradeOf(details, commodity));
  if (!grade) return drawOf(details, commodity, kg);
  const isOfGrade = (lot: Lot) => nameKey(lot.grade) === grade;
  return { ...drawOf(details, commodity, kg), only: (lot) => isOfGrade(lot) || !lot.grade, prefer: isOfGrade };
}

function receive({ store }: Works, details: Details, commodity: Commodity | undefined, kg: number): void {
  if (!commodity) return;
  const crop = nameKey(detailText(details, 'Crop type'));
  const bags = detailNumber(details, 'Bag count');
  store.put({
    commodity,
    batch: batchOf(details),
    crop,
    grade: gradeOf(details, commodity),
    place: placeOf(details),
    kg,
    bags,
  });
}

function converting(type: Conversion, from: Commodity, to: Commodity): Step {
  const [input, output] = CONVERSIONS[type];
  return ({ store }, details) => {
    const parts = store.take(gradedDraw(details, from, detailNumber(details, input)));
    store.putAs(parts, {
      commodity: to,
      grade: '',
      kg: detailNumber(details, output),
      ...(from !== to && { bags: 0 }),
    });
  };
}

function dispatchDeal(works: Works, key: string, side: 'sold' | 'shipped', details: Details, kg: number): void {
  const deal = works.deals.get(key) ?? newDeal();
  works.deals.set(key, deal);
  const gone = Math.max(deal.sold, deal.shipped);
  const ahead = deal.sold - deal.shipped;
  deal[side] += kg;
  const goods = { ...deal.goods, ...details };
  const commodity = commodityOf(goods);
  if (!commodity) return;
  const draw = gradedDraw(goods, commodity, Math.max(deal.sold, deal.shipped) - gone);
  if (side === 'sold') {
    const parts = works.store.take(draw);
    // A store that the sale has emptied has no more bags for it, whatever is delivered there later.
    deal.taken.push(...parts.filter(works.store.hasMoreOf));
    deal.bagsAhead += bagsOf(parts);
    return;
  }
  const left = ahead > 0 ? Math.round((deal.bagsAhead * Math.min(kg, ahead)) / ahead) : 0;
  deal.bagsAhead -= left;
  const bags = namedBags(details);
  const parts = works.store.take({ ...draw, bags: bags && Math.max(0, bags - left) });
  const open = bags ? works.store.takeBags(deal.taken, bags - left - bagsOf(parts)) : 0;
  // An empty store may be refilled before the next shipment, which counts the bags that this one did not.
  if (kg < ahead) deal.bagsAhead = Math.max(0, deal.bagsAhead - open);
}

/** Without a bagging record the weight is unknown, so only the count moves. */
function moveBags({ store }: Works, details: Details, place: string): void {
  let wanted = detailNumber(details, 'Bag count');
  for (const lot of store.lotsOf(batchOf(details)).filter((other) => other.place !== place)) {
    const bags = Math.min(wanted, lot.bags);
    store.put({ ...lot, kg: 0, bags: -bags });
    store.put({ ...lot, kg: 0, bags, place });
    wanted -= bags;
  }
}

/** What each type of record does to the stock. */
export const STOCK_STEPS: Record<string, Step> = {
  'coffee-cherry-intake': (works, details) => receive(works, details, 'cherry', acceptedKg(details)),
  'coffee-parchment-intake': (works, details) =>
    receive(works, details, details['Product form'] === 'green' ? 'clean' : 'parchment', acceptedKg(details)),
  'coffee-external-purchase': (works, details) =>
    receive(works, details, commodityOf(details), detailNumber(details, 'Kg')),

  'coffee-wet-mill': converting('coffee-wet-mill', 'cherry', 'parchment'),
  'coffee-redry': converting('coffee-redry', 'parchment', 'parchment'),
  'coffee-milling': converting('coffee-milling', 'parchment', 'clean'),
  'coffee-roasting': converting('coffee-roasting', 'clean', 'roasted'),
  'coffee-grinding': converting('coffee-grinding', 'roasted', 'ground'),

  // The last reading may give what the batch weighs off the beds.
  'coffee-drying'({ store }, details) {
    const kg = detailNumber(details, 'Dry weight kg');
    const wet = sumBy(store.lotsOf(batchOf(details)), (lot) => (lot.commodity === 'parchment' ? lot.kg : 0));
    if (kg > 0) store.putAs(store.take(drawOf(details, 'parchment', Math.max(wet, kg))), { kg });
  },

  'coffee-grading'({ store }, details) {
    const draw = drawOf(details, 'clean', detailNumber(details, 'Grade kg'));
    store.putAs(store.take({ ...draw, prefer: ({ grade }) => !grade }), { grade: detailText(details, 'Grade') });
  },

  'coffee-bagging'({ store }, details) {
    const commodity = commodityOf(details);
    if (!commodity) return;
    const draw = gradedDraw(details, commodity, detailNumber(details, 'Net kg'));
    const parts = store.take(draw);
    // Green coffee is loose until it is bagged, so a second bagging adds to the first one's count.
    const earlier = commodity === 'clean' ? bagsOf(parts) : 0;
    store.putAs(parts, { bags: earlier + detailNumber(details, 'Bag count') });
  },

  'coffee-warehouse-intake'({ store }, details) {
    const place = detailText(details, 'Location ID', 'locationId');
    const draw = drawOf(details, 'parchment', detailNumber(details, 'Parchment kg'));
    store.putAs(store.take({ ...draw, prefer: (lot) => lot.place !== place }), place ? { place } : {});
  },

  'coffee-custody-handoff'(works, details) {
    const place = detailText(details, 'Location ID');
    const commodity = commodityOf(details);
    const kg = detailNumber(details, 'Net kg');
    if (!place || !commodity) return;
    if (kg === 0) return moveBags(works, details, place);
    const parts = works.store.take({
      ...gradedDraw(details, commodity, kg),
      bags: namedBags(details),
      prefer: (lot) => lot.place !== place && lot.bags > 0,
    });
    works.store.putAs(parts, { place });
  },

  'coffee-sale': (works, details, actionId) =>
    dispatchDeal(
      works,
      detailText(details, 'Release ref') || actionId,
      'sold',
      details,
      detailNumber(details, 'Kg sold'),
    ),
  'coffee-release-order'({ deals }, details) {
    const [saleId, reference] = [detailText(details, 'Sale ID'), detailText(details, 'Release ref')];
    const deal = deals.get(saleId) ?? deals.get(reference) ?? newDeal();
    deals.set(reference, Object.assign(deal, { goods: details }));
    // A corrected order may name a sale that was recorded after it.
    if (saleId) deals.set(saleId, deal);
  },
  'coffee-release-fulfil': (works, details) =>
    dispatchDeal(works, detailText(details, 'Release ref'), 'shipped', details, detailNumber(details, 'Released kg')),

  'coffee-movement-dispatch'({ store, onTheRoad }, details) {
    const from = detailText(details, 'From location ID');
    const crop = nameKey(detailText(details, 'Crop type'));
    const draw = gradedDraw(details, commodityOf(details) ?? 'clean', detailNumber(details, 'Net kg'));
    const only = (lot: Lot) =>
      [from, ''].includes(lot.place) && [lot.crop, ''].includes(crop) && (draw.only?.(lot) ?? true);
    onTheRoad.set(detailText(details, 'Movement ID'), store.take({ ...draw, bags: namedBags(details), only }));
  },
  'coffee-movement-receipt'({ store, onTheRoad }, details) {
    const parts = onTheRoad.get(detailText(details, 'Movement ID')) ?? [];
    const bags = namedBags(details);
    store.putAs(parts, {
      place: detailText(details, 'To location ID'),
      kg: detailNumber(details, 'Net kg'),
      ...(bags && { bags }),
    });
  },
};
