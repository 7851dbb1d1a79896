import type { ComponentChildren } from 'preact';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { onlyMatch, type Option } from '#ui/form/options/options.ts';
import { Row } from '#ui/screen/layout.tsx';
import { catalogue as inventory, isOnSale } from '../item-catalogue/catalogue.ts';

export const notInStock = () => lang('Not in stock', 'Haipo kwenye stoki');

export const inInventory = (name: string): Item | undefined =>
  inventory.data?.find((item) => isSameName(item.name, name));

/** Nothing is while the inventory is not known. */
export function isNotInStock(name: string): boolean {
  const item = inInventory(name);
  return Boolean(inventory.data) && !(item && holdsStock(item));
}

/** The goods of Inventory. */
export const stockedGoods = (): (Option & { unit: string | undefined })[] =>
  (inventory.data ?? [])
    .filter((item) => isOnSale(item) && holdsStock(item))
    .map(({ name, unitOfMeasure }) => ({ value: name, label: name, unit: unitOfMeasure }));

interface MarkProps<Known extends Option> {
  name: string;
  words: string;
  /** Where the one that is probably meant is looked for. */
  known: readonly Known[];
  take: (meant: Known) => void;
  children?: ComponentChildren;
}

/** Records find their goods by name, so this stands beside a typed one that finds none. */
export function NameMark<Known extends Option>({ name, words, known, take, children }: MarkProps<Known>) {
  const meant = onlyMatch(known, name);
  return (
    <Row>
      <Text tone="warning" size="small">
        {words}
      </Text>
      {meant && (
        <Button size="small" variant="link" onClick={() => take(meant)}>
          {meant.label}
        </Button>
      )}
      {children}
    </Row>
  );
}
