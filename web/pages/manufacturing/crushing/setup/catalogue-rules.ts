import { crushingParseMix } from '#contract/manufacturing/crushing/products.ts';
import { freeId, type Product, type ProductKind } from '#contract/manufacturing/crushing/settings.ts';
import { isSameName } from '#contract/name-key.ts';

interface Named {
  id: string;
  name: string;
}

export interface ProductValues {
  name: string;
  kind: ProductKind;
  sizeLabel: string;
  mix: string;
  royalty: number | null;
}

export const isNameTaken = (list: readonly Named[], name: string, ownId?: string) =>
  list.some((entry) => entry.id !== ownId && isSameName(entry.name, name));

/** The list with the entry of that id changed, or with a new one at its end. */
export function withEntry<Entry extends Named>(
  list: readonly Entry[],
  { id, name }: { id: string | undefined; name: string },
  entryOf: (named: Named, stored?: Entry) => Entry,
): Entry[] {
  const stored = list.find((entry) => entry.id === id);
  const entry = entryOf({ id: stored?.id ?? freeId(name, list), name: name.trim() }, stored);
  return stored ? list.map((other) => (other === stored ? entry : other)) : [...list, entry];
}

/** Records carry a product's name, so the one that it had before stays among its aliases. */
export function productOf(
  values: ProductValues,
  products: readonly Product[],
  named: Named,
  stored?: Product,
): Product {
  const earlier = stored && stored.name !== named.name && [...new Set([...(stored.aliases ?? []), stored.name])];
  return {
    ...stored,
    ...named,
    ...(earlier && { aliases: earlier }),
    kind: values.kind,
    sizeLabel: values.sizeLabel.trim() || undefined,
    mix: values.kind === 'mix' ? crushingParseMix(values.mix, products) : undefined,
    madiniRoyaltyPerTrip: values.royalty || undefined,
  };
}
