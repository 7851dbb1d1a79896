import { toOptions } from '#ui/form/options.ts';

const suggest = (texts: string) => toOptions(texts.split(', '));

export const UNITS = suggest('kg, bag, litre, tonne, crate, bunch, piece, tree, row, acre, day');
export const INPUTS = suggest('DAP, Urea, NPK, CAN, Manure, Glyphosate, Insecticide, Fungicide, Seed, Diesel');
export const PRACTICE_KINDS = suggest(
  'herbicide, pesticide, fertilizer, plant, labour, scouting, harvest, irrigation, pruning, spraying, land prep, ' +
    'transport, other',
);
export const ACTIVITY_KINDS = suggest(
  'Labour, Land prep, Planting, Fertilizer, Herbicide, Pesticide, Irrigation, Scouting, Pruning, Harvest, Transport, Other',
);
export const EXPENSE_CATEGORIES = suggest('inputs, fuel, transport, equipment, repairs, land rent, storage, other');
