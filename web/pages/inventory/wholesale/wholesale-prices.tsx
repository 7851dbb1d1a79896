/*
 * Edits the wholesale price of each product and saves the changes together. Typed and bulk-filled
 * prices go into the shared typedPrices map, which is laid over the stored book to give the prices
 * on screen. Nothing reaches the server until the save button is pressed; the save merges the
 * typed prices into a freshly read book and sends the result whole. Entries leave the typed map
 * only once they have been saved, so a failed save loses nothing.
 */
import { useComputed, useSignal } from '@preact/signals';
import type { WholesalePrice } from '#contract/inventory/catalog.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { tenantId } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { amountColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { catalog, inventoryData } from '../catalog/inventory-data.ts';
import { unitCost, type StockItem } from '../catalog/stock-item.ts';
import { signTone } from '../item-editor/item-hints.ts';
import { costColumn, inOwnCurrency } from '../products/product-columns.tsx';
import { typedPrices, wholesaleBook } from './wholesale-book.ts';

/**
 * Later entries win, so a price typed again replaces the earlier one. A new Map is needed because
 * a signal notifies its readers only when its value is a different object; changing the old map in
 * place would not redraw the table.
 */
function typePrices(prices: [itemId: string, price: number | null][]): void {
  typedPrices.value = new Map([...typedPrices.value, ...prices]);
}

function applyWholesaleFromRetail(items: readonly StockItem[], percent: number): void {
  // Both ends are allowed: 0 copies the retail price and 100 gives a price of 0.
  if (percent < 0 || percent > 100)
    return toast(lang('Enter a percent from 0 to 100.', 'Weka asilimia kati ya 0 na 100.'), 'warning');
  if (items.length === 0) return toast(lang('Select products first.', 'Chagua bidhaa kwanza.'), 'warning');
  // For a retail price of 2,500 and 10 percent off, 2,500 × (1 − 0.1) gives 2,250. The result goes
  // through the same typed map as manual entry, replacing whatever was typed for these items, and
  // still has to be saved.
  typePrices(items.map(({ itemId, sellingPrice }) => [itemId, roundMoney(sellingPrice * (1 - percent / 100))]));
  const count = items.length;
  toast(
    lang(`Filled ${count} from retail. Save prices to keep them.`, `Bei imeandikwa kwa ${count}. Bonyeza Hifadhi bei.`),
    'info',
  );
}

/** The stored prices with the typed ones over them. */
function withTyped(stored: readonly WholesalePrice[], typed: ReadonlyMap<string, number | null>) {
  // Typed entries come last and so override stored ones, even with null. Stored A 900 and B 500
  // with typed B null give A 900 and B null, which is how an emptied field is sent to the server.
  return new Map([...stored.map(({ itemId, wholesalePrice }) => [itemId, wholesalePrice] as const), ...typed]);
}

/** Sends the whole book, read afresh so that a colleague's newer prices are kept. */
async function sendPrices(typed: ReadonlyMap<string, number | null>) {
  const book = await inventoryData.call('GET /inventory/wholesale');
  // Stop here if the book cannot be read: going on without the stored prices would send the typed
  // ones as if they were the whole book.
  if (!book.ok) return book;
  const prices = [...withTyped(book.data.prices, typed)].map(([itemId, wholesalePrice]) => ({
    itemId,
    wholesalePrice,
  }));
  return inventoryData.call('PUT /inventory/wholesale/prices', { query: { tenantId: tenantId() }, body: { prices } });
}

async function saveWholesalePrices(): Promise<void> {
  // The map as it stood when the save began. Fields can still change during the request, and the
  // cleanup below compares against this copy.
  const sent = typedPrices.value;
  const result = await sendPrices(sent);
  if (!result.ok) return toast(lang('Could not save prices.', 'Bei haikuhifadhiwa.'), 'error');
  // The book takes the saved prices before the typed entries go, so that the table does not fall
  // back to the older stored prices in between.
  wholesaleBook.update((book) => ({ ...book, prices: result.data.prices }));
  // Drops only entries that still hold the price that was sent. If A was sent as 900 and changed
  // to 950 during the save, 950 stays and can be saved next. An item first typed during the save
  // stays too, since its sent price is undefined, which differs from a number and from null.
  typedPrices.value = new Map([...typedPrices.value].filter(([itemId, price]) => sent.get(itemId) !== price));
  toast(lang('Saved.', 'Imehifadhiwa.'));
}

function priceColumns(prices: ReadonlyMap<string, number | null>): Column<StockItem>[] {
  // With a price of 2,250 and a unit cost of 1,800 the profit is 450. The loose comparison catches
  // both a missing price and an emptied one, while a price of 0 still counts and shows a loss.
  const profit = (item: StockItem) => {
    const price = prices.get(item.itemId);
    return price == null ? undefined : price - unitCost(item);
  };
  return [
    textColumn(WORDS.product(), (item) => item.name, { strong: true }),
    amountColumn(lang('Retail', 'Bei ya rejareja'), (item) => item.sellingPrice, inOwnCurrency),
    costColumn(),
    {
      header: lang('Wholesale', 'Bei ya jumla'),
      width: '180px',
      align: 'end',
      phone: 'double',
      cell: ({ itemId, name, currencyCode }) => (
        <MoneyField
          aria-label={lang(`Wholesale price of ${name}`, `Bei ya jumla ya ${name}`)}
          currency={currencyCode}
          nullable
          value={prices.get(itemId) ?? null}
          onChange={(price) => typePrices([[itemId, price]])}
        />
      ),
    },
    amountColumn(lang('Profit', 'Faida'), profit, {
      ...inOwnCurrency,
      width: '130px',
      // An item without a price is given the tone of 0.
      tone: (item) => signTone(profit(item) ?? 0),
    }),
  ];
}

export function WholesalePrices() {
  const selection = useSignal<ReadonlySet<string>>(new Set());
  const percent = useSignal(0);
  // Recomputed when the book or the typed map changes, so the price field and the profit beside it
  // follow each edit. Before the book has data, only typed prices are present.
  const prices = useComputed(() => withTyped(wholesaleBook.data?.prices ?? [], typedPrices.value));

  function actions(listed: readonly StockItem[]) {
    // The selection can hold ids that are not in the listed rows. Counting and filling only the
    // listed ones keeps the bulk action to the products passed in here.
    const selected = listed.filter(({ itemId }) => selection.value.has(itemId));
    const count = selected.length;
    return (
      <>
        {count > 0 && (
          <Row id="invWsBulkBar">
            <Text strong>{`${count} ${lang('selected', count === 1 ? 'imechaguliwa' : 'zimechaguliwa')}`}</Text>
            <NumberField
              id="invWsBulkPct"
              aria-label={lang('Percent off retail', 'Punguzo kwa asilimia')}
              suffix={lang('% off', '% punguzo')}
              field={percent}
            />
            <Button onClick={() => applyWholesaleFromRetail(selected, percent.value)}>
              {lang('Fill from retail', 'Jaza kutoka rejareja')}
            </Button>
          </Row>
        )}
        <Button
          variant="primary"
          disabled={typedPrices.value.size === 0}
          busyLabel={WORDS.saving()}
          onClick={saveWholesalePrices}
        >
          {lang('Save prices', 'Hifadhi bei')}
        </Button>
      </>
    );
  }

  return (
    <RecordList
      id="invWholesalePrices"
      source={partOf(catalog, ({ products }) => products)}
      rowKey={(item) => item.itemId}
      columns={priceColumns(prices.value)}
      searchText={(item) => item._searchText}
      selection={selection}
      selectAllLabel={lang('Select all listed items', 'Chagua bidhaa zote zilizoorodheshwa')}
      actions={catalog.data?.products.length ? actions : undefined}
      empty={lang('No products.', 'Hakuna bidhaa.')}
      emptyAction={{ label: lang('Add Item', 'Ongeza Bidhaa'), run: () => runPageAction('add-product') }}
    />
  );
}
