import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { newItemInput, type ImportOutcome, type ImportRowError, type Item } from '#contract/inventory/item.ts';
import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { isSameName } from '#contract/name-key.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import { validate } from '#server/platform/validate.ts';
import { items } from '#server/stock/items.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { movements, purchaseOf } from '#server/stock/stock-records.ts';
import { openCatalog, type Catalog } from './catalog.ts';
import { followCostPrice } from './opening-stock.ts';

type NewItem = v.InferOutput<typeof newItemInput>;

/** Refusals that the import window words by itself. */
const CODED_REFUSALS = ['opening_quantity_negative', 'warehouse_branch_mismatch'];

function saveItem(catalog: Catalog, input: NewItem): Item {
  const { quantity: _quantity, openingRate: _rate, warehouseId: _warehouse, branchId: _branch, ...fields } = input;
  return catalog.save(fields);
}

function placeOf({ branchId, warehouseId }: NewItem) {
  // A Location cell may hold a branch's id.
  return warehouseId?.startsWith('branch-') ? { branchId: warehouseId } : { branchId, warehouseId };
}

function addOpeningStock(context: MemberContext, item: Item, input: NewItem): void {
  if (input.quantity === 0 || !holdsStock(item)) return;
  if (input.quantity < 0)
    refuse(400, 'opening_quantity_negative', [
      'The opening stock is below zero.',
      'Stoki ya kuanzia iko chini ya sifuri.',
    ]);
  receiveStock(context, {
    ...placeOf(input),
    itemId: item.itemId,
    movementType: 'adjustment_in',
    quantity: input.quantity,
    unitCost: input.openingRate || input.standardCost || item.standardCost,
    narration: inBoth(['Opening stock', 'Stoki ya kuanzia']),
    counterAccount: ACCOUNT.openingBalances,
  });
}

/** With a day, its first goods came in then. */
type NameFollower = (context: MemberContext, item: Item, arrivedOn?: string) => void;

const followers: NameFollower[] = [];

/** For a module that sells by name: tells it what a name means from now on. */
export function followNames(follower: NameFollower): void {
  followers.push(follower);
}

export function tellName(context: MemberContext, item: Item, previous?: Item): void {
  if (previous && previous.itemType === item.itemType && isSameName(previous.name, item.name)) return;
  for (const follow of followers) follow(context, item);
}

/** The day on which the first goods of an item came in, if it was this one. */
export function firstArrivalOn(
  context: MemberContext,
  { itemId, occurredAt }: Pick<StockMovement, 'itemId' | 'occurredAt'>,
): string | undefined {
  const [first, day] = [purchaseOf(context, itemId), calendarDay(occurredAt)];
  return first && calendarDay(first.occurredAt) === day ? day : undefined;
}

/** The first goods of an item have come in: what was sold by its name since was of them. */
export function tellArrival(context: MemberContext, arrival: Pick<StockMovement, 'itemId' | 'occurredAt'>): void {
  const day = firstArrivalOn(context, arrival);
  if (day) for (const follow of followers) follow(context, items.get(context, arrival.itemId), day);
}

export function createItem(context: MemberContext, input: NewItem): Item {
  const item = saveItem(openCatalog(context), input);
  addOpeningStock(context, item, input);
  tellName(context, item);
  return item;
}

/** Importing a file twice must not double the stock, so a known item is stocked only where it never was. */
function canOpen(context: MemberContext, item: Item, input: NewItem): boolean {
  if (input.quantity === 0 || !holdsStock(item)) return false;
  const [{ warehouseId }] = placesFor(context, placeOf(input));
  return !movements.findBy(context, { itemId: item.itemId, warehouseId });
}

/**
 * The stock of a known item is counted in its own unit and has its cost in its own currency, whichever its row was typed in.
 * "pcs" is what a row has by itself.
 */
function inUnitOf(context: MemberContext, item: Item, input: NewItem): NewItem {
  const unit = input.unitOfMeasure === 'pcs' ? '' : (input.unitOfMeasure ?? '');
  const [of, size] = [item.unitOfMeasure, inItemUnit(item.unitOfMeasure, 1, unit)];
  if (size === undefined)
    refuse(409, 'other_unit', [
      `its stock is counted in ${of}, not in ${unit}`,
      `stoki yake huhesabiwa kwa ${of}, si ${unit}`,
    ]);
  const { quantity, openingRate = 0, standardCost } = input;
  const rate = shillingsPerUnit(context, input.currencyCode) / shillingsPerUnit(context, item.currencyCode) / size;
  return {
    ...input,
    quantity: roundQuantity(quantity * size),
    openingRate: openingRate * rate,
    standardCost: standardCost * rate,
  };
}

/** A known item without a cost price gets its first one from the row. Answers whether it did. */
function keepFirstCost(context: MemberContext, known: Item, input: NewItem): boolean {
  if (known.standardCost > 0 || !(input.standardCost || input.openingRate)) return false;
  const { standardCost, openingRate } = inUnitOf(context, known, input);
  followCostPrice(context, known, items.update(context, known.itemId, { standardCost: standardCost || openingRate }));
  return true;
}

const rowLabel = v.object({ row: v.fallback(v.optional(v.number()), undefined), name: v.fallback(v.string(), '') });

/** A refused row does not stop the others, and an item whose opening stock is refused is still kept. */
export function importItems(context: MemberContext, rows: object[], start: number): ImportOutcome {
  const catalog = openCatalog(context);
  const outcome = { imported: 0, stockedExisting: 0, pricedExisting: 0, errors: new Array<ImportRowError>() };

  /** Answers whether the item got the barcode of its row, which another one may have. */
  function importRow(input: NewItem): boolean {
    const known = catalog.match(input);
    if (known && !canOpen(context, known, input)) {
      if (!context.db.transaction(() => keepFirstCost(context, known, input)))
        refuse(409, 'item_exists', ['this product already exists', 'bidhaa hii tayari ipo']);
      outcome.pricedExisting += 1;
      return true;
    }
    const keepsBarcode = known !== undefined || catalog.hasFreeBarcode(input);
    const item = known ?? saveItem(catalog, keepsBarcode ? input : { ...input, barcode: '' });
    if (!known) outcome.imported += 1;
    context.db.transaction(() => {
      if (known) keepFirstCost(context, known, input);
      addOpeningStock(context, item, known ? inUnitOf(context, known, input) : input);
    });
    if (known) outcome.stockedExisting += 1;
    return keepsBarcode;
  }

  let kept = 0;
  for (const [place, fields] of rows.entries()) {
    const index = start + place;
    const { row, name } = v.parse(rowLabel, fields);
    const tell = (text: string) => `Row ${row ?? index + 2}${name && ` ("${name}")`}: ${text}`;
    try {
      if (importRow(validate(newItemInput, fields))) continue;
      kept += 1;
      const note = inBoth([
        'added without its barcode, which another item has',
        'imeongezwa bila msimbopau wake, ambao bidhaa nyingine inao',
      ]);
      outcome.errors.push({ index, row, name, error: tell(note) });
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      const error = CODED_REFUSALS.includes(failure.error) ? failure.error : tell(failure.message);
      outcome.errors.push({ index, row, name, error });
    }
  }
  return { ...outcome, failed: outcome.errors.length - kept };
}
