/*
 * Sends the details of ticked rows to the catalogue as item descriptions, one request after
 * another, and reports the outcome in a single toast.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isItemRow, type SheetRow } from './sheet-row.ts';

const descriptions = (count: number) => counted(count, 'item description');

/** Writes the ticked details back to their items. Call it after the document is saved: a failure here never fails that. */
export async function saveItemDescriptions(rows: readonly SheetRow[]): Promise<void> {
  // A detail of spaces alone is passed over, so a tick cannot empty an item's description.
  const ticked = rows.filter(isItemRow).filter((row) => row.saveDetailToItem && row.detail.trim());
  if (ticked.length === 0) return;

  let failed = 0;
  // Each request waits for the one before, so when two rows name the same item, the lower row's
  // text is sent last. A failed result is counted and the rest still go out.
  for (const { facts, detail } of ticked) {
    const result = await serverData.call('PUT /inventory/items/:itemId', {
      params: { itemId: facts.productId ?? '' },
      body: { description: detail.trim() },
    });
    if (!result.ok) failed += 1;
  }
  // Done after failures too, since other items may have been updated.
  catalogue.invalidate();

  if (failed === 0) {
    toast(
      lang(
        `${descriptions(ticked.length)} saved for future use`,
        `Maelezo ya bidhaa ${ticked.length} yamehifadhiwa kwa matumizi yajayo`,
      ),
    );
    return;
  }
  const message = lang(
    `Saved the document, but ${descriptions(failed)} could not be updated in the catalogue`,
    `Hati imehifadhiwa, lakini maelezo ya bidhaa ${failed} hayakusasishwa kwenye katalogi`,
  );
  toast(message, 'error');
}
