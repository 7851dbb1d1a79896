/*
 * Serves the food, drinks and shop tabs with one screen. The active section decides which item
 * types are shown and what the add button says, and any card can be charged to a folio. The forms
 * behind both actions are imported on demand.
 */
import { lang } from '#core/language.ts';
import { activeSection } from '#core/page-navigation.ts';
import type { CatalogueItem } from '#features/menu-catalogue/catalogue-item.ts';
import { MenuCards } from '#features/menu-catalogue/menu-cards.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { may } from '../frame/access.ts';
import { tabLabel } from '../frame/sections.ts';

/**
 * The tuple type promises at least one entry, because the first type is the one given to a new
 * item. On the food tab both food and combo are listed, yet the button adds food. Any tab other
 * than drinks and shop-items gets that food shelf.
 */
function shelfOf(tab: string): { types: [string, ...string[]]; newItem: string } {
  if (tab === 'drinks') return { types: ['drink'], newItem: lang('New Drink', 'Kinywaji Kipya') };
  if (tab === 'shop-items') return { types: ['resale'], newItem: lang('New Shop Item', 'Bidhaa Mpya ya Duka') };
  return { types: ['food', 'combo'], newItem: lang('New Menu Item', 'Chakula Kipya') };
}

async function addItem(itemType: string, title: string): Promise<void> {
  const { addCatalogueItem } = await import('#features/menu-catalogue/catalogue-form.tsx');
  void addCatalogueItem(itemType, `+ ${title}`, {
    isCharged: true,
    success: lang('Item saved!', 'Bidhaa imehifadhiwa!'),
  });
}

const chargeItem = async (item: CatalogueItem) => (await forDialog(import('./charge-form.tsx')))?.chargeToFolio(item);

export function View() {
  const tab = activeSection.value;
  const { types, newItem } = shelfOf(tab);
  // One permission governs both the add button and whether the cards are read-only; charging is
  // offered regardless of it.
  const mayEdit = may('catalogue.write');
  return (
    <Screen
      id={`tab-${tab}`}
      title={tabLabel(tab)}
      mainAction={mayEdit && { label: newItem, run: () => addItem(types[0], newItem) }}
    >
      <MenuCards
        itemTypes={types}
        readOnly={!mayEdit}
        use={{ label: lang('Charge to folio', 'Weka kwenye bili'), run: chargeItem }}
      />
    </Screen>
  );
}
