/** The names that people give to one unit, and how much of its measure it is. */
type NamedUnit = readonly [measure: string, size: number, names: string];

const UNITS: readonly NamedUnit[] = [
  ['weight', 0.001, 'g gram grams gramu'],
  ['weight', 1, 'kg kgs kilo kilos kilogram kilograms kilogramu'],
  ['weight', 1000, 'tonne tonnes ton tons tani'],
  ['volume', 0.001, 'ml millilitre millilitres milliliter milliliters mililita'],
  ['volume', 1, 'ltr ltrs lt l litre litres liter liters lita'],
  ['pieces', 1, 'pcs pc piece pieces kipande vipande'],
  ['pieces', 12, 'dozen dozens dazeni'],
  ['bags', 1, 'bag bags sack sacks mfuko mifuko gunia magunia'],
  ['boxes', 1, 'box boxes boksi'],
  ['packs', 1, 'pack packs pakiti'],
  ['bottles', 1, 'bottle bottles chupa'],
  ['tins', 1, 'tin tins kopo makopo'],
  ['crates', 1, 'crate crates kreti'],
];

const BY_NAME = new Map(
  UNITS.flatMap(([measure, size, names]) => names.split(' ').map((name) => [name, { measure, size }] as const)),
);

const plain = (unit = '') => unit.trim().toLowerCase().replace(/\.$/, '');

/** 500 ml are 0.5 ltr. Nothing where the two can't be compared, as bags and kg. A missing unit is the other one. */
export function countedIn(wanted: string | undefined, quantity: number, unit: string | undefined): number | undefined {
  const [from, to] = [plain(unit), plain(wanted)];
  if (!from || !to || from === to) return quantity;
  const [given, asked] = [BY_NAME.get(from), BY_NAME.get(to)];
  if (!given || given.measure !== asked?.measure) return undefined;
  return Number(((quantity * given.size) / asked.size).toPrecision(12));
}

/**
 * What a record's quantity is in the unit of its item; nothing where only the member can tell. "pcs" is what an item
 * starts with, so it takes any other measure as it stands.
 */
export function inItemUnit(itemUnit: string | undefined, quantity: number, unit: string): number | undefined {
  return countedIn(itemUnit, quantity, unit) ?? (plain(itemUnit) === 'pcs' ? quantity : undefined);
}
