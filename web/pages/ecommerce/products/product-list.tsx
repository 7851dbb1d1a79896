/*
 * Shows the shop's products as one record list fed by the shared `products` resource. The ticked
 * rows and the busy flag are signals owned by the view, and a single enrich action reads both of
 * them. That action appears in the screen's menu and again as the list's bulk action, so both
 * places show the same label and are disabled together. The enrichment code and the product editor
 * are loaded on demand, when a user first asks for them.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import type { StoreProduct } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buttonFor } from '../actions.ts';
import { STORE_WORDS } from '../store-words.ts';
import { productName, products } from './product-data.ts';
import { Thumbnail } from './thumbnail.tsx';

/**
 * A product without a name still gets a visible dash; the column passes `productName` separately
 * as its plain `value`.
 */
function pictureAndName(product: StoreProduct) {
  return (
    <Row wrap={false}>
      <Thumbnail picture={product.images?.[0]} />
      <span>{productName(product) || '—'}</span>
    </Row>
  );
}

export function View() {
  useFresh(products);
  // Shared with the list as its selection, and read by `enrich` when the action runs.
  const ticked = useSignal<ReadonlySet<string>>(new Set());
  const isEnriching = useSignal(false);

  async function enrich() {
    isEnriching.value = true;
    try {
      // The arguments are evaluated after the import has resolved, so ticks changed during that
      // wait are included. The whole list goes along with the ticks, and the callee combines the
      // two.
      await (await import('./ai-writing.tsx')).enrichProducts(products.data ?? [], ticked.value);
    } finally {
      // Runs even when the import or the enrichment throws; otherwise the action would stay
      // disabled with its busy label.
      isEnriching.value = false;
    }
  }

  // Rebuilt on each render, because its label and disabled state follow `isEnriching`. It is also
  // disabled until the products have loaded.
  const enrichAction = {
    label: isEnriching.value ? lang('⏳ AI Enriching...', '⏳ AI Inaboresha...') : lang('AI Enrich', 'Boresha kwa AI'),
    icon: Sparkles,
    disabled: isEnriching.value || !products.data,
    run: enrich,
  };
  // In the visibility column a product counts as hidden only when `is_visible` is exactly `false`;
  // one without the field gets the active badge. A missing selling price is shown as 0.
  return (
    <Screen
      id="tab-products"
      title={STORE_WORDS.products()}
      mainAction={buttonFor('openAddProductModal')}
      moreActions={[enrichAction, buttonFor('importFromInventory')]}
    >
      <RecordList<StoreProduct>
        id="ec-products-list"
        source={products}
        rowKey={(product) => product.product_id}
        selection={ticked}
        bulkActions={() => [enrichAction]}
        empty={lang(
          'No products yet. Add products in Inventory, then they will appear here.',
          'Bado hakuna bidhaa. Ongeza bidhaa kwenye Stoki, kisha zitaonekana hapa.',
        )}
        emptyAction={buttonFor('importFromInventory')}
        columns={[
          { header: WORDS.product(), cell: pictureAndName, value: productName, strong: true },
          textColumn('SKU', (product) => product.sku, { nowrap: true, phone: 'hidden' }),
          textColumn(WORDS.category(), (product) => product.categoryName),
          amountColumn(WORDS.price(), (product) => product.sellingPrice ?? 0),
          numberColumn(lang('Stock', 'Stoki'), (product) => product.quantity, { format: formatQuantity }),
          badgeColumn(lang('Visible', 'Inaonekana'), (product) =>
            product.is_visible === false
              ? { label: lang('Hidden', 'Imefichwa') }
              : { label: STORE_WORDS.active(), tone: 'success' },
          ),
        ]}
        rowActions={(product) => [
          {
            label: WORDS.edit(),
            // `forDialog` may give nothing, in which case no editor opens; `void` drops the
            // editor's own result.
            run: async () => void (await forDialog(import('./product-editor.tsx')))?.editProduct(product),
          },
        ]}
      />
    </Screen>
  );
}
