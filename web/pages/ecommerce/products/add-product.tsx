/*
 * Opens the form that puts an inventory item on sale in the store. The member picks an existing
 * item or creates one in a second dialog, and both ways end in the same `take` function, which
 * fills in the title and the category. Submitting posts the item's id with the store's own
 * details; price and stock are not sent, as they come from the item.
 */
import { Plus } from 'lucide-preact';
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { findItems, mergeInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { Button } from '#ui/actions/button.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { categories, storeData } from '../store-data.ts';
import { failedToSave } from '../store-words.ts';
import { CategoryField } from './category-field.tsx';
import { findCategoryId } from './import-rules.ts';

/**
 * Each option carries the whole item, because `take` needs its name and category and not just the
 * id.
 */
async function searchItems(typed: string) {
  return mapResult(await findItems(typed), (items) =>
    items.map((item) => ({
      item,
      value: item.itemId,
      label: item.name,
      sub: item.sku,
      aside: formatMoney(item.sellingPrice, item.currencyCode),
    })),
  );
}

interface NewProduct {
  inventoryItemId: string;
  itemName: string;
  ecomTitle: string;
  categoryId: string;
  isVisible: boolean;
}

/** A picked item brings its name and its category. What the member typed or chose in their place stays. */
function itemTaker() {
  // Remembers what the last item filled in, which is how a later pick tells untouched fields from
  // edited ones.
  let brought = { ecomTitle: '', categoryId: '' };
  return ({ itemId, name, category }: Item, { values, set }: Pick<FormState<NewProduct>, 'values' | 'set'>) => {
    const next = { ecomTitle: name, categoryId: findCategoryId(category, categories.data ?? []) ?? '' };
    // A field is replaced only while it still equals what was brought. After picking Soap, a title
    // left as 'Soap' turns into 'Rice' when Rice is picked, but 'Blue Soap' stays. Before the
    // first pick the remembered values are empty, so blank fields get filled.
    const choose = (field: keyof typeof next) => (values[field] === brought[field] ? next : values)[field];
    set({ inventoryItemId: itemId, itemName: name, ecomTitle: choose('ecomTitle'), categoryId: choose('categoryId') });
    // Has to come after `choose`, which compares with the previous item's values.
    brought = next;
  };
}

async function createItem(onSaved: (item: Item) => void): Promise<void> {
  const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
  // Not awaited: the created item comes back through `onSaved`, and this function may finish long
  // before that.
  void openUnifiedAddItemModal({
    onSaved(item) {
      // The catalogue and the categories are updated before the form takes the item.
      mergeInventoryItems([item]);
      categories.invalidate();
      onSaved(item);
    },
  });
}

export function openAddProduct() {
  // Created once per dialog and outside `body`, since `body` runs again on each render and would
  // forget what was brought.
  const take = itemTaker();
  return openFormDialog<NewProduct, unknown>({
    title: lang('Add Product', 'Bidhaa Mpya'),
    description: lang(
      'A product takes its price and stock from an item in Inventory.',
      'Bei na idadi ya bidhaa hutoka kwenye bidhaa ya stoki.',
    ),
    columns: 1,
    initial: { inventoryItemId: '', itemName: '', ecomTitle: '', categoryId: '', isVisible: true },
    // A blank title falls back to the item's name, and an unchosen category is sent as undefined
    // instead of an empty id.
    submit: ({ inventoryItemId, itemName, ecomTitle, categoryId, isVisible }) =>
      storeData.call('POST /ecommerce/products', {
        body: {
          inventoryItemId,
          ecomTitle: ecomTitle.trim() || itemName,
          isVisible,
          categoryId: categoryId || undefined,
        },
      }),
    success: lang('Product added', 'Bidhaa imeongezwa'),
    failure: failedToSave(),
    body: (form) => (
      <>
        <PickerField
          required
          field={form.fields.inventoryItemId}
          nameField={form.fields.itemName}
          label={lang('Inventory item', 'Bidhaa ya stoki')}
          search={searchItems}
          onSelect={({ item }) => take(item, form)}
        />
        <Row>
          <Button variant="link" icon={Plus} onClick={() => createItem((item) => take(item, form))}>
            {lang('New inventory item', 'Bidhaa mpya ya stoki')}
          </Button>
        </Row>
        <TextField field={form.fields.ecomTitle} label={lang('Store title', 'Jina dukani')} />
        <CategoryField field={form.fields.categoryId} />
        <SwitchField field={form.fields.isVisible} label={lang('Visible', 'Inaonekana')} />
      </>
    ),
  });
}
