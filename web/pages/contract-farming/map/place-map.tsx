/*
 * Provides the map tabs of a farm and of a piece of its land. Both read the farm's zones through
 * zonesOf and so share one loaded list per farm. Below the zones, each tab adds RecordMap, which
 * draws the boundary or pin stored on the record itself and so does not depend on the zones.
 * Buttons lead on to the full map or start an import.
 */
import { Upload } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { Farm, Land, Mapped } from '#contract/farming/manage/farm-records.ts';
import { closedPolygon, pinOf } from '#contract/farming/map/coordinates.ts';
import { boundsOf, planarAreaSqm, type Point } from '#contract/farming/map/geometry.ts';
import { isArea, zoneColor } from '#contract/farming/map/land-zone.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { kept } from '../oversight/rights.ts';
import { BoundarySketch, typedAreaText } from './boundary/boundary-sketch.tsx';
import { SmallMap } from './farm-map.tsx';
import { LandUseSummary, Swatch } from './map-panels.tsx';
import { zonesOf } from './map-state.ts';
import { areaText, kindLabel, MAP_WORDS } from './map-words.ts';
import { importMapFile, openFarmMap } from './open.ts';
import { EmbeddedMap, OutsideLinks } from './outside-maps.tsx';

function viewAround(points: Point[]) {
  const { west, east, south, north } = boundsOf(points);
  // In degrees. A single pin has no extent and gets 0.003 on each side. An extent of 0.01 gets
  // 22%, or 0.0022, while 0.002 would get only 0.00044 and is raised to 0.001.
  const margin = (extent: number) => (extent === 0 ? 0.003 : Math.max(0.001, extent * 0.22));
  const [across, down] = [margin(east - west), margin(north - south)];
  return { west: west - across, east: east + across, south: south - down, north: north + down };
}

/** The street map comes from another site, so it is fetched only when asked for. */
function RecordMap({ record }: { record: Mapped }) {
  const [showsStreets, setShowsStreets] = useState(false);
  const ring = closedPolygon(record.geoPolygon);
  const pin = pinOf(record);
  // The ring is preferred, and the pin stands in only when there is no ring. With neither, the
  // list is empty and the card is left out.
  const points = ring.length > 0 || !pin ? ring : [pin];
  if (points.length === 0) return null;
  // A stored area wins; if it is missing or 0, the area is worked out from the ring. A record with
  // only a pin ends with no area and is described as "Pin only".
  const areaSqm = record.areaSqm || planarAreaSqm(ring);
  // The sketch gets the ring alone, while the street map is framed around `points`, so a record
  // with just a pin still has a place to show.
  return (
    <Card title={MAP_WORDS.map()} description={areaSqm ? typedAreaText(areaSqm) : lang('Pin only', 'Alama tu')}>
      <Stack gap="small">
        <BoundarySketch points={ring} />
        {showsStreets && <EmbeddedMap box={viewAround(points)} pin={pin} height={260} />}
        <Row>
          <Button size="small" aria-expanded={showsStreets} onClick={() => setShowsStreets(!showsStreets)}>
            {lang('Street map', 'Ramani ya mitaa')}
          </Button>
          {pin && <OutsideLinks point={pin} of="boundary" />}
        </Row>
      </Stack>
    </Card>
  );
}

export function FarmMapTab({ farm }: { farm: Farm }) {
  // Only the upload passes through kept; "Open map" is offered regardless of what kept returns. Of
  // the chosen files, just the first is imported.
  const actions = (
    <Row>
      {kept(
        <ChooseFiles onFiles={([file]) => file && importMapFile(farm.id, file)}>
          {(choose) => (
            <Button size="small" icon={Upload} onClick={choose}>
              {MAP_WORDS.upload()}
            </Button>
          )}
        </ChooseFiles>,
      )}
      <Button size="small" onClick={() => openFarmMap(farm.id)}>
        {lang('Open map', 'Fungua ramani')}
      </Button>
    </Row>
  );
  // RecordMap stands outside Loaded, so the farm's own boundary can be seen while the zones are
  // loading or if they fail.
  return (
    <>
      <Card title={lang('Farm map & land use', 'Ramani na matumizi ya ardhi')} footer={actions}>
        <Loaded resource={zonesOf(farm.id)} loading={lang('Loading map…', 'Inapakia ramani…')}>
          {(zones) => (
            <Stack gap="small">
              <SmallMap farm={farm} zones={zones} />
              <LandUseSummary zones={zones} />
            </Stack>
          )}
        </Loaded>
      </Card>
      <RecordMap record={farm} />
    </>
  );
}

export function LandMapTab({ land, farmId }: { land: Land; farmId: string }) {
  return (
    <>
      <Loaded resource={zonesOf(farmId)}>
        {(zones) => {
          // Zones are linked by the record's id. The import puts a sub-plot's id in plotId as
          // well, so this comparison serves plots and sub-plots alike.
          const linked = zones.filter(({ plotId }) => plotId === land.id);
          if (linked.length === 0) {
            const hint = lang(
              'Not mapped yet. Edit it to add its boundary.',
              'Bado hakina ramani. Kihariri uweke mpaka wake.',
            );
            // The hint appears only when the land has no polygon of its own. With one, this gives
            // false and draws nothing, and RecordMap below shows the boundary instead.
            return !land.geoPolygon?.length && <EmptyState compact>{hint}</EmptyState>;
          }
          // Linked lines and points are listed too, but only areas show a size. The button passes
          // the zone's id along, so the full map opens with that zone in focus.
          return (
            <Card title={lang('On the farm map', 'Kwenye ramani ya shamba')} flush>
              <ItemList>
                {linked.map((zone) => (
                  <Item
                    leading={<Swatch color={zoneColor(zone)} kind={zone.kind} />}
                    title={dotted(zone.name, kindLabel(zone))}
                    detail={isArea(zone) && areaText(zone.areaSqm)}
                    trailing={
                      <Button size="small" onClick={() => openFarmMap(farmId, zone.zoneId)}>
                        {MAP_WORDS.map()}
                      </Button>
                    }
                  />
                ))}
              </ItemList>
            </Card>
          );
        }}
      </Loaded>
      <RecordMap record={land} />
    </>
  );
}
