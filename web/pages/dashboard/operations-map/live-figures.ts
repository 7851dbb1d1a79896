import { mapResult } from '#core/request.ts';
import { companyData } from '#core/session/company-data.ts';
import type { OverviewSources } from '#features/business-overview/overview-sources.ts';
import { loadRatesFor, restate } from '#features/financial-data/restate.ts';
import { pageQuery } from '#features/financial-data/statement-requests.ts';
import { dataOf, type Loadable } from '#ui/loaded.tsx';
import { branchResource, yearsResults } from '../dashboard-sources.ts';
import {
  contactFigures,
  invoiceFigures,
  ledgerFigures,
  staffFigures,
  stockFigures,
  type BoxFigures,
  type StockItem,
} from './map-figures.ts';

type Quantities = 'quantityOnHand' | 'quantity' | 'stock' | 'reorderLevel' | 'reorderPoint';
type Costs = 'averageUnitCost' | 'unitCost' | 'costPrice' | 'price';
/** Older records hold them under other names. */
type ItemReply = Partial<Record<Quantities | Costs, number>> & { itemType?: string; currencyCode?: string };

const stockItems = branchResource(async () => {
  const reply = await companyData.call('GET /inventory/items', { query: pageQuery() });
  const result = mapResult(reply, (page): ItemReply[] =>
    Array.isArray(page) ? page : (page.items ?? page.data ?? []),
  );
  if (result.ok) await loadRatesFor(result.data);
  return mapResult(result, (items) =>
    items
      // Services and packages hold no stock, so they can never be out of it.
      .filter(({ itemType = 'goods' }) => itemType === 'goods')
      .map((item): StockItem => ({
        quantity: item.quantityOnHand ?? item.quantity ?? item.stock ?? 0,
        unitCost: restate(item, item.averageUnitCost ?? item.unitCost ?? item.costPrice ?? item.price),
        reorderLevel: item.reorderLevel ?? item.reorderPoint,
      })),
  );
});

function onceLoaded<Data>(source: Loadable<Data> | undefined, figuresOf: (data: Data) => BoxFigures): BoxFigures {
  const data = dataOf(source);
  return data ? figuresOf(data) : {};
}

/** The figures of the boxes whose module has answered. */
export function liveFigures(sources: OverviewSources): BoxFigures {
  return {
    ...onceLoaded(yearsResults, ledgerFigures),
    ...onceLoaded(sources.stock && stockItems, stockFigures),
    ...onceLoaded(sources.invoices, invoiceFigures),
    ...onceLoaded(sources.contacts, contactFigures),
    ...onceLoaded(sources.employees, staffFigures),
  };
}
