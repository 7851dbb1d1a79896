import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { sendInPortions } from '#widgets/data-import/send-in-portions.tsx';
import type { ImportItem } from './rows-to-items.ts';

/** Each refusal names the row of the file, also where the server tells only its place in the portion. */
export function sendItems(items: readonly ImportItem[]) {
  return sendInPortions(items, async (portion) => {
    const body = { items: portion, createdByUserId: actingUserId() };
    const sent = await companyData.call('POST /inventory/items/bulk', { body });
    return mapResult(sent, ({ errors = [], ...counts }) => ({
      ...counts,
      errors: errors.map((error) => ({ ...error, row: error.row ?? portion[error.index ?? -1]?.row })),
    }));
  });
}
