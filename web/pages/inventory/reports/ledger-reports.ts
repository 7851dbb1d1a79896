/*
 * Builds the reports that depend on stock movements: closing stock for a day, goods received and
 * transfers. All take the same view of items, ledger, place and period, and each uses only the
 * parts it needs. Closing stock is worked back from today's quantities, whereas the other two pick
 * out the movements within the period. The result is plain report data with figures, headers and
 * rows, where the cells of a row must follow the order of the headers.
 */
import { today } from '#contract/calendar-day.ts';
import { roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import type { StockPlace } from '../catalog/inventory-data.ts';
import { averageCost, invTzs } from '../catalog/item-money.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { locationName } from '../locations/stock-locations.ts';
import { canonicalType } from '../stock/movement-rules.ts';
import { closingStock } from './closing-stock.ts';
import { costHeader, productHeader } from './position-reports.ts';

/**
 * The quantities on the items belong to `place`, so the two must be changed together, or closing
 * stock would take one place's movements from another's stock.
 */
export interface LedgerView {
  items: readonly StockItem[];
  /** Latest first. */
  ledger: readonly StockMovement[];
  /** Whose quantities the items have. */
  place: StockPlace;
  /**
   * Null means that no period is set; the closing report then uses today.
   */
  range: Period | null;
}

const dateHeader = () => WORDS.date();
const placeHeader = () => lang('Warehouse', 'Ghala');
const referenceHeader = () => lang('Ref', 'Kumb.');
const placeOf = (movement: StockMovement) => locationName(movement) || lang('Main', 'Kuu');

/** A month that is still running closes today. */
export const closingDay = (range: Period | null) => (range && range.end < today() ? range.end : today());

/**
 * Only the end of the period matters here, not its start. The unit cost is the closing value
 * spread over the quantity: 40 units worth 100,000 give 2,500. With nothing left, or less than
 * nothing, that division makes no sense, so the item's average cost of today stands in.
 */
export function dailyClosingReport({ items, ledger, place, range }: LedgerView): Report {
  const day = closingDay(range);
  const rows = closingStock(items, ledger, day, place).map(({ item, quantity, value }) => ({
    name: item.name,
    quantity,
    value,
    cost: quantity > 0 ? value / quantity : averageCost(item),
  }));
  const closingValue = lang('Closing value', 'Thamani ya kufunga');
  return {
    title: lang('Daily Closing Stock — ', 'Stoki ya Kufunga Siku — ') + formatCalendarDate(day),
    kpis: [
      { label: lang('As of', 'Hadi'), value: formatCalendarDate(day) },
      { label: lang('Products', 'Bidhaa'), value: rows.length },
      { label: closingValue, value: moneyCell(sumBy(rows, ({ value }) => value)) },
    ],
    headers: [productHeader(), lang('Closing qty', 'Idadi ya kufunga'), costHeader(), closingValue],
    rows: rows.map(({ name, quantity, cost, value }) => [name, quantity, moneyCell(cost), moneyCell(value)]),
  };
}

/**
 * A movement without a type is treated as a plain `in`. A plain `in` counts only if its direction
 * is also `in`, while a purchase receipt counts whatever its direction.
 */
function isGoodsReceived({ movementType, direction }: StockMovement): boolean {
  const type = canonicalType(movementType || 'in');
  return type === 'purchase_receipt' || (type === 'in' && direction === 'in');
}

/** Goods that went back to their supplier count against what came. */
const isReturned = ({ movementType }: StockMovement) => canonicalType(movementType || 'in') === 'purchase_return';

/**
 * Returns stay in the list as negative rows. A receipt of 10 and a return of 3 make 7 units
 * received but only 1 receipt, because the receipt count takes positive quantities alone.
 */
export function purchasingReport({ items, ledger, range }: LedgerView): Report {
  const itemsById = new Map(items.map((item) => [item.itemId, item]));
  const receipts = ledger
    .filter((movement) => isGoodsReceived(movement) || isReturned(movement))
    .filter((movement) => inPeriod(movement.occurredAt, range))
    .map((movement) => {
      // The movement's item may not be in the list. The name then comes from the movement or,
      // failing that, is the item's id.
      const item = itemsById.get(movement.itemId);
      const quantity = isReturned(movement) ? -movement.quantity : movement.quantity;
      // As the books took it, whatever a dollar costs today.
      const estimate = () => invTzs(quantity * (movement.unitCost || item?._avgCost || 0), item ?? {});
      // The estimate runs only if the book value is missing or 0. It uses the movement's own unit
      // cost, then the item's average, then 0.
      const value = movement.bookValue || estimate();
      return { ...movement, quantity, itemName: movement.itemName || item?.name || movement.itemId, value };
    });
  const estimatedValue = lang('Est. value', 'Makadirio ya thamani');
  return {
    kpis: [
      {
        label: lang('Purchase receipts', 'Mapokezi ya manunuzi'),
        value: receipts.filter(({ quantity }) => quantity > 0).length,
      },
      {
        label: lang('Units received', 'Idadi iliyopokelewa'),
        value: roundQuantity(sumBy(receipts, (row) => row.quantity)),
      },
      { label: estimatedValue, value: moneyCell(sumBy(receipts, (row) => row.value)) },
    ],
    headers: [dateHeader(), productHeader(), lang('Qty in', 'Idadi'), placeHeader(), estimatedValue, referenceHeader()],
    rows: receipts.map((row) => [
      formatCalendarDate(row.occurredAt),
      row.itemName,
      row.quantity,
      placeOf(row),
      moneyCell(row.value),
      row.narration || '—',
    ]),
  };
}

/**
 * Takes every movement whose type starts with `transfer_`; any of them other than `transfer_in` is
 * shown as going out. The items aren't consulted, so a movement without a name of its own shows
 * its item id. The figure at the top is the number of rows listed.
 */
export function transferReport({ ledger, range }: LedgerView): Report {
  const transfers = ledger.filter(
    ({ movementType, occurredAt }) => movementType?.startsWith('transfer_') && inPeriod(occurredAt, range),
  );
  return {
    kpis: [{ label: lang('Transfers', 'Uhamisho'), value: transfers.length }],
    headers: [
      dateHeader(),
      productHeader(),
      lang('Direction', 'Mwelekeo'),
      lang('Qty', 'Idadi'),
      placeHeader(),
      referenceHeader(),
    ],
    rows: transfers.map((row) => [
      formatCalendarDate(row.occurredAt),
      row.itemName || row.itemId,
      row.movementType === 'transfer_in' ? lang('IN', 'IMEINGIA') : lang('OUT', 'IMETOKA'),
      row.quantity,
      placeOf(row),
      row.narration || '—',
    ]),
  };
}
