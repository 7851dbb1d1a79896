import type { StockBalance } from '#contract/inventory/stock.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { inBranch } from '../branch-select.tsx';
import type { StockLocation } from '../stock-locations/location-rules.ts';
import type { ImportItem } from './rows-to-items.ts';

/**
 * A list that is imported again, for its new prices, would put the goods of one shop into another as well, also those that
 * are sold out by now; but a second shop's own list may look the same. Answers the items without their quantities where the
 * member says so.
 */
export async function askForSecondStock(
  items: readonly ImportItem[],
  destination: StockLocation,
  locations: readonly StockLocation[],
): Promise<Result<ImportItem[]>> {
  const isUnplaced = ({ quantity = 0, warehouseId }: ImportItem) => quantity > 0 && !warehouseId;
  if (!items.some(isUnplaced)) return succeed([...items]);
  const everywhere = { ...inBranch(''), cache: 'no-store' } as const;
  const read = await companyData.rows('GET /inventory/stock-balances', 'balances', everywhere);
  if (!read.ok) return read;
  const bySku = Map.groupBy(read.data, ({ sku }) => nameKey(sku));
  const byName = Map.groupBy(read.data, ({ itemName }) => nameKey(itemName));
  // Some servers count a branch as a whole.
  const isIn = (place: StockLocation) => (row: StockBalance) =>
    row.warehouseId ? row.warehouseId === place.id : row.branchId === place.branchId;
  const elsewhere = new Map(
    items.flatMap((item) => {
      // What is sold out keeps its balance, of 0. What never had stock has none.
      const held = (item.sku ? bySku.get(nameKey(item.sku)) : byName.get(nameKey(item.name))) ?? [];
      return isUnplaced(item) && held.length > 0 && !held.some(isIn(destination)) ? [[item, held] as const] : [];
    }),
  );
  const count = elsewhere.size;
  if (count === 0) return succeed([...items]);

  const rows = [...elsewhere.values()].flat();
  const nameOf = ({ name, label }: StockLocation) =>
    locations.filter((place) => place.name === name).length > 1 ? label : name;
  const named = locations.filter((place) => rows.some(isIn(place))).map(nameOf);
  const places = named.join(', ') || lang('a closed location', 'eneo lililofungwa');
  const here = nameOf(destination);
  const question = lang(
    `${count} of these products already ${count === 1 ? 'has' : 'have'} stock in ${places}, or had it there. Are the quantities in this file in ${here} as well?`,
    `Bidhaa ${count} kati ya hizi zina stoki katika ${places}, au ziliwahi kuwa nayo. Je, kiasi kilicho kwenye faili hili kipo ${here} pia?`,
  );
  const answers = { okText: lang('Yes', 'Ndiyo'), cancelText: lang('No', 'Hapana') };
  const isMore = await vxConfirm(question, answers);
  return succeed(items.map((item) => (isMore || !elsewhere.has(item) ? item : { ...item, quantity: 0 })));
}
