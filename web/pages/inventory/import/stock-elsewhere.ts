/*
 * Asks whether goods that already lie in other places are in the destination too. It looks for
 * items with a quantity but no location, reads the balances and matches them by code or name. A
 * failed read is handed back in place of a list; otherwise the answer is a new list in the same
 * order.
 */
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import type { ImportItem } from '#features/item-import/rows-to-items.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { AS_IT_IS_NOW, readBalances } from '../catalog/inventory-data.ts';
import type { StockLocation } from '../locations/location-rules.ts';
import { locationName } from '../locations/stock-locations.ts';

/**
 * A list that is imported again, for its new prices, would put the goods of one shop into another as well; but a second
 * shop's own list may look the same. Answers the items without their quantities where the member says so.
 */
export async function askForSecondStock(
  items: readonly ImportItem[],
  destination: StockLocation,
): Promise<Result<ImportItem[]>> {
  const isUnplaced = ({ quantity = 0, warehouseId }: ImportItem) => quantity > 0 && !warehouseId;
  if (!items.some(isUnplaced)) return succeed([...items]);
  const read = await readBalances({ branchId: '', warehouseId: '' }, AS_IT_IS_NOW);
  if (!read.ok) return read;
  const bySku = Map.groupBy(read.data, ({ sku }) => nameKey(sku));
  const byName = Map.groupBy(read.data, ({ itemName }) => nameKey(itemName));
  // A balance without a warehouse is compared by its branch instead.
  const isThere = ({ warehouseId, branchId }: (typeof read.data)[number]) =>
    warehouseId ? warehouseId === destination.id : branchId === destination.branchId;
  const elsewhere = new Map(
    items.flatMap((item) => {
      // A code decides alone: an item whose code no balance has is not looked up by name.
      const held = (item.sku ? bySku.get(nameKey(item.sku)) : byName.get(nameKey(item.name))) ?? [];
      const others = held.filter(({ quantityOnHand }) => quantityOnHand > 0);
      // Searches held, not others, so a balance of 0 at the destination counts as being there: 0
      // here and 10 elsewhere raises no question.
      return isUnplaced(item) && others.length > 0 && !held.some(isThere) ? [[item, others] as const] : [];
    }),
  );
  const count = elsewhere.size;
  if (count === 0) return succeed([...items]);

  const places = [...new Set([...elsewhere.values()].flat().map(locationName))].join(', ');
  const question = lang(
    `${count} of these products already ${count === 1 ? 'holds' : 'hold'} stock in ${places}. Is there as much in ${destination.name} as well?`,
    `Bidhaa ${count} kati ya hizi tayari zina stoki katika ${places}. Je, ${destination.name} pia kuna kiasi hicho?`,
  );
  const answers = { okText: lang('Yes', 'Ndiyo'), cancelText: lang('No', 'Hapana') };
  const isMore = await vxConfirm(question, answers);
  // The map is keyed by the item objects themselves, so the lookup needs the same objects, not
  // copies. A "No" sets 0 for the items asked about and leaves the rest as they were.
  return succeed(items.map((item) => (isMore || !elsewhere.has(item) ? item : { ...item, quantity: 0 })));
}
