/*
 * Shows the store's categories as a read-only table with a button for adding one. The rows come
 * straight from the shared `categories` resource, which `CategoryField` and the import dialog read
 * too, so the screen keeps no state of its own.
 */
import type { StoreCategory } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buttonFor } from '../actions.ts';
import { categories } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';

/**
 * Only an explicit false in `is_visible` is shown as Hidden; a category without the field counts
 * as Visible. In the slug column the two settings have to come after the spread, or a value from
 * `codeColumn` could replace them.
 */
export function View() {
  useFresh(categories);
  return (
    <Screen
      id="tab-categories"
      title={STORE_WORDS.categories()}
      description={lang(
        "Inventory's categories are copied here by themselves.",
        'Makundi ya Stoki hunakiliwa hapa yenyewe.',
      )}
      mainAction={buttonFor('ecAddCategory')}
    >
      <RecordList<StoreCategory>
        source={categories}
        rowKey={(category) => category.category_id}
        empty={lang('No categories yet.', 'Bado hakuna makundi.')}
        columns={[
          textColumn(WORDS.name(), (category) => category.name, { strong: true }),
          { ...codeColumn(STORE_WORDS.slug(), (category) => category.slug), nowrap: false, phone: 'double' },
          numberColumn(STORE_WORDS.products(), (category) => category.productCount),
          badgeColumn(WORDS.status(), (category) =>
            category.is_visible === false
              ? { label: lang('Hidden', 'Limefichwa') }
              : { label: lang('Visible', 'Linaonekana'), tone: 'success' },
          ),
        ]}
      />
    </Screen>
  );
}
