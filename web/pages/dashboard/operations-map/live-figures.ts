/*
 * Gathers the figures of the map's boxes into one object by handing each loaded source to the
 * function that words it. A source that is absent or not loaded adds nothing, so its boxes stay
 * without lines while the others show theirs.
 */
import type { OverviewSources } from '#features/business-overview/overview-sources.ts';
import { fetchStockItems } from '#features/financial-data/stock-items.ts';
import { dataOf, type Loadable } from '#ui/feedback/loaded.tsx';
import { branchResource, yearsResults } from '../dashboard-sources.ts';
import {
  contactFigures,
  invoiceFigures,
  ledgerFigures,
  staffFigures,
  stockFigures,
  type BoxFigures,
} from './map-figures.ts';

const stockItems = branchResource(fetchStockItems);

function onceLoaded<Data>(source: Loadable<Data> | undefined, figuresOf: (data: Data) => BoxFigures): BoxFigures {
  const data = dataOf(source);
  // An empty list is truthy and still gives figures, such as a count of 0.
  return data ? figuresOf(data) : {};
}

/** The figures of the boxes whose module has answered. */
export function liveFigures(sources: OverviewSources): BoxFigures {
  // The functions fill different boxes, so the order of the spreads decides nothing.
  return {
    ...onceLoaded(yearsResults, ledgerFigures),
    ...onceLoaded(sources.stock && stockItems, stockFigures),
    ...onceLoaded(sources.billed ?? sources.invoices, invoiceFigures),
    ...onceLoaded(sources.contacts, contactFigures),
    ...onceLoaded(sources.employees, staffFigures),
  };
}
