/*
 * Shows one item in a dialog, with buttons to delete, adjust or edit it. The row from the list
 * gives the id for the request, and the fetched record feeds only the facts in the dialog's body.
 * The buttons act on the list row instead, so they don't wait for the request. Each of them
 * reaches the same `close`, either directly or by handing it on.
 */
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { itemFrom, type ServedItem } from '#contract/inventory/served-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { codeLabel, inventoryData } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { editItem } from '../item-editor/item-editor.tsx';
import { openAdjustStockModal } from '../stock/adjust-stock-dialog.tsx';
import { deleteItem } from './delete-item.ts';

/**
 * The keys are the values that records hold; each pair is the English word, then the Swahili one.
 */
const TRACKING = vocabulary({ stocked: ['stocked', 'stoki hufuatiliwa'], service: ['service', 'huduma'] });
const STATUS = vocabulary({
  active: ['active', 'hai'],
  inactive: ['inactive', 'si hai'],
  archived: ['archived', 'imehifadhiwa'],
});

/**
 * The reorder level is read from the served record, where null or undefined shows as blank while a
 * level of 0 is still formatted as a quantity. An empty tracking mode counts as stocked. The
 * expiry and description entries become `false` when they don't apply, so the list isn't made of
 * facts alone.
 */
function ItemFacts({ served }: { served: ServedItem }) {
  const item = itemFrom(served);
  return (
    <Facts
      facts={[
        { label: WORDS.name(), value: item.name, wide: true },
        { label: codeLabel(), value: item.sku },
        { label: lang('Unit', 'Kipimo'), value: item.unitOfMeasure },
        { label: WORDS.category(), value: item.category },
        { label: lang('Selling Price', 'Bei ya Kuuza'), value: formatMoney(item.sellingPrice, item.currencyCode) },
        { label: lang('Cost Price', 'Bei ya Kununua'), value: formatMoney(item.standardCost, item.currencyCode) },
        { label: lang('Tracking', 'Ufuatiliaji'), value: TRACKING.label(item.trackingMode || 'stocked') },
        {
          label: lang('Reorder Level', 'Kiwango cha Kuagiza'),
          value: served.reorderLevel == null ? '' : formatQuantity(served.reorderLevel),
        },
        { label: WORDS.status(), value: STATUS.label(item.status) },
        item.tracksExpiry && {
          label: lang('Expiry date', 'Mwisho wa matumizi'),
          value: formatCalendarDate(item.expiryDate),
        },
        Boolean(item.description) && { label: WORDS.description(), value: item.description, wide: true },
      ]}
    />
  );
}

export function openItemDetail(listed: StockItem) {
  return openDialog((close) => {
    const stored = inventoryData.useResource('GET /inventory/items/:itemId', {
      params: { itemId: listed.itemId },
      bare: true,
    });
    // Closes this dialog before the next one opens, so that the two don't stack.
    const adjustStock = () => {
      close();
      void openAdjustStockModal(listed);
    };
    // Delete closes the dialog only when `deleteItem` gives a truthy result; otherwise the item
    // stays in view. Edit hands `close` to the editor, which decides when to call it.
    const footer = (
      <>
        <Button variant="ghost" onClick={async () => (await deleteItem(listed)) && close()}>
          {WORDS.delete()}
        </Button>
        <CancelButton>{WORDS.close()}</CancelButton>
        {holdsStock(listed) && <Button onClick={adjustStock}>{lang('Adjust Stock', 'Rekebisha Stoki')}</Button>}
        <Button variant="primary" onClick={() => editItem(listed, close)}>
          {WORDS.edit()}
        </Button>
      </>
    );
    // The footer sits outside `Loaded`, so the buttons are there even while the record loads or
    // after it has failed.
    return (
      <Dialog id="itemDetailModal" title={lang('Item Details', 'Taarifa za Bidhaa')} footer={footer}>
        <Loaded resource={stored} failed={lang('Could not load item.', 'Imeshindwa kupakia bidhaa.')}>
          {(served) => <ItemFacts served={served} />}
        </Loaded>
      </Dialog>
    );
  });
}
