/*
 * Shows one shelf of the catalogue as cards. The active section picks a title, a set of item types
 * and an add action together, and the screen passes the types on to the cards. The add action has
 * a second use: when it is missing, the cards turn read-only.
 */
import { lang } from '#core/language.ts';
import { activeSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { MenuCards } from '#features/menu-catalogue/menu-cards.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { isRestaurant } from '../../frame/plant-mode.ts';
import { modeWords } from '../mode-words.ts';

/**
 * Any section other than 'drinks' and 'resale' ends at the last return, so an unknown section
 * still gets the food and combo shelf.
 */
function shelfOf(section: string) {
  const words = modeWords();
  if (section === 'drinks') {
    return {
      title: lang('Drinks', 'Vinywaji'),
      types: ['drink'],
      add: flowAction('drink-item', lang('Add Drink', 'Ongeza Kinywaji')),
    };
  }
  if (section === 'resale') {
    return {
      title: words.resale,
      types: ['resale'],
      add: flowAction('resale-item', lang('Add Item', 'Ongeza Bidhaa')),
    };
  }
  return { title: words.catalogue, types: ['food', 'combo'], add: flowAction('menu-item', words.addProduct) };
}

export function View() {
  useFresh(inventory, 30_000);
  const { title, types, add } = shelfOf(activeSection.value);
  return (
    <Screen
      title={title}
      mainAction={add}
      moreActions={[flowAction('sale-record', lang('Counter sale', 'Mauzo ya kaunta'))]}
    >
      <MenuCards itemTypes={types} readOnly={!add} product={isRestaurant() ? undefined : lang('Product', 'Bidhaa')} />
    </Screen>
  );
}
