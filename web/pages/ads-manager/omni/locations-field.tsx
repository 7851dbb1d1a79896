/*
 * Lets the user build a list of places by searching or by pressing a map. The field passed in is
 * the one store: the form, the map dialog, the chips and the drawn shapes all work on its value. A
 * change made in the dialog is therefore already in the form when the dialog closes, with nothing
 * to confirm or undo. Search results enter through addPlace, map presses through pinChip.
 */
import { useSignal } from '@preact/signals';
import { Building2, Flag, Map as MapIcon, MapPin } from 'lucide-preact';
import { clamp } from '#contract/numbers.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import type { Field } from '#ui/form/field.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { LatLng, MapShape } from '#widgets/map/map-shapes.ts';
import { MapView } from '#widgets/map/map-view.tsx';
import { adsData } from '../ads-data.ts';
import { ChipRow, SearchPicker } from '../frame/search-picker.tsx';
import { addPlace, type GeoChip, PIN_RADIUS_KM, pinChip, placeKind } from './geo-chips.ts';

const AREA_COLOUR = '#22b378';
const ICONS = { country: Flag, region: MapIcon, city: Building2 };
const MOST_KM = 80;
/**
 * The smaller the area, the closer the map goes in: 5 for a country, 9 for a city or pin.
 */
const ZOOMS = { country: 5, region: 7, city: 9, pin: 9 };
const ALL_OF_TANZANIA: { at: LatLng; zoom: number } = { at: [-6.37, 34.89], zoom: 5 };

interface OfChips {
  field: Field<GeoChip[]>;
}

async function searchPlaces(q: string) {
  const reply = await adsData.rows('GET /ads-manager/geo/search', 'results?', { query: { q, platform: 'meta' } });
  // placeKind serves as the test: places for which it gives undefined, such as postal codes, are
  // not offered. Without this a pick of one would do nothing, since addPlace refuses them.
  return mapResult(reply, (places) => places.filter(placeKind));
}

function PlaceSearch({
  field,
  onPick,
  ...picker
}: OfChips & { most: number; empty: string; onPick?: (chip: GeoChip) => void }) {
  return (
    <SearchPicker
      {...picker}
      label={lang('Locations', 'Maeneo')}
      placeholder={lang('Country, region or city', 'Nchi, mkoa au mji')}
      search={searchPlaces}
      describe={(place) => ({
        title: place.name,
        detail: dotted(place.type, place.region, place.countryName),
        icon: ICONS[placeKind(place) ?? 'country'],
      })}
      onPick={(place) => {
        // A place that is already listed leaves the value as it was.
        field.value = addPlace(field.value, place);
        // Built against an empty list so that the check for duplicates cannot apply. Picking a
        // place that is already listed adds nothing, yet the map still flies to it. A place
        // without a kind gives no chip and the loop does not run.
        for (const chip of addPlace([], place)) onPick?.(chip);
      }}
    />
  );
}

/**
 * The row hands back the chips that remain, and these replace the whole value. A radius is shown
 * only where there is one, as in a city's 25km.
 */
function Chips({ field, empty }: OfChips & { empty: string }) {
  if (field.value.length === 0) return <Text tone="neutral">{empty}</Text>;
  return (
    <ChipRow
      items={field.value}
      label={({ label, radiusKm }) => dotted(label, radiusKm && `${radiusKm}km`)}
      onChange={(kept) => (field.value = kept)}
    />
  );
}

/**
 * A region becomes a marker, a city a marker with a circle around it, and a pin a circle that
 * carries the title itself.
 */
function shapesOf({ type, lat, lng, label, radiusKm = 0 }: GeoChip): MapShape[] {
  // The test is for undefined because 0 is a valid coordinate. Cities and regions read back from a
  // saved campaign have no coordinates, so they appear as chips but not on the map.
  if (type === 'country' || lat === undefined || lng === undefined) return [];
  const at: LatLng = [lat, lng];
  // Chips count in kilometres and the map in metres: a city's 25 becomes 25 000.
  const area: MapShape = { kind: 'circle', at, radiusMetres: radiusKm * 1000, color: AREA_COLOUR, fillOpacity: 0.07 };
  if (type === 'pin') return [{ ...area, fillOpacity: 0.1, title: label }];
  return [{ kind: 'pin', at, title: label }, ...(type === 'city' ? [area] : [])];
}

function MapPanel({ field }: OfChips) {
  // Applies to the next pin only; each chip keeps the radius it was made with.
  const radiusKm = useSignal(PIN_RADIUS_KM);
  // Changes only through a search pick. Dropping a pin leaves the view alone, so several can be
  // placed in a row.
  const view = useSignal(ALL_OF_TANZANIA);

  function flyTo({ type, lat, lng }: GeoChip) {
    // A new object counts as a change to the signal even with equal numbers, so picking the same
    // place again sets the view anew. Stays put when the place has no coordinates.
    if (lat !== undefined && lng !== undefined) view.value = { at: [lat, lng], zoom: ZOOMS[type] };
  }

  // The radius is checked again when the map is pressed: an empty or zero one becomes 20 before
  // the clamp, which would otherwise raise 0 to 1, and 200 becomes 80. The footer can be a plain
  // cancel button because each change is already in the field.
  return (
    <Dialog
      size="large"
      title={lang('Pick on the map', 'Chagua kwenye ramani')}
      footer={<CancelButton>{lang('Done', 'Nimemaliza')}</CancelButton>}
    >
      <Stack gap="small">
        <PlaceSearch
          field={field}
          most={10}
          empty={lang(
            'No matches. Connect a Meta account to search regions/cities.',
            'Hakuna kinacholingana. Unganisha akaunti ya Meta kutafuta mikoa na miji.',
          )}
          onPick={flyTo}
        />
        <MapView
          label={lang('Map: press it to drop a pin', 'Ramani: bonyeza kuweka alama')}
          height={320}
          shapes={field.value.flatMap(shapesOf)}
          view={view.value}
          onClick={([lat, lng]) =>
            (field.value = [...field.value, pinChip(lat, lng, clamp(radiusKm.value || PIN_RADIUS_KM, 1, MOST_KM))])
          }
        />
        <NumberField
          label={lang('Radius of the next pin', 'Nusu kipenyo cha alama inayofuata')}
          hint={lang('Press the map to drop a pin.', 'Bonyeza ramani kuweka alama.')}
          suffix="km"
          min={1}
          max={MOST_KM}
          field={radiusKm}
        />
        <Text strong>
          {lang('Selected', 'Yaliyochaguliwa')} ({field.value.length})
        </Text>
        <Chips field={field} empty={lang('None yet — search or drop a pin.', 'Bado hakuna — tafuta au weka alama.')} />
      </Stack>
    </Dialog>
  );
}

/**
 * The dialog gets the same field as the search box and chips here, so both places edit one list.
 */
export function LocationsField({ field }: OfChips) {
  return (
    <Stack gap="small">
      <PlaceSearch
        field={field}
        most={12}
        empty={lang(
          'No matches. Connect a Meta account to search regions/cities, or drop a map pin.',
          'Hakuna kinacholingana. Unganisha akaunti ya Meta kutafuta mikoa na miji, au weka alama kwenye ramani.',
        )}
      />
      <Row justify="between">
        <Chips
          field={field}
          empty={lang(
            'No locations yet — search a country/region/city or drop a map pin.',
            'Bado hakuna maeneo — tafuta nchi, mkoa au mji, au weka alama kwenye ramani.',
          )}
        />
        <Button size="small" icon={MapPin} onClick={() => void openDialog(() => <MapPanel field={field} />)}>
          {lang('Drop a map pin', 'Weka alama kwenye ramani')}
        </Button>
      </Row>
    </Stack>
  );
}
