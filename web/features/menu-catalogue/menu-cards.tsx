/*
 * Shows catalogue items as cards under category tabs, with price, cost and margin. `MenuCards`
 * picks the items of the wanted types from the costed catalogue and hands them to `Cards`, which
 * keeps the chosen tab, filters by it and works out each cost for `MenuCard`. Pressing a name
 * opens the detail dialog; the edit and delete buttons go to the form module.
 */
import { Pencil, Trash2 } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { useScreenOffer } from '#ui/screen/screen-context.ts';
import { Tabs } from '#ui/screen/tabs.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { moneyText } from '../manufacturing-records/record-money.ts';
import { catalogueItems, type CostedCatalogue, costedCatalogue } from './catalogue-data.ts';
import { type CatalogueItem, itemCost, type ItemUse } from './catalogue-item.ts';
import { costLine, ItemPicture } from './item-picture.tsx';
import { itemTypes } from './item-types.ts';
import '#ui/display/card.css';

/**
 * Both modules are loaded on a press, so the cards appear without waiting for them. Later presses
 * get the module already loaded.
 */
const form = () => import('./catalogue-form.tsx');
const detail = () => import('./catalogue-detail.tsx');

/**
 * The type is asked before the combo flag, so a combo of type `drink` takes the drink's tone,
 * though `kindOf` still words it as a combo.
 */
function toneOf({ itemType, isCombo }: CatalogueItem): Tone {
  if (itemType === 'drink') return 'info';
  if (itemType === 'resale') return 'warning';
  return isCombo ? 'highlight' : 'success';
}

/**
 * `counted` picks the English singular or plural; the Swahili wording is the same for each count.
 */
const itemCount = (count: number) => lang(counted(count, 'item'), `Bidhaa ${count}`);

/**
 * The first that applies wins: combo, the item's own category, the works' product name for food,
 * the label of the type. With `product` "Bricks", food without a category reads "Bricks", while a
 * drink without one reads "Drink".
 */
function kindOf({ isCombo, category, itemType }: CatalogueItem, product?: string): string {
  if (isCombo) return lang('Combo', 'Mchanganyiko');
  return category || (itemType === 'food' && product) || itemTypes.label(itemType);
}

interface Handling {
  /**
   * Hides the edit and delete buttons here, and is passed on to the detail dialog.
   */
  readOnly?: boolean;
  /**
   * Passed to the detail dialog; its mere presence also tells the edit form that the item is
   * charged.
   */
  use?: ItemUse;
  /** What a works calls its products, which are kept as a kitchen keeps its food. */
  product?: string;
}

function MenuCard({ item, cost, readOnly, use, product }: Handling & { item: CatalogueItem; cost: number }) {
  return (
    <article class="card menu-card" aria-label={item.name}>
      <ItemPicture item={item} />
      <div class="menu-card-text">
        <Row gap="tight">
          <Badge tone={toneOf(item)}>{kindOf(item, product)}</Badge>
          {item.isCombo && <Badge>{itemCount(item.comboItems.length)}</Badge>}
        </Row>
        <button
          type="button"
          class="menu-card-name"
          onClick={async () => (await forDialog(detail()))?.viewCatalogueItem(item.id, readOnly, use)}
        >
          {item.name}
        </button>
        {item.description && (
          <Text tone="neutral" size="small">
            {item.description}
          </Text>
        )}
        <div class="menu-card-foot">
          <Stack gap="none">
            {item.price > 0 && (
              <Text strong figure>
                {moneyText(item.price)}
              </Text>
            )}
            <Text tone={item.price > 0 && cost > item.price ? 'danger' : 'neutral'} size="small">
              {costLine(item.price, cost)}
            </Text>
          </Stack>
          {!readOnly && (
            <div class="menu-card-buttons">
              <IconButton
                icon={Pencil}
                size="small"
                label={WORDS.edit()}
                onClick={async () =>
                  void (await forDialog(form()))?.editCatalogueItem(item, { isCharged: Boolean(use) })
                }
              />
              <IconButton
                icon={Trash2}
                size="small"
                label={WORDS.delete()}
                onClick={async () => (await form()).deleteCatalogueItem(item)}
              />
            </div>
          )}
        </div>
      </div>
    </article>
  );
}

/**
 * A combo passes under its own category as well as under `combo`, so the counts on the tabs can
 * add up to more than the number of items.
 */
const passes = (item: CatalogueItem, filter: string) =>
  filter === 'all' || item.category === filter || (filter === 'combo' && item.isCombo);

/**
 * The tabs are "All", the categories in sorted order, then combos if there are some. Two items in
 * "Soups" and a combo without a category give All (3), Soups (2), Combos (1). Items without a
 * category get no tab of their own. Map keys are unique, so a category spelled `combo` shares the
 * combos' tab instead of adding a second one with the same value.
 */
function filtersOf(items: CatalogueItem[]) {
  const categories = new Set(items.map(({ category }) => category).filter(Boolean));
  const labels = new Map([...categories].toSorted().map((category) => [category, category]));
  if (items.some(({ isCombo }) => isCombo)) labels.set('combo', lang('Combos', 'Michanganyiko'));
  return [...new Map([['all', lang('All', 'Zote')], ...labels])].map(([value, label]) => ({
    value,
    label: `${label} (${items.filter((item) => passes(item, value)).length})`,
  }));
}

function Cards({ items, costs, ...handling }: CostedCatalogue & Handling) {
  // Starts again at `all` when `MenuCards` is given other item types, because its key for this
  // component changes with them.
  const [chosen, choose] = useState('all');
  const { mainAction } = useScreenOffer();
  // Must stay below the hooks, which have to run in the same order on each render, and above the
  // average price, which divides by the number of items.
  if (items.length === 0) {
    return (
      <EmptyState action={mainAction && <MainButton action={mainAction} repeated />}>
        {lang(
          'No items yet. Click the + button above to add your first item.',
          'Bado hakuna bidhaa. Bonyeza + kuongeza bidhaa ya kwanza.',
        )}
      </EmptyState>
    );
  }
  const filters = filtersOf(items);
  // The chosen category may vanish when its last item is deleted or moved. All items are shown
  // then, while `chosen` is kept, so the tab is selected again if the category comes back.
  const filter = filters.some(({ value }) => value === chosen) ? chosen : 'all';
  const withRecipes = items.filter(({ recipe }) => recipe.length > 0).length;
  // Items without a fixed price count as 0: prices of 1,000, 2,000 and 0 average 1,000.
  const averagePrice = moneyText(sumBy(items, ({ price }) => price) / items.length);
  return (
    <Stack gap="small">
      <Tabs label={WORDS.category()} options={filters} value={filter} onChange={choose} />
      <Text tone="neutral" size="small">
        {dotted(
          itemCount(items.length),
          lang(counted(withRecipes, 'with a recipe', 'with recipes'), `zenye mapishi ${withRecipes}`),
          `${lang('Avg price:', 'Bei ya wastani:')} ${averagePrice}`,
        )}
      </Text>
      <div class="menu-cards">
        {items
          .filter((item) => passes(item, filter))
          .map((item) => (
            <MenuCard key={item.id} item={item} cost={itemCost(item, items, costs)} {...handling} />
          ))}
      </div>
    </Stack>
  );
}

/** Whether a shelf is empty is known only once all lists have come. */
const wholeCatalogue = joined(
  [catalogueItems, costedCatalogue],
  (): CostedCatalogue => costedCatalogue.data ?? { items: [], costs: new Map() },
);

/** The catalogue's items of some types, in that order, as cards under their categories. */
export function MenuCards({ itemTypes, ...handling }: Handling & { itemTypes: readonly string[] }) {
  useFresh(costedCatalogue, 30_000);
  // Here `itemTypes` is the prop, which hides the imported vocabulary of that name. Undefined
  // before the first data, which also leads to `wholeCatalogue`.
  const hasSome = costedCatalogue.data?.items.some(({ itemType }) => itemTypes.includes(itemType));
  return (
    <Loaded resource={hasSome ? costedCatalogue : wholeCatalogue}>
      {({ items, costs }) => (
        <Cards
          key={itemTypes.join()}
          items={itemTypes.flatMap((type) => items.filter(({ itemType }) => itemType === type))}
          costs={costs}
          {...handling}
        />
      )}
    </Loaded>
  );
}
