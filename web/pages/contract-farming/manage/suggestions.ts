import { toOptions } from '#ui/form/options/options.ts';

const suggest = (texts: string) => toOptions(texts.split(', '));

export const UNITS = suggest('kg, bag, litre, tonne, crate, bunch, piece, tree, row, acre, day');
export const INPUTS = suggest('DAP, Urea, NPK, CAN, Manure, Glyphosate, Insecticide, Fungicide, Seed, Diesel');
