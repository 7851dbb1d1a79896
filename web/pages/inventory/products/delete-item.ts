import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { inventoryData, readBalances } from '../catalog/inventory-data.ts';
import { invTzs } from '../catalog/item-money.ts';

/** What the items hold in all shops together, and not only in those in view. The value is in shillings. */
async function stockOf(items: readonly Item[]): Promise<Result<{ held: number; quantity: number; value: number }>> {
  const ids = new Set(items.map(({ itemId }) => itemId));
  return mapResult(await readBalances({ branchId: '', warehouseId: '' }), (balances) => {
    const rows = balances.filter((row) => ids.has(row.itemId) && row.quantityOnHand > 0);
    return {
      held: new Set(rows.map(({ itemId }) => itemId)).size,
      quantity: roundQuantity(sumBy(rows, (row) => row.quantityOnHand)),
      value: sumBy(rows, (row) => invTzs(row.inventoryValue, row)),
    };
  });
}

/** On how many invoices each of the items was sold. A server that doesn't tell leaves the question without it. */
async function invoicesOf(items: readonly Item[]): Promise<number[]> {
  const query = { branchId: '', warehouseId: '', from: '2000-01-01' };
  const sales = await inventoryData.call('GET /inventory/sold-quantities', { query, headers: EVERY_BRANCH });
  const counts = (sales.ok && sales.data.invoices) || {};
  return items.flatMap(({ itemId }) => counts[itemId] ?? []);
}

/**
 * What the question before a deletion has to tell. The goods of its invoices can't be taken back any more once an item is
 * gone: put on another one then, they would cost twice.
 */
export const readTraces = (items: readonly Item[]) => Promise.all([stockOf(items), invoicesOf(items)]);

export async function deleteItem(item: Item): Promise<boolean> {
  const { itemId, unitOfMeasure = '' } = item;
  const isPackage = item.itemType === 'package';
  const traces = await forDialog(readTraces([item]));
  if (!traces) return false;
  const [stock, [invoices = 0]] = traces;
  if (!stock.ok) {
    toast(failureText(stock, lang('Failed to read its stock.', 'Imeshindwa kusoma stoki yake.')), 'error');
    return false;
  }
  const [quantity, value] = [
    `${formatQuantity(stock.data.quantity)} ${unitOfMeasure}`.trim(),
    formatMoney(stock.data.value),
  ];
  const question = [
    lang('Delete this item?', `Futa ${isPackage ? 'kifurushi hiki' : 'bidhaa hii'}?`),
    stock.data.held > 0 &&
      lang(
        `There are still ${quantity} in stock, worth ${value}, which are written off.`,
        `Bado kuna ${quantity} kwenye stoki, zenye thamani ya ${value}, ambazo zitaondolewa vitabuni.`,
      ),
    invoices > 0 &&
      lang(
        `It was sold on ${counted(invoices, 'invoice')}. If it was entered twice, put the right item on ${invoices === 1 ? 'that' : 'those'} first.`,
        `Iliuzwa kwenye ankara ${invoices}. Kama iliingizwa mara mbili, kwanza weka bidhaa sahihi kwenye ankara ${invoices === 1 ? 'hiyo' : 'hizo'}.`,
      ),
    lang('This cannot be undone.', 'Hatua hii haiwezi kutenduliwa.'),
  ];
  return runRequest({
    confirm: question.filter(Boolean).join(' '),
    request: () => inventoryData.call('DELETE /inventory/items/:itemId', { params: { itemId }, bare: true }),
    success: lang('Item deleted', isPackage ? 'Kifurushi kimefutwa' : 'Bidhaa imefutwa'),
    failure: lang('Failed to delete item', 'Imeshindwa kufuta bidhaa'),
  });
}
