/*
 * Lets the member turn inventory items into store products, singly, by ticks or for all rows that
 * match the filters. `openImport` loads the data and builds one shared state, which the dialog
 * draws and the import functions update. All three ways go through `importItems`, which sends the
 * requests in batches, marks what is in the store and then starts the AI descriptions. The sets of
 * added and ticked ids are signals, so the table follows an import while the dialog stays open.
 */
import { signal, type Signal } from '@preact/signals';
import type { StoreCategory } from '#contract/ecommerce/records.ts';
import type { Item } from '#contract/inventory/item.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { failureText } from '#core/requests/request.ts';
import { catalogue, itemPicture } from '#features/item-catalogue/catalogue.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import type { ListFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { categories, storeData } from '../store-data.ts';
import { describeImported } from './ai-writing.tsx';
import { categoryChoices, findCategoryId, isInCategory, shownPrice } from './import-rules.ts';
import { products } from './product-data.ts';

/** A browser drops requests when thousands wait together. */
const SENT_TOGETHER = 50;

/**
 * The items and categories stay as they were when the dialog opened. The two sets change during
 * its life and are replaced by new sets, because a signal reports an assignment and not a change
 * made inside a set.
 */
interface Import {
  items: Item[];
  storeCategories: StoreCategory[];
  /** The ids of the items that have a product, and of the ticked ones. */
  added: Signal<ReadonlySet<string>>;
  ticked: Signal<ReadonlySet<string>>;
}

/**
 * A failed request comes back as an outcome and not as an error, so one item does not end its
 * batch.
 */
async function createProduct({ storeCategories }: Import, { itemId, name, category }: Item) {
  const result = await storeData.call('POST /ecommerce/products', {
    body: {
      inventoryItemId: itemId,
      ecomTitle: name || 'item',
      isVisible: true,
      categoryId: findCategoryId(category, storeCategories),
    },
  });
  // An item that the server already has counts as in the store although `result.ok` is false.
  // Callers use `isInStore` for the marks and counts, and `result.ok` for what was newly made.
  return { itemId, result, isInStore: result.ok || Boolean(result.data.error?.includes('already_exists')) };
}

async function importItems(state: Import, chosen: readonly Item[]) {
  const outcomes: Awaited<ReturnType<typeof createProduct>>[] = [];
  await writeInBulk(async () => {
    // 120 items go out as 50, 50 and 20. A batch starts only when every reply to the one before
    // has come.
    for (let start = 0; start < chosen.length; start += SENT_TOGETHER) {
      const batch = chosen.slice(start, start + SENT_TOGETHER);
      outcomes.push(...(await Promise.all(batch.map((item) => createProduct(state, item)))));
    }
  });
  // The signal is read after the requests, so ids that another import added in the meantime are
  // kept.
  const added = new Set([
    ...state.added.value,
    ...outcomes.flatMap(({ itemId, isInStore }) => (isInStore ? itemId : [])),
  ]);
  state.added.value = added;
  // Items now in the store lose their tick. Those that failed stay ticked and can be tried again.
  state.ticked.value = new Set([...state.ticked.value].filter((itemId) => !added.has(itemId)));
  // Only newly made products are described, so one that was already in the store keeps its texts.
  // The writing is not awaited, and the import's own summary does not wait for it.
  void describeImported(new Set(outcomes.flatMap(({ itemId, result }) => (result.ok ? itemId : []))));
  return outcomes;
}

/**
 * An item that was already in the store brings no error, since its button gives way to the Added
 * mark anyway.
 */
async function importOne(state: Import, item: Item): Promise<void> {
  const [outcome] = await importItems(state, [item]);
  if (outcome && !outcome.result.ok && !outcome.isInStore) toast(failureText(outcome.result), 'error');
}

async function importMany(state: Import, chosen: readonly Item[]): Promise<void> {
  toast(lang(`Importing ${counted(chosen.length, 'product')}...`, `Inaingiza bidhaa ${chosen.length}...`), 'info');
  // Of 10 chosen items with 7 created, 2 already in the store and 1 failed, this reports 9
  // imported and 1 skipped.
  const done = (await importItems(state, chosen)).filter(({ isInStore }) => isInStore).length;
  const skipped = chosen.length - done;
  toast(
    lang(`${done} imported, ${skipped} skipped`, `${done} zimeingizwa, ${skipped} zimerukwa`),
    skipped > 0 ? 'warning' : 'success',
  );
}

async function importTicked(state: Import): Promise<void> {
  // Ticks are looked up among all items, not just those that the filters show at the moment.
  const chosen = state.items.filter(({ itemId }) => state.ticked.value.has(itemId));
  if (chosen.length === 0) toast(lang('Select items first', 'Chagua bidhaa kwanza'), 'info');
  else await importMany(state, chosen);
}

async function importMatching(state: Import, matching: readonly Item[]): Promise<void> {
  // The matching rows can include items from the Added tab. They are left out first, so the
  // question names the number that will really be sent.
  const chosen = matching.filter(({ itemId }) => !state.added.value.has(itemId));
  const question = lang(
    `Import ${counted(chosen.length, 'product')} to your store?`,
    `Ingiza bidhaa ${chosen.length} kwenye duka lako?`,
  );
  if (chosen.length === 0) toast(lang('Nothing to import', 'Hakuna cha kuingiza'), 'info');
  else if (await vxConfirm(question)) await importMany(state, chosen);
}

/**
 * Status and pictures give each item one option value, while the category uses a test of its own,
 * because an item without a category also has to match a choice.
 */
function filtersOf({ items, storeCategories, added }: Import): ListFilter<Item>[] {
  return [
    {
      label: WORDS.status(),
      tabs: true,
      initial: 'available',
      options: [
        { value: 'available', label: lang('Available', 'Zinazopatikana') },
        { value: 'added', label: lang('Added', 'Zimeongezwa') },
      ],
      // Reads the signal at each call and not once when the filters are built, so an item changes
      // tab as soon as it is added.
      value: ({ itemId }) => (added.value.has(itemId) ? 'added' : 'available'),
    },
    {
      label: WORDS.category(),
      all: lang('All categories', 'Makundi yote'),
      options: categoryChoices(storeCategories, items).map((name) => ({ value: name, label: name })),
      matches: isInCategory,
    },
    {
      label: lang('Pictures', 'Picha'),
      all: lang('Any picture', 'Picha yoyote'),
      options: [
        { value: 'with', label: lang('With a picture', 'Zenye picha') },
        { value: 'without', label: lang('Without a picture', 'Bila picha') },
      ],
      value: (item) => (itemPicture(item) ? 'with' : 'without'),
    },
  ];
}

const searchText = ({ name, sku, category }: Item) => [name, sku, category ?? ''];

function ImportDialog({ state }: { state: Import }) {
  // Reading the signal while rendering makes the dialog draw again when an import changes it,
  // which turns the Add button into the mark.
  const added = state.added.value;
  const addButton = (item: Item) =>
    added.has(item.itemId) ? (
      <Text tone="success">{lang('✓ Added', '✓ Imeongezwa')}</Text>
    ) : (
      <Button size="small" onClick={() => importOne(state, item)}>
        {WORDS.add()}
      </Button>
    );
  return (
    <Dialog
      title={lang('Import from Inventory', 'Ingiza kutoka Stoki')}
      size="wide"
      footer={
        <>
          <CancelButton>{WORDS.close()}</CancelButton>
          <Button variant="primary" onClick={() => importTicked(state)}>
            {lang('Import selected', 'Ingiza zilizochaguliwa')}
          </Button>
        </>
      }
    >
      <RecordList<Item>
        source={state.items}
        rowKey={(item) => item.itemId}
        selection={state.ticked}
        canSelect={(item) => !added.has(item.itemId)}
        searchText={searchText}
        filters={filtersOf(state)}
        moreActions={(matching) => [
          { label: lang('Import all shown', 'Ingiza zote zinazoonekana'), run: () => importMatching(state, matching) },
        ]}
        columns={[
          textColumn(WORDS.name(), (item) => item.name, { strong: true }),
          textColumn(WORDS.category(), (item) => item.category),
          textColumn('SKU', (item) => item.sku),
          amountColumn(WORDS.price(), (item) => shownPrice(item), { currency: (item) => item.currencyCode }),
          { header: lang('Store', 'Duka'), cell: addButton, align: 'end', phone: 'status' },
        ]}
      />
    </Dialog>
  );
}

/**
 * Only the inventory items are essential. If the products cannot be read, `added` starts empty,
 * and an item that is already there gets its mark from the server's answer when it is imported.
 */
export async function openImport(): Promise<void> {
  const read = await forDialog(Promise.all([catalogue.reload(), products.reload(), categories.reload()]));
  if (!read) return;
  // The third result is left out on purpose: the categories are read from their resource below,
  // with an empty list when it holds none.
  const [items, listed] = read;
  if (!items.ok) return toast(lang('Could not load inventory items', 'Imeshindwa kupakia bidhaa za stoki'), 'error');
  if (items.data.length === 0) {
    const advice = lang(
      'No inventory items found. Add items in the Inventory module first.',
      'Hakuna bidhaa kwenye stoki. Ongeza bidhaa kwenye moduli ya Stoki kwanza.',
    );
    return toast(advice, 'info');
  }
  // Built once, outside the component, so drawing the dialog again does not lose the ticks.
  const state: Import = {
    items: items.data,
    storeCategories: categories.data ?? [],
    added: signal(new Set(listed.ok ? listed.data.map((product) => product.inventory_item_id ?? '') : [])),
    ticked: signal(new Set()),
  };
  return void openDialog(() => <ImportDialog state={state} />);
}
