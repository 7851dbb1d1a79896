import { CATALOGUE_TYPES } from '#contract/manufacturing/action.ts';
import { joined } from '#core/requests/joined.ts';
import { catalogue as inventory } from '../item-catalogue/catalogue.ts';
import { readFrom } from '../manufacturing-records/action-data.ts';
import { carriedCosts, parseMaterials, type UnitCosts, unitCostsOf } from '../manufacturing-records/materials.ts';
import { type CatalogueItem, parseCatalogue } from './catalogue-item.ts';

export interface CostedCatalogue {
  items: CatalogueItem[];
  costs: UnitCosts;
}

export const materialLines = readFrom(['stock-receive'], parseMaterials);

export const catalogueItems = readFrom(CATALOGUE_TYPES, parseCatalogue);

export const costedCatalogue = joined([catalogueItems, materialLines], (): CostedCatalogue => ({
  items: catalogueItems.data ?? [],
  costs: new Map([...carriedCosts(inventory.data ?? []), ...unitCostsOf(materialLines.data ?? [])]),
}));
