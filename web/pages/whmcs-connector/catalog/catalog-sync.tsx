/*
 * Shows the synced catalog as a table and opens a drawer with the details of a clicked row. The
 * rows, columns, empty text and sync button come from catalog.ts, so they match the publish
 * screen. The drawer is built from the row already in memory and makes no request of its own.
 */
import type { CatalogItem } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { cycles, statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import {
  catalog,
  catalogColumns,
  emptyCatalog,
  invoiceLinePreview,
  notPublished,
  priceOf,
  sourceOf,
  syncAction,
} from './catalog.ts';

function ItemDetail({ item }: { item: CatalogItem }) {
  // Values may be left empty here, because the return below puts a dash in their place. Status and
  // cycle are filtered before joining, so an item with a status but no cycle shows the status
  // label alone, without a stray bullet. With neither, the join gives an empty string and so a
  // dash.
  const facts = [
    { label: WORDS.name(), value: item.name },
    { label: 'WHMCS ID', value: item.whmcsItemId },
    { label: lang('Source', 'Chanzo'), value: sourceOf(item) },
    { label: lang('Product ID', 'Namba ya bidhaa'), value: item.whmcsProductId },
    { label: lang('Service ID', 'Namba ya huduma'), value: item.whmcsServiceId },
    { label: lang('Group', 'Kundi'), value: item.groupName },
    { label: lang('Module', 'Moduli'), value: item.moduleName },
    {
      label: lang('Status / Cycle', 'Hali / Mzunguko'),
      value: [item.status && statusLook(item.status).label, item.billingCycle && cycles.label(item.billingCycle)]
        .filter(Boolean)
        .join(' • '),
    },
    { label: WORDS.price(), value: formatMoney(priceOf(item), item.currencyCode) },
    { label: lang('Inventory Link', 'Kiungo cha stoki'), value: item.inventoryItemId || notPublished() },
    {
      label: lang('Invoice Description Preview', 'Maelezo yatakayokuwa kwenye ankara'),
      value: invoiceLinePreview(item),
      wide: true,
    },
    {
      label: lang('WHMCS Description', 'Maelezo ya WHMCS'),
      wide: true,
      value: item.description
        ? item.description.split('\n').map((line, index) => <div key={index}>{line}</div>)
        : lang('No description available from WHMCS', 'WHMCS haina maelezo'),
    },
  ];
  // The || test replaces any falsy value, so an id of 0 or an empty string also shows as a dash,
  // not just a missing one.
  return (
    <Drawer id="catalogDetail" title={item.name ?? WORDS.item()}>
      <Facts facts={facts.map((fact) => ({ ...fact, value: fact.value || '—' }))} />
    </Drawer>
  );
}

/**
 * The row is captured when clicked, so an open drawer keeps showing that item object even if the
 * list is read again.
 */
export function View() {
  return (
    <ConnectedScreen
      id="tab-catalog"
      title={lang('Catalog Sync', 'Usawazishaji wa Katalogi')}
      description={lang(
        'Select a row to inspect its full WHMCS details.',
        'Chagua mstari kuona maelezo yake yote ya WHMCS.',
      )}
      mainAction={syncAction()}
    >
      <RecordList
        source={catalog}
        rowKey={(item) => item.itemId}
        columns={catalogColumns()}
        empty={emptyCatalog()}
        onRowClick={(item) => openDialog(() => <ItemDetail item={item} />)}
      />
    </ConnectedScreen>
  );
}
