import { CATALOGUE_TYPES } from '#contract/manufacturing/action.ts';
import { joined } from '#core/requests/joined.ts';
import { catalogue as inventory } from '../item-catalogue/catalogue.ts';
import { actionsOf, readFrom } from '../manufacturing-records/action-data.ts';
import { carriedCosts, parseMaterials, type UnitCosts, unitCostsOf } from '../manufacturing-records/materials.ts';
import { type CatalogueItem, parseCatalogue } from './catalogue-item.ts';

export interface CostedCatalogue {
  items: CatalogueItem[];
  costs: UnitCosts;
}

export const materialLines = readFrom(['stock-receive'], parseMaterials);

/** Whole or not at all: a save looks through it for the same name. */
export const catalogueItems = readFrom(CATALOGUE_TYPES, parseCatalogue);

const lists = CATALOGUE_TYPES.map(actionsOf);

/**
 * What did arrive: the food can be sold while the drinks can't be read. It can be shown and charged without its costs, but
 * none is worked out from only some of the receipts.
 */
export const costedCatalogue = joined(
  [],
  (): CostedCatalogue => ({
    items: parseCatalogue(lists.flatMap((list) => list.data ?? [])),
    costs: new Map(materialLines.data && [...carriedCosts(inventory.data ?? []), ...unitCostsOf(materialLines.data)]),
  }),
  [...lists, materialLines],
);
