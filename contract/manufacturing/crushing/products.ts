/*
 * Finds the product that a typed label means, reads mix recipes from text, and derives a size
 * label and an inventory item from a product. Lookups go from exact to loose: `productNamed`
 * compares names as written, and `crushingMatchProduct` tries that first before it compares slugs.
 * The list of products comes from the caller.
 */
import { startingTaxIn } from '#contract/inventory/charged-tax.ts';
import { isSameName } from '#contract/name-key.ts';
import { type Product, type ProductKind, slugOf } from './settings.ts';

const LONGEST_SKU = 40;

/** What the trade also calls the default products. */
const CRUSHING_PRODUCT_ALIASES = new Map([
  ['3-4', 'threequarter'],
  ['20mm', 'threequarter'],
  ['1-2', 'half'],
  ['chips', 'chippings'],
  ['stone-dust', 'dust'],
  ['vumbi', 'dust'],
  ['crr', 'crr'],
  ['mawe', 'boulders'],
]);

/**
 * A stated kind wins. Without one, a product that has a `mix` counts as a mix, even if that is
 * empty.
 */
export const kindOf = ({ kind, mix }: Product): ProductKind => kind ?? (mix ? 'mix' : 'base');

/** The product whose name, or else one of whose earlier names, is exactly this. */
export function productNamed(products: readonly Product[], label: string): Product | undefined {
  return products.find(({ name }) => name === label) ?? products.find(({ aliases }) => aliases?.includes(label));
}

export const currentName = (products: readonly Product[], label: string) =>
  productNamed(products, label)?.name ?? label;

/** The product meant by a loosely typed label. */
export function crushingMatchProduct(products: readonly Product[], label: string): Product | undefined {
  // `slugOf` gives "item" for text without letters or digits, so a blank label could otherwise
  // match a product whose slug is "item".
  if (!label.trim()) return undefined;
  const isIt = (name: string) => slugOf(name) === slugOf(label);
  return (
    productNamed(products, label) ??
    products.find(({ name }) => isIt(name)) ??
    products.find(({ aliases }) => aliases?.some(isIt)) ??
    products.find(({ id }) => id === CRUSHING_PRODUCT_ALIASES.get(slugOf(label)))
  );
}

/** Reads "half=0.5, Dust=0.5". Nothing when no pair is valid. */
export function crushingParseMix(text: string, products: readonly Product[]): Record<string, number> | undefined {
  const bases = products.filter((product) => kindOf(product) === 'base');
  const pairs = text.split(/[,;]/).flatMap((piece) => {
    const [left = '', right, extra] = piece.split('=').map((part) => part.trim());
    const fraction = Number(right);
    // `Number` gives NaN for a missing right side and 0 for an empty one, so "Dust", "Dust=" and
    // "Dust=1=2" are all dropped without spoiling the other pairs.
    if (!left || extra !== undefined || !Number.isFinite(fraction) || fraction <= 0) return [];
    const base = bases.find(({ id, name }) => id === left || isSameName(name, left));
    // A name that is no base product keeps its slug as key. Of two pairs with the same key, the
    // later one counts.
    return [[base?.id ?? slugOf(left), fraction] as const];
  });
  return pairs.length > 0 ? Object.fromEntries(pairs) : undefined;
}

export function crushingInferProductSizeLabel({ sizeLabel, name }: Product): string {
  // "Stone 14 - 20 mm" gives "14–20 mm". Without a band in the name the result is empty.
  const [band = ''] = /\d+\s*[-–]\s*\d+\s*mm|≤\s*\d+\s*mm/i.exec(name) ?? [];
  return sizeLabel || band.replace(/\s*[-–]\s*/, '–').replaceAll(/\s+/g, ' ');
}

export function inventoryItemFor(name: string, company: Parameters<typeof startingTaxIn>[0]) {
  const sku = `CRUSH-${name.replaceAll(/[^a-z\d]+/gi, '-')}`.toUpperCase().slice(0, LONGEST_SKU);
  const tax = startingTaxIn(company);
  return { sku, name, unitOfMeasure: 't', trackingMode: 'stocked', itemType: 'goods', ...tax } as const;
}
