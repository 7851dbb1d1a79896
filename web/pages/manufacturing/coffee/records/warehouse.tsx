/*
 * Covers coffee from its arrival in the warehouse to its hand-over or hold in transit. Three of
 * the tabs list records of one type, while the in-store tab shows current stock, taken from the
 * ledger's stockInHand. The helpers word two cells of the hand-over tab: where the goods were put,
 * and whether the receiver has confirmed them.
 */
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { locationFullName } from '../../locations/location-words.ts';
import { locations } from '../../locations/locations.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { kgText } from '../frame/figures.ts';
import { tabName } from '../frame/tab-names.ts';
import { commodities, HEADS } from '../frame/terms.ts';
import { heldLines, lineName, stockInHand } from '../ledger/ledger-data.ts';
import { batchColumn, moistureColumn, typePanel } from './record-panel.tsx';

/**
 * Built once at module level, so each render of the list gets the same source object.
 */
const held = partOf(stockInHand, heldLines);

/**
 * The refresh is asked of stockInHand, the whole ledger reading, and the list shows the part
 * derived from it. A row is identified by commodity and key together, since the commodity is a
 * separate part of the line's identity.
 */
function InStore() {
  useFresh(stockInHand);
  return (
    <RecordList<ReturnType<typeof heldLines>[number]>
      source={held}
      search={false}
      rowKey={({ commodity, key }) => commodity + key}
      empty={lang('No coffee is in store.', 'Hakuna kahawa ghalani.')}
      columns={[
        textColumn(HEADS.stage(), ({ commodity }) => commodities.label(commodity), { strong: true }),
        textColumn(lang('Crop and grade', 'Zao na daraja'), lineName),
        numberColumn(HEADS.bags(), ({ closingBags }) => closingBags, { total: true }),
        numberColumn(HEADS.kg(), ({ closingKg }) => closingKg, { total: true }),
      ]}
    />
  );
}

/**
 * Looks up the location by id so that its present full name is shown, followed by the net weight
 * in brackets when that is above 0. A hand-over of 600 kg adds the 600 kg; one of 0 shows the name
 * alone.
 */
function storedInto(handOver: Details): string {
  const place = locations().find(({ id }) => id === handOver['Location ID']);
  const kg = detailNumber(handOver, 'Net kg');
  // When the id matches no known location, the name stored on the hand-over is used instead,
  // without the weight.
  if (!place) return detailText(handOver, 'Location name');
  return locationFullName(place) + (kg > 0 ? ` (${kgText(kg)})` : '');
}

/**
 * Only an answer that normalises to "yes" counts as acknowledged. A missing answer or any other
 * word stays pending.
 */
const acknowledgement = (handOver: Details): BadgeLook =>
  nameKey(detailText(handOver, 'Acknowledged')) === 'yes'
    ? { label: lang('Acknowledged', 'Imepokelewa'), tone: 'success' }
    : { label: lang('Pending', 'Inasubiri'), tone: 'warning' };

/**
 * The in-store panel has no form, because stock is a result of other records and is not entered
 * itself. It is also written out directly, so the phase check in typePanel does not apply to it.
 */
export function View() {
  const bags = figureColumn('Bag count', 'Magunia');
  return (
    <RecordTabs
      title={tabName('coffee-warehouse')}
      panels={[
        typePanel('coffee-warehouse-intake', [
          batchColumn(),
          figureColumn('Parchment kg', 'Kilo za parchment'),
          moistureColumn('Moisture % at intake'),
          detailColumn('Storage location', 'Mahali'),
        ]),
        { id: 'in-store', label: lang('In store', 'Iliyopo ghalani'), content: <InStore /> },
        typePanel('coffee-custody-handoff', [
          batchColumn(),
          bags,
          detailColumn('Handed to', 'Aliyekabidhiwa'),
          textColumn(lang('Stored into', 'Imehifadhiwa'), ({ details }) => storedInto(details), { phone: 'wide' }),
          badgeColumn(WORDS.status(), ({ details }) => acknowledgement(details)),
        ]),
        typePanel('coffee-transit-hold', [
          batchColumn(),
          figureColumn('Kg', 'Kilo'),
          bags,
          detailColumn('Held at', 'Ilipozuiwa'),
          detailColumn('Reason', 'Sababu', { phone: 'wide' }),
        ]),
      ]}
    />
  );
}
