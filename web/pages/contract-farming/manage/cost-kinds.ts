/*
 * Builds the lists of work kinds and expense categories that forms offer, and tells whether a kind
 * of work uses stock. Each list is a function, so its labels are looked up when a form asks and
 * not once at import.
 */
import { costKindLabel, storedCostKind } from '#features/financial-data/cost-kinds.ts';

const offered = (texts: string) => () => texts.split(', ').map((value) => ({ value, label: costKindLabel(value) }));

export const practiceKinds = offered(
  'herbicide, pesticide, fertilizer, plant, labour, scouting, harvest, irrigation, pruning, spraying, land prep, ' +
    'transport, other',
);
export const activityKinds = offered(
  'Labour, Land prep, Planting, Fertilizer, Herbicide, Pesticide, Irrigation, Scouting, Pruning, Harvest, Transport, Other',
);
export const expenseCategories = offered('inputs, fuel, transport, equipment, repairs, land rent, storage, other');

/** A formula calls planting "plant", and so does the work that was planned from it. */
const KINDS_THAT_USE_STOCK = new Set(['herbicide', 'pesticide', 'spraying', 'fertilizer', 'planting', 'plant']);

/**
 * The kind is lower-cased before the lookup, so the set must hold lower-case words only.
 */
export const usesStock = (kind?: string) => KINDS_THAT_USE_STOCK.has(storedCostKind(kind).toLowerCase());
