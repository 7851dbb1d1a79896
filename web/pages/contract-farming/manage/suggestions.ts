/*
 * Supplies suggestion lists for form fields. The units are built once at load, while `inputs` is a
 * function so that each call uses the current language.
 */
import { toOptions } from '#ui/form/options/options.ts';
import { practiceText } from './practice-text.ts';

const suggest = (texts: string) => toOptions(texts.split(', '));

export const UNITS = suggest('kg, bag, litre, tonne, crate, bunch, piece, tree, row, acre, day');
const INPUTS = ['DAP', 'Urea', 'NPK', 'CAN', 'Manure', 'Glyphosate', 'Insecticide', 'Fungicide', 'Seed', 'Diesel'];

export const inputs = () => toOptions(INPUTS.map((name) => practiceText(name)));
