/*
 * Shows the catalogue's items on sale in a dialog, to be ticked and added together. One signal
 * holds the ticked ids: the list uses it as its selection, and the footer counts it for the
 * button. Adding turns the ids back into items and closes the dialog with them, which settles the
 * promise.
 */
import { useSignal } from '@preact/signals';
import type { Item } from '#contract/inventory/item.ts';
import { lang } from '#core/language.ts';
import { catalogue, isOnSale } from '#features/item-catalogue/catalogue.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { cataloguePrice, type Pricing } from './catalogue-pricing.ts';
import { itemSummary } from './item-name-field.tsx';

/** Resolves with the ticked items, in the order in which they were ticked. */
export function chooseItems({ prices }: Pricing): Promise<Item[] | undefined> {
  return openDialog<Item[]>((close) => {
    // A Set keeps the order of insertion, and the order of the result rests on that.
    const ticked = useSignal<ReadonlySet<string>>(new Set());
    const count = ticked.value.size;
    // Ids are looked up in the catalogue as it stands at the click. One that is not found gives an
    // empty array, which flatMap drops, so fewer items than the button counted can come back.
    const add = () =>
      close([...ticked.value].flatMap((id) => catalogue.data?.find(({ itemId }) => itemId === id) ?? []));
    const footer = (
      <>
        <CancelButton />
        <Button variant="primary" disabled={count === 0} onClick={add}>
          {lang(`Add items (${count})`, `Ongeza bidhaa (${count})`)}
        </Button>
      </>
    );

    return (
      <Dialog title={lang('Insert Items in Bulk', 'Weka Bidhaa Nyingi')} size="large" footer={footer}>
        <RecordList<Item>
          source={catalogue}
          filter={isOnSale}
          rowKey={(item) => item.itemId}
          selection={ticked}
          pageSize={10}
          search={lang('Search items…', 'Tafuta bidhaa…')}
          empty={lang('No matching items', 'Hakuna bidhaa inayolingana')}
          columns={[
            textColumn(WORDS.item(), (item) => item.name, { detail: itemSummary }),
            textColumn(WORDS.category(), (item) => item.category),
            amountColumn(WORDS.price(), (item) => cataloguePrice(item, prices), {
              // The price is not converted to the document's currency here, so it needs the item's
              // own.
              currency: (item) => item.currencyCode,
            }),
          ]}
        />
      </Dialog>
    );
  });
}
