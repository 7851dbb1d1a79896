/*
 * Draws the panels beside a farm's map: land-use totals, the farm's facts and the list of layers.
 * The first two only show what they are given. The layer list also writes the shared signals
 * hiddenLayers and isCleanView, from which map-state decides whether a zone is shown. Its switches
 * therefore have to use the same keys as switchOf.
 */
import { pinOf } from '#contract/farming/map/coordinates.ts';
import { pathLengthM, toUtm } from '#contract/farming/map/geometry.ts';
import { landUse, USE_TYPES } from '#contract/farming/map/land-use.ts';
import { isArea, landUseTotals, type LandZone, layerName, zoneColor } from '#contract/farming/map/land-zone.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import type { MappedFarm } from './farm-map.tsx';
import { hasBoundary, hiddenLayers, isCleanView, switchOf } from './map-state.ts';
import { acresOf, areaText, landUseLabel, lengthText, MAP_WORDS } from './map-words.ts';
import { OutsideLinks } from './outside-maps.tsx';
import { BOUNDARY_COLOR } from './zone-features.tsx';

export function Swatch({ color, kind }: { color: string; kind?: string }) {
  // A colour the browser cannot parse becomes an empty value instead of entering the style.
  return <span class="cfm-swatch" data-kind={kind} style={{ '--swatch': CSS.supports('color', color) ? color : '' }} />;
}

export function LandUseSummary({ zones }: Pick<MappedFarm, 'zones'>) {
  const totals = landUseTotals(zones);
  // The percentages are shares of the mapped uses added together, not of the farm's own area. With
  // uses of 3,000 and 1,000 m², the first is 3,000 of 4,000, or 75%.
  const whole = sumBy(totals, ({ areaSqm }) => areaSqm);
  return (
    <Stack gap="none">
      {totals.map(({ use, areaSqm }) => (
        <div class="cfm-row">
          <Swatch color={landUse(use).color} />
          <span>{landUseLabel(use)}</span>
          <Text tone="neutral" figure>{`${acresOf(areaSqm)} · ${wholePercentOf(areaSqm, whole)}%`}</Text>
        </div>
      ))}
    </Stack>
  );
}

export function FarmReport({ farm, zones }: MappedFarm) {
  const { areaSqm, geoPolygon = [], mapNotes } = farm;
  // Without a pin, both the UTM row and the outside links are left out.
  const centre = pinOf(farm);
  const utm = centre && toUtm(centre);
  // A stored perimeter wins; if it is missing or 0, the length is measured along the polygon.
  const perimeter = farm.boundaryPerimeterM || pathLengthM(geoPolygon);
  // Corners follow the same pattern: the stored count, else the number of points less one, so 5
  // points read as 4 corners.
  return (
    <Stack gap="small">
      <Facts
        layout="rows"
        facts={[
          { label: MAP_WORDS.area(), value: areaSqm ? areaText(areaSqm) : undefined },
          { label: lang('Perimeter', 'Mzingo'), value: perimeter ? lengthText(perimeter) : undefined },
          hasBoundary(farm) && {
            label: lang('Corners', 'Pembe'),
            value: farm.boundaryVertices || geoPolygon.length - 1,
          },
          utm && { label: `UTM ${utm.zone} ${utm.hemi}`, value: `${formatNumber(utm.e)} E, ${formatNumber(utm.n)} N` },
          { label: lang('Mapped features', 'Vipengele vya ramani'), value: formatNumber(zones.length) },
        ]}
      />
      {mapNotes && <Text tone="neutral">{mapNotes}</Text>}
      {centre && <OutsideLinks point={centre} of="farm" />}
    </Stack>
  );
}

interface LayerSwitch {
  /**
   * Must equal what switchOf returns for the layer's zones, or pressing the switch hides nothing.
   */
  key: string;
  name: string;
  title?: string;
  /**
   * Text instead of a number, because a folder can count lines and points together.
   */
  count: string;
  color: string;
  kind?: string;
}

function areaSwitches(zones: readonly LandZone[]): LayerSwitch[] {
  const byUse = Map.groupBy(zones.filter(isArea), switchOf);
  // Walking USE_TYPES keeps the rows in that list's order, whatever the order of the zones. A use
  // without areas gives an empty array, which flatMap drops.
  return USE_TYPES.flatMap(({ key: use, color }) => {
    const key = `use:${use}`;
    const areas = byUse.get(key);
    return areas ? { key, name: landUseLabel(use), count: String(areas.length), color } : [];
  });
}

/**
 * Lines and points are switched by the folder they came from, so one row can stand for both kinds.
 */
function folderSwitches(zones: readonly LandZone[]): LayerSwitch[] {
  const byFolder = Map.groupBy(
    zones.filter((zone) => !isArea(zone)),
    switchOf,
  );
  // Sorted by key, so the rows don't move when the zones arrive in another order.
  return [...byFolder.keys()].toSorted().flatMap((key) => {
    const members = byFolder.get(key) ?? [];
    const lines = members.filter(({ kind }) => kind === 'line').length;
    // What is not a line counts as a point: 5 members with 2 lines leave 3 points, and one line is
    // enough for the row's swatch to be a line.
    const points = members.length - lines;
    // Taking at most one member gives the row its name and colour source without a separate check
    // for an empty group.
    return members.slice(0, 1).map((first) => ({
      key,
      name: layerName(first.layer) || lang('Other', 'Nyingine'),
      title: first.layer,
      count: dotted(
        lines > 0 && lang(counted(lines, 'line'), `${lines === 1 ? 'mstari' : 'mistari'} ${lines}`),
        points > 0 && lang(counted(points, 'point'), `nukta ${points}`),
      ),
      color: zoneColor(first),
      kind: lines > 0 ? 'line' : 'point',
    }));
  });
}

function Switches({ heading, switches }: { heading: string; switches: LayerSwitch[] }) {
  if (switches.length === 0) return null;
  const hidden = hiddenLayers.value;
  function flip(key: string) {
    // Toggles one key: with {a, b} hidden, flipping b leaves {a}, and flipping c gives {a, b, c}.
    // The result is a new set, which the signal needs in order to notice a change.
    hiddenLayers.value = hidden.symmetricDifference(new Set([key]));
  }

  return (
    <Stack gap="none">
      <Text strong>{heading}</Text>
      {switches.map(({ key, name, title, count, color, kind }) => (
        <button
          key={key}
          type="button"
          class="cfm-row"
          title={title}
          aria-pressed={!hidden.has(key)}
          onClick={() => flip(key)}
        >
          <Swatch color={color} kind={kind} />
          <span>{name}</span>
          <Text tone="neutral">{count}</Text>
        </button>
      ))}
    </Stack>
  );
}

/**
 * Replaces the hidden set with the layers of the given zones, so an empty list shows everything.
 * Clean view is turned off first because isShown ignores hiddenLayers while it is on.
 */
function hideOnly(zones: readonly LandZone[]): void {
  isCleanView.value = false;
  hiddenLayers.value = new Set(zones.map(switchOf));
}

export function LayerList({ farm, zones }: MappedFarm) {
  // The boundary row is a plain legend entry without a switch, so "Hide all" leaves it as it is.
  return (
    <Stack gap="small">
      <Row>
        <Button size="small" onClick={() => hideOnly(zones)}>
          {lang('Hide all', 'Ficha zote')}
        </Button>
        <Button size="small" onClick={() => hideOnly([])}>
          {lang('Show all', 'Onyesha zote')}
        </Button>
      </Row>
      {hasBoundary(farm) && (
        <div class="cfm-row">
          <Swatch color={BOUNDARY_COLOR} kind="boundary" />
          <span>{MAP_WORDS.boundary()}</span>
        </div>
      )}
      <Switches heading={lang('Areas', 'Maeneo')} switches={areaSwitches(zones)} />
      <Switches heading={lang('Survey & reference', 'Upimaji na marejeo')} switches={folderSwitches(zones)} />
    </Stack>
  );
}
