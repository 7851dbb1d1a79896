/*
 * Lists recipes with the materials for one unit and their cost, and lets a row open the recipe
 * editor. It uses the same costed rows as the costing list, narrowed by a filter: food shows even
 * with an empty recipe, so that one can be added, while other types need at least one recipe line.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { valueText } from '../../corrections/correction-patch.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { modeWords } from '../mode-words.ts';
import { type CostedProduct, costedProducts, nameColumn, viewProduct } from './product-columns.ts';

/**
 * The form's module is loaded on the first use. `void` covers the whole call, so a promise from
 * `editRecipe` is not awaited here.
 */
const editRecipe = async (item: CostedProduct) =>
  void (await forDialog(import('#features/menu-catalogue/catalogue-form.tsx')))?.editRecipe(item);

export function View() {
  useFresh(costedProducts, 30_000);
  useFresh(inventory, 30_000);
  const words = modeWords();
  // Serves as the main action and as the condition for 'Edit recipe': without it, the rows don't
  // offer editing.
  const addProduct = flowAction('menu-item', words.addProduct);
  return (
    <Screen title={words.recipes} mainAction={addProduct}>
      <RecordList<CostedProduct>
        source={costedProducts}
        rowKey={({ id }) => id}
        filter={({ recipe, itemType }) => recipe.length > 0 || itemType === 'food'}
        onRowClick={viewProduct}
        empty={words.noProducts}
        columns={[
          nameColumn(),
          textColumn(lang('Materials for one unit', 'Malighafi za kipimo kimoja'), ({ recipe }) => valueText(recipe), {
            phone: 'wide',
          }),
          numberColumn(lang('Cost', 'Gharama'), ({ cost }) => cost || null, { format: moneyText, phone: 'status' }),
        ]}
        rowActions={(item) => [
          addProduct && { label: lang('Edit recipe', 'Hariri mapishi'), run: () => editRecipe(item) },
        ]}
      />
    </Screen>
  );
}
