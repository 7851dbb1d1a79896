import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { inventoryData, readBalances } from '../catalog/inventory-data.ts';
import { invTzs } from '../catalog/item-money.ts';

/** What the items hold in all shops together, and not only in those in view. The value is in shillings. */
export async function stockOf(
  items: readonly Item[],
): Promise<Result<{ held: number; quantity: number; value: number }>> {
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

export async function deleteItem(item: Item): Promise<boolean> {
  const { itemId, unitOfMeasure = '' } = item;
  const isPackage = item.itemType === 'package';
  const stock = await forDialog(stockOf([item]));
  if (!stock) return false;
  if (!stock.ok) {
    toast(failureText(stock, lang('Failed to read its stock.', 'Imeshindwa kusoma stoki yake.')), 'error');
    return false;
  }
  const [quantity, value] = [
    `${formatQuantity(stock.data.quantity)} ${unitOfMeasure}`.trim(),
    formatMoney(stock.data.value),
  ];
  const question = stock.data.held
    ? lang(
        `Delete this item? There are still ${quantity} in stock, worth ${value}, which are written off. This cannot be undone.`,
        `Futa bidhaa hii? Bado kuna ${quantity} kwenye stoki, zenye thamani ya ${value}, ambazo zitaondolewa vitabuni. Hatua hii haiwezi kutenduliwa.`,
      )
    : lang(
        'Delete this item? This cannot be undone.',
        `Futa ${isPackage ? 'kifurushi hiki' : 'bidhaa hii'}? Hatua hii haiwezi kutenduliwa.`,
      );
  return runRequest({
    confirm: question,
    request: () => inventoryData.call('DELETE /inventory/items/:itemId', { params: { itemId }, bare: true }),
    success: lang('Item deleted', isPackage ? 'Kifurushi kimefutwa' : 'Bidhaa imefutwa'),
    failure: lang('Failed to delete item', 'Imeshindwa kufuta bidhaa'),
  });
}
