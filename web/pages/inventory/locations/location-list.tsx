/*
 * Shows the places that hold stock as a table, with figures for each place worked out in the
 * browser. One loader reads the places and the stock balances together and hangs each balance row
 * on its place. The columns then count or add up those rows, so no figure is asked of the server
 * separately. The screen itself only reads; changing locations happens on the settings page.
 */
import { Settings } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { actor } from '#core/session/session-store.ts';
import { kindLabel } from '#features/location-kind.ts';
import { defaultIn, type StockLocation } from '#features/stock-locations/location-rules.ts';
import { stockLocations } from '#features/stock-locations/stock-locations.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { readBalances } from '../catalog/inventory-data.ts';
import { invTzs } from '../catalog/item-money.ts';

async function readStockedPlaces() {
  // Neither read needs the other's answer, so they run side by side. Both ids are left blank
  // because the table needs the balances of all places, not of one branch.
  const [places, balances] = await Promise.all([
    stockLocations.load(),
    readBalances({ branchId: '', warehouseId: '' }),
  ]);
  // Failed balances end the load here, so the table gets an error instead of places that all seem
  // to hold nothing.
  if (!balances.ok) return balances;
  // A row with a warehouseId is grouped under it, and one without under its branch's default: if
  // branch B has default place P, a row of B with no location counts towards P. A row that matches
  // no place in the list is left out of the table.
  return mapResult(places, (list) => {
    // A server that keeps a branch's stock as one gives no location: it is shown at the branch's default.
    const rowsByPlace = Map.groupBy(balances.data, (row) => row.warehouseId ?? defaultIn(list, row.branchId)?.id);
    // A place without balances gets an empty list, so its columns show 0 instead of failing on
    // undefined.
    return list.map((place) => ({ ...place, rows: rowsByPlace.get(place.id) ?? [] }));
  });
}

export function View() {
  const places = useResource(readStockedPlaces);
  // For anyone but an administrator this is false, and no button is drawn.
  const manage = isAdministrator(actor.value) && (
    <LinkButton href="/settings/#branches" icon={Settings}>
      {lang('Manage locations', 'Simamia maeneo')}
    </LinkButton>
  );

  return (
    <Screen
      title={lang('Warehouses', 'Maghala')}
      description={lang(
        'The shops and warehouses that hold your stock.',
        'Maduka na maghala yanayohifadhi stoki yako.',
      )}
      controls={manage}
    >
      <RecordList<StockLocation & { rows: StockBalance[] }>
        source={places}
        rowKey={(place) => place.id}
        search={false}
        empty={lang('No shops or warehouses yet.', 'Bado hakuna maduka wala maghala.')}
        columns={[
          textColumn(lang('Location', 'Eneo'), (place) => place.name, {
            strong: true,
            detail: (place) => (place.isDefault ? lang('Default of its branch', 'Chaguo-msingi la tawi') : ''),
          }),
          textColumn(WORDS.branch(), (place) => place.branchName),
          badgeColumn(WORDS.type(), ({ kind }) => ({
            label: kindLabel(kind),
            tone: kind === 'warehouse' ? 'highlight' : 'info',
          })),
          numberColumn(lang('Products', 'Bidhaa'), ({ rows }) => rows.filter((row) => row.quantityOnHand > 0).length),
          numberColumn(
            lang('Below reorder', 'Chini ya kiwango'),
            ({ rows }) => rows.filter((row) => row.isBelowReorderLevel).length,
          ),
          amountColumn(
            lang('Stock Value', 'Thamani ya Stoki'),
            ({ rows }) => sumBy(rows, (row) => invTzs(row.inventoryValue, row)),
            { total: true },
          ),
        ]}
      />
    </Screen>
  );
}
