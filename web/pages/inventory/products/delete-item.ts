import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { inventoryData } from '../catalog/inventory-data.ts';

export function deleteItem({ itemId }: Item): Promise<boolean> {
  return runRequest({
    confirm: lang('Delete this item? This cannot be undone.', 'Futa bidhaa hii? Hatua hii haiwezi kutenduliwa.'),
    request: () => inventoryData.call('DELETE /inventory/items/:itemId', { params: { itemId }, bare: true }),
    success: lang('Item deleted', 'Bidhaa imefutwa'),
    failure: lang('Failed to delete item', 'Imeshindwa kufuta bidhaa'),
  });
}
