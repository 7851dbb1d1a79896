import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { runRequest } from '#ui/run-request.ts';
import { refreshStock } from '../catalog/inventory-data.ts';

export function deleteItem({ itemId }: Item): Promise<boolean> {
  return runRequest({
    confirm: lang('Delete this item? This cannot be undone.', 'Futa bidhaa hii? Hatua hii haiwezi kutenduliwa.'),
    request: () => tenantApi.delete(`/inventory/items/${encodeURIComponent(itemId)}`),
    success: lang('Item deleted', 'Bidhaa imefutwa'),
    failure: lang('Failed to delete item', 'Imeshindwa kufuta bidhaa'),
    reload: { invalidate: refreshStock },
  });
}
