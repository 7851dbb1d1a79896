/*
 * Has the server write product texts with AI, one request at a time, and shows the progress in an
 * element of its own on the page. A single rewrite shows the progress, sends the request and
 * finishes. The two bulk entries choose their products and word the summary, then share one loop,
 * which puts each reply into the loaded list before it sends the next request. Once progress has
 * been shown, a run has to end in `finish`, which clears the element and announces the changed
 * products.
 */
import { render } from 'preact';
import type { ProductTexts, StoreProduct } from '#contract/ecommerce/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { toast, type ToastKind } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { storeData } from '../store-data.ts';
import { withNote } from '../store-words.ts';
import { productName, products } from './product-data.ts';
import './products.css';

/** Stands outside the page's tree, so that it outlasts the section or dialog that began the work. */
const progressHost = document.body.appendChild(document.createElement('div'));

/**
 * There is one host, so a new text takes the place of the last one and progress never stacks up.
 */
function showProgress(text: string): void {
  render(
    <div id="aiProgressToast" class="ai-progress" role="status">
      <Spinner />
      {text}
    </div>,
    progressHost,
  );
}

/**
 * Rendering null takes the element off the page. `products` follows the announced path.
 */
function finish(): void {
  render(null, progressHost);
  announceChanges('/ecommerce/products');
}

/**
 * Only the id goes out, with an empty body. The title given to `rewriteOne` therefore words the
 * progress and does not reach the server.
 */
const sendEnrich = ({ product_id: productId }: StoreProduct) =>
  storeData.call('POST /ecommerce/products/:productId/enrich', { params: { productId }, body: {}, bare: true });

/** The server has stored the texts by the time that it answers. */
export async function rewriteOne(product: StoreProduct, title: string) {
  showProgress(lang(`AI is rewriting: "${title}"`, `AI inaandika upya: "${title}"`));
  const result = await sendEnrich(product);
  // Runs for a failed result too, so the progress is gone before the caller shows its error.
  finish();
  return result;
}

/** At once, or an editor that is open meanwhile would save the old texts over these. */
function showTexts({ product_id: productId }: StoreProduct, texts: ProductTexts | undefined): void {
  // The matching product becomes a new object, and `useWrittenTexts` in the editor runs its effect
  // again on that change. Spreading undefined adds nothing, so a reply without a product leaves
  // the fields as they were.
  products.update((all) => all.map((other) => (other.product_id === productId ? { ...other, ...texts } : other)));
}

/** One request at a time. `summary` words how many were written. */
async function writeAll(
  chosen: readonly StoreProduct[],
  summary: (written: number) => string,
  shortfall: ToastKind = 'warning',
): Promise<void> {
  // Holds successful replies only, so its length is the number written.
  const replies = [];
  for (const [index, product] of chosen.entries()) {
    // The second of five products reads "Rice" (2/5). Failed products keep their place in this
    // numbering.
    const subject = `"${productName(product) || lang('product', 'bidhaa')}" (${index + 1}/${chosen.length})`;
    showProgress(lang('AI is writing: ', 'AI inaandika: ') + subject);
    const result = await sendEnrich(product);
    // A failure does not stop the run. It shows only as a lower count in the summary.
    if (!result.ok) continue;
    replies.push(result.data);
    showTexts(product, result.data.product);
  }
  finish();
  // With 4 of 5 written the toast takes the `shortfall` kind. The note comes from the first reply,
  // or from an empty object when nothing was written.
  toast(withNote(summary(replies.length), replies[0] ?? {}), replies.length === chosen.length ? 'success' : shortfall);
}

/**
 * Takes the ids of inventory items, not of products, so the list is read again to find the
 * products that were made from them.
 */
export async function describeImported(itemIds: ReadonlySet<string>): Promise<void> {
  if (itemIds.size === 0) return;
  showProgress(lang('AI is writing descriptions… preparing', 'AI inaandika maelezo… inajiandaa'));
  const listed = await products.reload();
  const imported = listed.ok ? listed.data.filter((product) => itemIds.has(product.inventory_item_id ?? '')) : [];
  // The progress is already on screen here, so leaving without `finish` would keep it there. A
  // failed reload ends here as well.
  if (imported.length === 0) return finish();
  const count = imported.length;
  return writeAll(
    imported,
    (written) =>
      lang(
        `${counted(count, 'product')} ${count === 1 ? 'is' : 'are'} in the store. AI wrote descriptions for ${written} of ${counted(count, 'product')}`,
        `Bidhaa ${count} ${count === 1 ? 'ipo' : 'zipo'} dukani. AI imeandika maelezo ya bidhaa ${written} kati ya ${count}`,
      ),
    'info',
  );
}

export const replacesWarning = () =>
  lang('This REPLACES any existing descriptions.', 'Hili LITAFUTA maelezo yaliyopo.');

export async function enrichProducts(all: readonly StoreProduct[], ticked: ReadonlySet<string>): Promise<void> {
  if (all.length === 0) return toast(lang('No products to enrich', 'Hakuna bidhaa za kuboresha'), 'info');
  // No ticks means every product, which is why the question below then says ALL.
  const chosen = ticked.size > 0 ? all.filter((product) => ticked.has(product.product_id)) : all;
  const count = chosen.length;
  const question =
    ticked.size > 0
      ? lang(
          `Rewrite descriptions for ${counted(count, 'selected product')}?`,
          `Andika upya maelezo ya bidhaa ${count} zilizochaguliwa?`,
        )
      : lang(
          `No products selected. Rewrite descriptions for ALL ${counted(count, 'product')}?`,
          `Hakuna bidhaa iliyochaguliwa. Andika upya maelezo ya bidhaa ZOTE ${count}?`,
        );
  if (!(await vxConfirm(`${question} ${replacesWarning()}`))) return;
  await writeAll(chosen, (written) =>
    lang(
      `AI rewrote ${written} of ${counted(count, 'product')}`,
      `AI imeandika upya bidhaa ${written} kati ya ${count}`,
    ),
  );
}
