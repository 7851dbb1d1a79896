/*
 * Shows one zone of a farm's map in a drawer, with tabs for its facts, work, money, contents and
 * place on the map. Which tabs and actions apply depends mainly on whether the zone is an area and
 * whether it is linked to a plot or sub-plot outside the trash. The drawer keeps the zone's id,
 * not the zone, and looks it up in the loaded list, so a changed list shows through. That id is
 * also shared with the map as the selected zone.
 */
import { Trash2 } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { type Entity, flowOf } from '#contract/farming/manage/activity-flow.ts';
import { pathLengthM } from '#contract/farming/map/geometry.ts';
import {
  featuresInside,
  indexPieces,
  isArea,
  isParcel,
  type LandZone,
  zoneColor,
} from '#contract/farming/map/land-zone.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { logWorkAction } from '../labour/open.ts';
import { addActivityAction } from '../manage/actions.ts';
import { FlowTable } from '../manage/drawer/entity-lists.tsx';
import { openEntity } from '../manage/open.ts';
import { LedgerCards } from '../manage/portfolio/ledger-cards.tsx';
import { FARM_WORDS } from '../manage/terms.ts';
import { kept } from '../oversight/rights.ts';
import { findRecord } from '../store/farm-store.ts';
import { farmIndex } from '../store/farm-view.ts';
import { SmallMap } from './farm-map.tsx';
import { Swatch } from './map-panels.tsx';
import { selectedZoneId, zonesOf } from './map-state.ts';
import { acresOf, areaText, kindLabel, lengthText, MAP_WORDS, measureOf } from './map-words.ts';
import { deleteZone, landOf, makePlotFromZone } from './zone-actions.ts';
import { parcelOwner } from './zone-features.tsx';

interface ZoneProps {
  zone: LandZone;
  zones: readonly LandZone[];
}

function Overview({ zone, zones }: ZoneProps) {
  // `whole` is the area of the zone's pieces together. Its row appears just where it exceeds the
  // zone's own area by more than 1 m²: with 5,000 of its own and 8,000 in total it is shown, with
  // 5,000.4 in total it is left out.
  const { whole } = indexPieces(zones)(zone);
  const owner = isParcel(zone) && parcelOwner(zone);
  // One row holds an area, a length or a position, so its label has to follow the kind of the
  // zone.
  const measure = { zone: MAP_WORDS.area(), line: lang('Length', 'Urefu'), point: lang('Position', 'Mahali') }[
    zone.kind
  ];
  return (
    <Facts
      facts={[
        { label: WORDS.type(), value: kindLabel(zone) },
        { label: measure, value: measureOf(zone) },
        whole - (zone.areaSqm ?? 0) > 1 && { label: lang('All its pieces', 'Vipande vyote'), value: areaText(whole) },
        isArea(zone) && { label: lang('Perimeter', 'Mzingo'), value: lengthText(pathLengthM(zone.geometry[0] ?? [])) },
        owner && { label: lang('Owner', 'Mmiliki'), value: owner.name + (owner.inferred ? '?' : '') },
        owner && { label: lang('Certificate', 'Hati'), value: owner.cert },
        isArea(zone) && { label: FARM_WORDS.plot(), value: landOf(zone)?.name },
        { label: lang('Layer', 'Tabaka'), value: zone.layer },
        { label: WORDS.notes(), value: zone.notes, wide: true },
      ]}
    />
  );
}

/**
 * `place` is the live plot or sub-plot linked to the zone. Without one there is nothing to log
 * against, so the tab asks for a plot to be made first.
 */
function Work({ place }: { place: Entity | undefined }) {
  if (!place) {
    return (
      <EmptyState compact>
        {lang(
          'Make this area a plot to log work and costs against it.',
          'Fanya eneo hili kitalu ili urekodi kazi na gharama zake.',
        )}
      </EmptyState>
    );
  }
  return (
    <>
      <Row>
        <ActionButtons actions={[addActivityAction(place.id), logWorkAction({ placeId: place.id })]} />
      </Row>
      <FlowTable rows={flowOf(farmIndex(), place)} jump={({ kind, id }) => void openEntity(kind, id)} />
    </>
  );
}

/**
 * A click on a feature calls `show`, which turns the same drawer to that feature and does not open
 * a second one on top.
 */
function Inside({ zone, zones, show }: ZoneProps & { show: (zoneId: string) => void }) {
  const inside = featuresInside(zone, zones);
  if (inside.length === 0)
    return <EmptyState compact>{lang('Nothing is mapped inside it.', 'Hakuna kilichochorwa ndani yake.')}</EmptyState>;
  return (
    <Card flush>
      <ItemList>
        {inside.map((feature) => (
          <Item
            key={feature.zoneId}
            leading={<Swatch color={zoneColor(feature)} kind={feature.kind} />}
            title={feature.name}
            detail={dotted(
              kindLabel(feature),
              isArea(feature) ? acresOf(feature.areaSqm) : feature.kind === 'line' && measureOf(feature),
            )}
            onClick={() => show(feature.zoneId)}
          />
        ))}
      </ItemList>
    </Card>
  );
}

function ZoneDrawer({ farmId, firstId, close }: { farmId: string; firstId: string; close: () => void }) {
  // Zone and tab share one state so that they change together. Going to a feature inside sets the
  // new id and returns to the overview at once; otherwise a tab that the new zone lacks, such as
  // `activity` for a line, could stay selected.
  const [{ zoneId, tab }, setView] = useState({ zoneId: firstId, tab: 'overview' });
  const source = zonesOf(farmId);
  const farm = findRecord('farms', farmId);
  // Publishes the shown zone as the selected one. On a change of zone the cleanup runs before the
  // new effect, so the value passes through undefined to the new id; on closing it stays
  // undefined.
  useEffect(() => {
    selectedZoneId.value = zoneId;
    return () => void (selectedZoneId.value = undefined);
  }, [zoneId]);

  // Works out the drawer's actions and tabs from the zone that was found. Entries that come out
  // false or undefined are those that do not apply to it.
  function describe(zone: LandZone): RecordLook {
    const parts = { zone, zones: source.data ?? [] };
    const land = landOf(zone);
    // A sub-plot carries the id of its parent plot while a plot carries a `farmId`, so the
    // presence of `plotId` tells the two apart.
    const place: Entity | undefined = land && { kind: 'plotId' in land ? 'subplot' : 'plot', id: land.id };
    // Moves to the activity tab once the zone has its plot. If the question is declined, or the
    // plot is not made or not linked, the view stays where it was.
    const makePlot = async () => (await makePlotFromZone(farmId, zone)) && setView({ zoneId, tab: 'activity' });
    const inside = <Inside {...parts} show={(id) => setView({ zoneId: id, tab: 'overview' })} />;
    return {
      name: zone.name,
      description: dotted(kindLabel(zone), farm?.name),
      actions: [
        place && { label: lang('Open plot', 'Fungua kitalu'), run: () => openEntity(place.kind, place.id) },
        !place && isArea(zone) && kept({ label: lang('Make it a plot', 'Fanya kitalu'), run: makePlot }),
        kept({
          label: WORDS.delete(),
          icon: Trash2,
          danger: true,
          // Closes after a successful deletion; a declined or failed one leaves the drawer on the
          // zone.
          run: async () => (await deleteZone(zone)) && close(),
        }),
      ],
      tabs: [
        { id: 'overview', label: WORDS.overview(), content: <Overview {...parts} /> },
        isArea(zone) && { id: 'activity', label: FARM_WORDS.activity(), content: <Work place={place} /> },
        place && { id: 'money', label: lang('Money', 'Fedha'), content: <LedgerCards placeId={place.id} compact /> },
        isArea(zone) && { id: 'inside', label: lang('Inside', 'Ndani'), content: inside },
        farm && {
          id: 'map',
          label: MAP_WORDS.map(),
          content: <SmallMap farm={farm} zones={parts.zones} focusId={zoneId} />,
        },
      ],
    };
  }

  // A zone that has left the list matches no id, and `missing` is the text for that case. Changing
  // the tab keeps the current zone id.
  return (
    <RecordDrawer
      id="cfZoneDrawer"
      kind={MAP_WORDS.farmMap()}
      source={partOf(source, (zones) => zones.find((zone) => zone.zoneId === zoneId))}
      missing={lang('It is no longer on the map.', 'Halipo tena kwenye ramani.')}
      tab={tab}
      onTab={(next) => setView({ zoneId, tab: next })}
      describe={describe}
    />
  );
}

export function openZoneDrawer(farmId: string, zoneId: string): void {
  void openDialog((close) => <ZoneDrawer farmId={farmId} firstId={zoneId} close={close} />);
}
