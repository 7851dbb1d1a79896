/*
 * Fetches the company's goods and reduces differently shaped item records to a quantity, a unit
 * cost in shillings and an optional reorder level. A failed reply is passed on, and no rates are
 * loaded for it.
 */
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { asCarried, loadRatesFor, restate } from './restate.ts';
import { pageScope } from './statement-requests.ts';

export interface StockItem {
  quantity: number;
  /** In shillings. */
  unitCost: number;
  reorderLevel?: number;
}

type Quantities = 'quantityOnHand' | 'quantity' | 'stock' | 'reorderLevel' | 'reorderPoint';
type Costs = 'averageUnitCost' | 'unitCost' | 'costPrice' | 'price';
/** Older records hold them under other names. */
type ItemReply = Partial<Record<Quantities | Costs | 'bookRate', number>> & {
  itemType?: string;
  currencyCode?: string;
};

/** Services and packages hold no stock, so they can never be out of it. */
const isGoods = ({ itemType = 'goods' }: ItemReply) => itemType === 'goods';

export async function fetchStockItems() {
  const reply = await companyData.call('GET /inventory/items', pageScope());
  // The list may be the reply itself or sit under `items` or `data`; a reply with neither counts
  // as empty.
  const result = mapResult(reply, (page): ItemReply[] =>
    (Array.isArray(page) ? page : (page.items ?? page.data ?? [])).filter(isGoods),
  );
  // Awaited first, because the mapping below restates costs synchronously and cannot wait for
  // rates.
  if (result.ok) await loadRatesFor(result.data);
  // The first name that holds a value wins, and zero is a value: `quantityOnHand` 0 beside
  // `quantity` 5 gives 0.
  return mapResult(result, (items) =>
    items.map((item): StockItem => ({
      quantity: item.quantityOnHand ?? item.quantity ?? item.stock ?? 0,
      unitCost: restate(asCarried(item), item.averageUnitCost ?? item.unitCost ?? item.costPrice ?? item.price),
      reorderLevel: item.reorderLevel ?? item.reorderPoint,
    })),
  );
}
