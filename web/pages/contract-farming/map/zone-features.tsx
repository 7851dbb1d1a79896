/*
 * Turns a farm's zones and boundary into features for the map widget, with a style and a popup,
 * and a label where one fits. `zoneFeatures` sorts the zones into drawing order and then works out
 * these parts zone by zone; the totals over pieces and the check for a plan are made once
 * beforehand, from the whole list. Contours, legs and beacons are told by words in the layer, for
 * contours also in the name, so renaming a layer can change how its features look.
 */
import type { Farm } from '#contract/farming/manage/farm-records.ts';
import { closedPolygon } from '#contract/farming/map/coordinates.ts';
import {
  baseName,
  beforeDash,
  indexPieces,
  isArea,
  isInUseFolder,
  isParcel,
  isPlan,
  type LandZone,
  layerName,
  ownerOf,
  zoneColor,
} from '#contract/farming/map/land-zone.ts';
import { deployment } from '#core/deployment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Stack } from '#ui/screen/layout.tsx';
import type { FeatureLabel, FeatureStyle, MapFeature } from '#widgets/map/map-features.ts';
import { openEntity } from '../manage/open.ts';
import { acresOf, areaText, kindLabel, MAP_WORDS, measureOf } from './map-words.ts';
import { openZone } from './open.ts';

const WHITE = '#ffffff';
/**
 * Areas below this get no label, and those below the next figure get one marked as small. Both are
 * compared with the area of the pieces together.
 */
const LEAST_LABELLED_SQM = 1500;
const SMALL_AREA_SQM = 16_000;
const NOTES_LENGTH = 140;

export const BOUNDARY_COLOR = '#ffb300';
/**
 * The fill of cleared land refers to an SVG pattern by this id, so the pattern on the page has to
 * carry the same one.
 */
export const HATCH_ID = 'cfmHatch';

const isContour = ({ kind, layer = '', name }: LandZone) => kind === 'line' && /contour/i.test(`${layer} ${name}`);
/**
 * Reads the number that the name starts with: "1250 m" gives 1250 and is major, "1255" leaves 5
 * and is minor. A name without a leading number gives NaN, which counts as minor too.
 */
const isMajorContour = ({ name }: LandZone) => Number.parseInt(name, 10) % 10 === 0;
const isLeg = ({ layer = '' }: LandZone) => /leg/i.test(layer);
const isBeacon = ({ layer = '' }: LandZone) => /beacon|vertex|corner/i.test(layer);
export const parcelOwner = (zone: LandZone) => ownerOf(zone, deployment.landRegistryPrefix);

/**
 * The order of the checks matters: parcels come before other areas, and contours before other
 * lines, because the later cases are more general. The selected style lists just what changes on
 * selection.
 */
function stylesOf(zone: LandZone): [usual: FeatureStyle, selected: Partial<FeatureStyle>] {
  const color = zoneColor(zone);
  if (isParcel(zone))
    return [{ color: '#00e5ff', weight: 3, fill: false, className: 'cfm-parcel-line' }, { color: WHITE }];
  if (isArea(zone)) {
    // Spread last in both styles, so the hatch replaces their fill and opacity, also on selection.
    // For other uses this is false, and spreading false adds nothing.
    const hatch = zone.useType === 'cleared' && { fillColor: `url(#${HATCH_ID})`, fillOpacity: 0.85 };
    return [
      { color, weight: 1.5, fillColor: color, fillOpacity: 0.35, ...hatch },
      { color: WHITE, weight: 3, fillOpacity: 0.55, ...hatch },
    ];
  }
  if (isContour(zone)) {
    return [
      { color: WHITE, ...(isMajorContour(zone) ? { weight: 1.6, opacity: 0.85 } : { weight: 0.7, opacity: 0.5 }) },
      {},
    ];
  }
  if (zone.kind === 'line') {
    return isLeg(zone)
      ? [
          { color: '#ffeb3b', weight: 1.2, opacity: 0.9, dashArray: '2 5' },
          { color: WHITE, weight: 3 },
        ]
      : [
          { color, weight: 2.5, opacity: 0.95 },
          { color: WHITE, weight: 4 },
        ];
  }
  // A leg's point is only there to carry its distance as a label.
  if (isLeg(zone)) return [{ color: 'transparent', weight: 0, radius: 1.5, fillOpacity: 0 }, {}];
  const dot = isBeacon(zone)
    ? { weight: 1.5, radius: 5, fillColor: '#e53935' }
    : { weight: 1.2, radius: 4.5, fillColor: color };
  return [{ color: WHITE, fillOpacity: 1, ...dot }, { radius: 7 }];
}

function labelOf(zone: LandZone, shape: { whole: number; isMain: boolean }, inPlan: boolean): FeatureLabel | undefined {
  const { kind, name } = zone;
  // A beacon's label stops at the first white space, so "B12 iron pin" becomes "B12".
  if (kind === 'point') return { title: isBeacon(zone) && !isLeg(zone) ? (name.split(/\s/)[0] ?? '') : name };
  if (kind === 'line') return isContour(zone) && isMajorContour(zone) ? { title: name } : undefined;
  // One main piece carries the label for the whole area. In total 1,400 m² gets none, 12,000 m² a
  // small one and 20,000 m² the usual one, unless it is a parcel, whose label is marked `always`.
  if (!shape.isMain || shape.whole < LEAST_LABELLED_SQM) return undefined;
  const acres = acresOf(shape.whole);
  if (isParcel(zone)) {
    const owner = parcelOwner(zone);
    return { title: owner.name + (owner.inferred ? '?' : ''), detail: dotted(acres, owner.cert), always: true };
  }
  // In a plan, areas outside the in-use folder count as small whatever their size.
  const small = shape.whole < SMALL_AREA_SQM || (inPlan && !isInUseFolder(zone));
  return { title: beforeDash(baseName(zone)), detail: acres, small };
}

interface PopupProps {
  title: string;
  subtitle: string;
  facts?: OptionalItems<string>;
  action: string;
  run: () => unknown;
  close: () => void;
}

function Popup({ title, subtitle, facts = [], action, run, close }: PopupProps) {
  // The popup goes away before the action runs, so it is not left standing beside what the action
  // opens.
  function act() {
    close();
    run();
  }

  return (
    <Stack gap="tight" align="start">
      <Text strong>{title}</Text>
      <Text tone="neutral">{subtitle}</Text>
      {facts.filter(Boolean).map((fact) => (
        <Text>{fact}</Text>
      ))}
      <Button variant="primary" size="small" onClick={act}>
        {action}
      </Button>
    </Stack>
  );
}

function popupTexts(zone: LandZone, whole: number) {
  const { notes = '', areaSqm = 0 } = zone;
  const folder = layerName(zone.layer);
  // White space is folded before the cut, so line breaks and indents do not use up the 140
  // characters.
  const note = notes.replaceAll(/\s+/g, ' ').slice(0, NOTES_LENGTH) + (notes.length > NOTES_LENGTH ? '…' : '');
  if (!isArea(zone))
    return { title: zone.name, subtitle: dotted(kindLabel(zone), folder), facts: [measureOf(zone), note] };
  const owner = isParcel(zone) && parcelOwner(zone);
  return {
    title: owner ? owner.name + (owner.inferred ? lang(' (inferred)', ' (inakisiwa)') : '') : baseName(zone),
    subtitle: kindLabel(zone),
    facts: [
      areaText(whole),
      whole - areaSqm > 1 && lang('this piece: ', 'kipande hiki: ') + acresOf(areaSqm),
      owner ? owner.cert && lang('Certificate ', 'Hati ') + owner.cert : folder,
      note,
    ],
  };
}

const heightOf = (zone: LandZone) => (isParcel(zone) ? 1 : { zone: 0, line: 2, point: 3 }[zone.kind]);

/** In the order of drawing: the larger areas under the smaller, then parcels, lines and points. */
export function zoneFeatures(farmId: string, zones: readonly LandZone[]): { zone: LandZone; feature: MapFeature }[] {
  const [shapeOf, inPlan] = [indexPieces(zones), isPlan(zones)];
  // Sorts a copy and leaves the given list alone. Two plain areas of 9,000 and 2,000 m² tie at
  // rank 0, so the larger goes first and does not cover the smaller; a missing area counts as 0.
  return zones
    .toSorted((one, other) => heightOf(one) - heightOf(other) || (other.areaSqm ?? 0) - (one.areaSqm ?? 0))
    .map((zone) => {
      const [style, selectedStyle] = stylesOf(zone);
      const feature: MapFeature = {
        id: zone.zoneId,
        kind: zone.kind === 'zone' ? 'area' : zone.kind,
        geometry: zone.geometry,
        color: zoneColor(zone),
        style,
        selectedStyle,
        label: labelOf(zone, shapeOf(zone), inPlan),
        popup: (close) => (
          <Popup
            {...popupTexts(zone, shapeOf(zone).whole)}
            action={lang('Open 360°', 'Fungua 360°')}
            run={() => openZone(farmId, zone.zoneId)}
            close={close}
          />
        ),
      };
      return { zone, feature };
    });
}

export function boundaryFeature({ id, name, geoPolygon, areaSqm }: Farm): MapFeature {
  // The feature takes the farm's own id. It has no fill, so that the zones inside the outline stay
  // visible, and a missing or zero area is left out of the subtitle.
  return {
    id,
    kind: 'area',
    geometry: [closedPolygon(geoPolygon)],
    color: BOUNDARY_COLOR,
    style: { color: BOUNDARY_COLOR, weight: 5, dashArray: '6 4', fill: false, className: 'cfm-boundary' },
    popup: (close) => (
      <Popup
        title={name}
        subtitle={dotted(MAP_WORDS.boundary(), Boolean(areaSqm) && areaText(areaSqm))}
        action={lang('Open farm 360°', 'Fungua shamba 360°')}
        run={() => openEntity('farm', id)}
        close={close}
      />
    ),
  };
}
