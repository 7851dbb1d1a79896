/*
 * Offers a product that a tool has read from a file for adding to the inventory.
 * `extractedProduct` decides whether a call's result holds such a product and brings its fields to
 * fixed types, and `ProductCard` draws them. The button opens the add-item dialog with those
 * values filled in, and only a save there marks the call as added, which in turn disables the
 * button.
 */
import { Package, Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { type PanelCall, updateCall } from '../panel-state.ts';
import { asText, isRecord } from './call-summary.ts';
import { ValueRows } from './tool-result.tsx';

/** A tool that has read a product out of an attachment gives it as the `product` of its result. */
export function extractedProduct({ result, requiresConfirmation }: PanelCall) {
  // The strict comparison matters: a call whose `requiresConfirmation` is undefined gives no
  // product.
  const product = isRecord(result) && requiresConfirmation === false ? result.product : undefined;
  if (!isRecord(product) || !product.name) return undefined;
  // Without the fallback a null field would turn into the text "null".
  const text = (key: string) => asText(product[key] ?? '');
  // A price or stock that is not a number becomes 0, so "abc" and a missing value end up alike.
  return {
    name: text('name'),
    description: text('description'),
    sku: text('sku'),
    category: text('category'),
    unit: text('unit'),
    price: Number(product.price) || 0,
    stock: Number(product.stock) || 0,
    image: safeWebUrl(text('image')),
  };
}

type Product = NonNullable<ReturnType<typeof extractedProduct>>;

async function addToInventory(callId: string, { name, description, sku, category, unit, price, stock }: Product) {
  // The dialog is loaded at the click, so drawing the card does not need its code.
  const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
  // Spreading an empty string adds nothing, so without a SKU neither `sku` nor `isSkuTyped` is
  // set, and an empty unit is left out as well.
  await openUnifiedAddItemModal({
    prefillName: name,
    prefill: {
      description,
      category,
      sellingPrice: price,
      quantity: stock,
      ...(sku && { sku, isSkuTyped: true }),
      ...(unit && { unitOfMeasure: unit }),
    },
    onSaved(item) {
      updateCall(callId, { status: 'added' });
      // This fires on the window, where other parts of the page can listen for the saved item.
      dispatchEvent(new CustomEvent('vexla:data-changed', { detail: { tool: 'items.create', result: item } }));
    },
  });
}

export function ProductCard({ call, product }: { call: PanelCall; product: Product }) {
  const { name, description, price, sku, category, unit, stock, image } = product;
  const isAdded = call.status === 'added';
  // Rows with an empty value are filtered out below. A stock of 0 is therefore hidden, while a
  // price of 0 still shows because its text starts with TZS.
  const rows = [
    { label: WORDS.price(), value: `TZS ${formatNumber(price)}` },
    { label: 'SKU', value: sku },
    { label: WORDS.category(), value: category },
    { label: lang('Unit', 'Kipimo'), value: unit },
    { label: lang('Stock', 'Stoki'), value: stock ? formatNumber(stock, 3) : '' },
  ];
  return (
    <div class="ai-mode-action">
      <div class="ai-mode-action-title">
        <Package size={16} aria-hidden="true" />
        <strong>{lang('Product read from your file', 'Bidhaa iliyosomwa kwenye faili lako')}</strong>
      </div>
      {image && <img src={image} alt="" referrerpolicy="no-referrer" />}
      <h3>{name}</h3>
      {description && <p>{description}</p>}
      <ValueRows rows={rows.filter(({ value }) => value)} />
      <Button
        size="small"
        variant="primary"
        icon={isAdded ? undefined : Plus}
        disabled={isAdded}
        onClick={() => addToInventory(call.id, product)}
      >
        {isAdded ? lang('✓ Added!', '✓ Imeongezwa!') : lang('Add to inventory', 'Ongeza kwenye stoki')}
      </Button>
    </div>
  );
}
