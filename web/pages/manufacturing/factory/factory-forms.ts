/*
 * Maps each flow name to the function that opens its form, with the order flows merged in from
 * ORDER_FORMS; the counter and catalogue modules are imported only when a form is opened, and
 * titles are read at that moment too.
 */
import { lang } from '#core/language.ts';
import type { FormTable } from '../forms/plain-form.ts';
import { locationStamp } from '../locations/locations.ts';
import { modeWords } from './mode-words.ts';
import { ORDER_FORMS } from './orders/order-forms.ts';

async function addItem(itemType: string, title: string, isCombo = false): Promise<void> {
  const { addCatalogueItem } = await import('#features/menu-catalogue/catalogue-form.tsx');
  void addCatalogueItem(itemType, title, { stamp: locationStamp(), isCombo });
}

/**
 * An entry below the spread replaces one of the same name in ORDER_FORMS.
 */
export const FORMS: FormTable = {
  ...ORDER_FORMS,
  'sale-record': async () => (await import('./counter/counter-sale.tsx')).openCounterSale(),
  'menu-item': () => addItem('food', modeWords().addProduct),
  'drink-item': () => addItem('drink', lang('Add Drink', 'Ongeza Kinywaji')),
  'resale-item': () => addItem('resale', lang('Add Item', 'Ongeza Bidhaa')),
  'menu-group': () => addItem('food', lang('Add Combo', 'Ongeza Mchanganyiko'), true),
};
