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
import { Row } from '#ui/screen/layout.tsx';
import { categories, storeData } from '../store-data.ts';
import { failedToSave } from '../store-words.ts';
import { CategoryField } from './category-field.tsx';
import { findCategoryId } from './import-rules.ts';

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

const valuesFrom = ({ itemId, name, category }: Item) => ({
  inventoryItemId: itemId,
  itemName: name,
  ecomTitle: name,
  categoryId: findCategoryId(category, categories.data ?? []) ?? '',
});

async function createItem(onSaved: (item: Item) => void): Promise<void> {
  const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
  void openUnifiedAddItemModal({
    onSaved(item) {
      mergeInventoryItems([item]);
      categories.invalidate();
      onSaved(item);
    },
  });
}

export function openAddProduct() {
  return openFormDialog({
    title: lang('Add Product', 'Bidhaa Mpya'),
    description: lang(
      'A product takes its price and stock from an item in Inventory.',
      'Bidhaa huchukua bei na stoki yake kutoka Stoo.',
    ),
    columns: 1,
    initial: { inventoryItemId: '', itemName: '', ecomTitle: '', categoryId: '', isVisible: true },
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
    body: ({ fields, set }) => (
      <>
        <PickerField
          required
          field={fields.inventoryItemId}
          nameField={fields.itemName}
          label={lang('Inventory item', 'Bidhaa ya stoo')}
          search={searchItems}
          onSelect={({ item }) => set(valuesFrom(item))}
        />
        <Row>
          <Button variant="link" icon={Plus} onClick={() => createItem((item) => set(valuesFrom(item)))}>
            {lang('New inventory item', 'Bidhaa mpya ya stoo')}
          </Button>
        </Row>
        <TextField field={fields.ecomTitle} label={lang('Store title', 'Jina dukani')} />
        <CategoryField field={fields.categoryId} />
        <SwitchField field={fields.isVisible} label={lang('Visible', 'Inaonekana')} />
      </>
    ),
  });
}
