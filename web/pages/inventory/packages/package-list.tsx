/*
 * Lists the packages found in the shared catalog, with their price and contents, and offers to
 * add, edit or delete one. The rows are the packages part of the same catalog that supplies the
 * component picker in the package form. The form and the deletion live in other modules; this
 * screen only passes them the chosen item.
 */
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { catalog, codeLabel } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { deleteItem } from '../products/delete-item.ts';
import { inOwnCurrency } from '../products/product-columns.tsx';
import { openPackageModal } from './package-dialog.tsx';

/**
 * Describes the contents in one line, such as 'Soap x2, Sugar x1'. A component without a name
 * shows its id, and without either the general word for an item. A package without a list is
 * treated as one with an empty list.
 */
function componentsText({ packageComponents = [] }: Item): string {
  const parts = packageComponents.map(
    ({ itemName, itemId, quantity }) => `${itemName || itemId || WORDS.item()} x${formatQuantity(quantity)}`,
  );
  // Joining no parts gives an empty string, which is why the fallback text appears here.
  return parts.join(', ') || lang('No components', 'Hakuna vilivyomo');
}

export function View() {
  return (
    <Screen
      title={lang('Packages', 'Vifurushi')}
      description={lang('Several items sold together at one price.', 'Bidhaa kadhaa zinazouzwa pamoja kwa bei moja.')}
      mainAction={{ label: lang('New Package', 'Kifurushi Kipya'), run: () => void openPackageModal() }}
    >
      <RecordList<StockItem>
        id="packagesList"
        source={partOf(catalog, ({ packages }) => packages)}
        rowKey={(item) => item.itemId}
        empty={lang('No grouped item packages yet.', 'Bado hakuna vifurushi vya bidhaa.')}
        columns={[
          textColumn(lang('Package', 'Kifurushi'), (item) => item.name, {
            strong: true,
            detail: (item) => item.description,
          }),
          textColumn(codeLabel(), (item) => item.sku, { nowrap: true }),
          amountColumn(lang('Sell Price', 'Bei ya Kuuza'), (item) => item.sellingPrice ?? 0, inOwnCurrency),
          textColumn(lang('Components', 'Vilivyomo'), componentsText, { width: '40%' }),
        ]}
        rowActions={(item) => [
          {
            label: WORDS.edit(),
            hint: lang(`Edit ${item.name}`, `Hariri ${item.name}`),
            // Passing the item is what makes the dialog edit; the main button above calls it
            // without one to create a package.
            run: () => openPackageModal(item),
          },
          {
            label: lang('Del', 'Futa'),
            hint: lang(`Delete ${item.name}`, `Futa ${item.name}`),
            danger: true,
            // No question is needed here, because deleteItem looks up the remaining stock and
            // invoices and asks for confirmation itself.
            run: () => deleteItem(item),
          },
        ]}
      />
    </Screen>
  );
}
