import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { findItems, itemsNamed, knownMatches } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import type { Field } from '#ui/form/field.ts';
import { ITEM_BOX } from '#ui/form/next-box.ts';
import { Combobox } from '#ui/form/options/combobox.tsx';
import { useOptionSource } from '#ui/form/options/use-option-source.ts';
import { useControl } from '#ui/form/use-control.ts';
import { cataloguePrice, type Pricing } from './catalogue-pricing.ts';

export function itemSummary(item: Item): string {
  const onHand = `${formatQuantity(item.quantityOnHand)} ${item.unitOfMeasure ?? ''}`.trim();
  const stock = holdsStock(item) && item.quantityOnHand !== undefined && lang(`${onHand} in stock`, `zipo ${onHand}`);
  return dotted(item.sku, stock);
}

function itemOption(item: Item, prices: Pricing['prices']) {
  return {
    value: item.itemId,
    label: item.name,
    sub: itemSummary(item),
    aside: formatMoney(cataloguePrice(item, prices), item.currencyCode),
    also: [item.sku, item.barcode],
    item,
  };
}

async function search(text: string, prices: Pricing['prices']) {
  return mapResult(await findItems(text), (items) => items.map((item) => itemOption(item, prices)));
}

interface ItemNameFieldProps {
  field: Field<string>;
  /** Of the item whose name it is. */
  itemId?: string | undefined;
  /** Gives the prices to show, and the currency in which a new item starts. */
  pricing: () => Pick<Pricing, 'prices' | 'currencyCode'>;
  /** `isTyped` when its name or code was typed and the box left, perhaps for the next one already. */
  onPick: (item: Item, isTyped?: boolean) => void;
  /** Invites free text as much as a pick. */
  invitesOneOff?: boolean | undefined;
}

/** A line's name: an item found in the catalogue or added to it, or free text. */
export function ItemNameField({ field, itemId, pricing, onPick, invitesOneOff }: ItemNameFieldProps) {
  const look = {
    class: ITEM_BOX,
    'aria-label': WORDS.item(),
    placeholder: invitesOneOff
      ? lang('Search items or type description...', 'Tafuta bidhaa au andika maelezo...')
      : lang('Type or click to select an item.', 'Andika au bofya kuchagua bidhaa.'),
    noMatch: lang('No matching items', 'Hakuna bidhaa inayolingana'),
  };
  const control = useControl({ ...look, field });
  const source = useOptionSource({ search: (text: string) => search(text, pricing().prices) });

  // A quick typist, or a scanner, presses Enter before the search has begun. A whole name or code comes first.
  const matches: typeof source.matches = (found, text, limit) => {
    const optionOf = (item: Item) => itemOption(item, pricing().prices);
    const others = source.loading && text ? knownMatches(text).map(optionOf) : source.matches(found, text, limit);
    const named = itemsNamed(text).map(optionOf);
    return [...named, ...others.filter(({ value }) => !named.some((item) => item.value === value))];
  };

  async function create(prefillName: string) {
    const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
    await openUnifiedAddItemModal({
      prefillName,
      defaultCurrency: pricing().currencyCode,
      onSaved: (item) => onPick(item),
    });
    return undefined;
  }

  return (
    <FieldFrame of={look} control={control}>
      <Combobox
        of={{ ...look, create }}
        attributes={control.attributes}
        source={{ ...source, matches }}
        text={control.value}
        chosen={itemId}
        freeText
        prefersMatch
        onType={control.set}
        onChoose={(_option, found, isTyped) => found && onPick(found.item, isTyped)}
      />
    </FieldFrame>
  );
}
