/*
 * Draws a farm's boundary and land zones, either on a flat map with a row of tools or on a 3D
 * globe. One list of features is worked out per map and handed to whichever view is showing. The
 * background, the labels and the clean view are shared signals, so a tool writes to them and each
 * mounted map that reads them draws again, the small one for drawers included.
 */
import { Box, Eye, Tag } from 'lucide-preact';
import { useMemo, useState } from 'preact/hooks';
import type { Farm } from '#contract/farming/manage/farm-records.ts';
import type { LandZone } from '#contract/farming/map/land-zone.ts';
import { lang } from '#core/language.ts';
import { addressOf } from '#core/requests/call.ts';
import { Button } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { GlobeView } from '#widgets/map/globe/globe-view.tsx';
import type { MapFeature } from '#widgets/map/map-features.ts';
import { MapView } from '#widgets/map/map-view.tsx';
import { PlainDrawing } from '#widgets/map/plain-drawing.tsx';
import { type Base, baseTiles, chosenBase, currentBase, isLive } from './base-layers.ts';
import { hasBoundary, hiddenLayers, isCleanView, isShown, selectedZoneId, showLabels } from './map-state.ts';
import { MAP_WORDS } from './map-words.ts';
import { boundaryFeature, HATCH_ID, zoneFeatures } from './zone-features.tsx';
import './farm-map.css';

/**
 * Used for the globe when the farm's notes state no mean elevation.
 */
const USUAL_ELEVATION_M = 230;

export interface MappedFarm {
  farm: Farm;
  zones: readonly LandZone[];
}

interface FarmMapProps extends MappedFarm {
  height: number;
  /** The zone to bring into view, in place of the whole farm. */
  focusId?: string | undefined;
}

/**
 * Works in stages, so that showing or hiding a layer only filters features already built. The map
 * word among the dependencies makes the zone features build again when its wording changes with
 * the language.
 */
function useFeatures({ farm, zones, focusId }: FarmMapProps): MapFeature[] {
  const all = useMemo(() => zoneFeatures(farm.id, zones), [zones, MAP_WORDS.map()]);
  const boundary = useMemo(() => (hasBoundary(farm) ? [boundaryFeature(farm)] : []), [farm]);
  // The boundary comes first and is not filtered. The focused zone stays even when its layer is
  // hidden, or the map would have nothing to show for it. The two signals are listed because the
  // filter's result depends on them, though its code does not name them.
  return useMemo(
    () => [
      ...boundary,
      ...all.filter(({ zone }) => isShown(zone) || zone.zoneId === focusId).map(({ feature }) => feature),
    ],
    [all, boundary, focusId, hiddenLayers.value, isCleanView.value],
  );
}

function FlatMap({ farm, zones, height, focusId, features }: FarmMapProps & { features: MapFeature[] }) {
  // Looks at the farm's data and not at the filtered features, so hiding each layer leaves an
  // empty map and not the advice to upload a file.
  if (zones.length === 0 && !hasBoundary(farm)) {
    return (
      <EmptyState>
        {lang(
          'Nothing to draw yet — upload a KML or KMZ of this farm.',
          'Hakuna cha kuchora bado — pakia KML au KMZ ya shamba hili.',
        )}
      </EmptyState>
    );
  }
  // Undefined when no zone is focused or the id is not among the zones; the map is then fitted to
  // all its features.
  const focus = zones.find(({ zoneId }) => zoneId === focusId);
  // The hidden SVG holds the hatch pattern, which shapes can refer to by its id anywhere in the
  // page. The fit key is made of the farm, the focus, the area and whether there are zones, so it
  // changes with a first import or a new area but not when labels or layers are switched.
  return (
    <div>
      <svg class="cfm-hatch" aria-hidden="true">
        <pattern id={HATCH_ID} width={7} height={7} patternUnits="userSpaceOnUse" patternTransform="rotate(45)">
          <line x1={0} y1={0} x2={0} y2={7} stroke="#ff9800" stroke-width={2.2} />
        </pattern>
      </svg>
      <MapView
        label={MAP_WORDS.farmMap()}
        height={height}
        shapes={[]}
        features={features}
        showLabels={showLabels.value}
        selectedId={selectedZoneId.value}
        tiles={baseTiles()}
        fitKey={`${farm.id}|${focusId}|${farm.areaSqm}|${zones.length > 0}`}
        fitTo={() => (focus ? [focus] : features).flatMap(({ geometry }) => geometry.flat())}
        fitZoom={19}
        fallback={<PlainDrawing label={MAP_WORDS.farmMap()} features={features} />}
      />
    </div>
  );
}

/** Without its tools, for a drawer. */
export function SmallMap(props: MappedFarm & Pick<FarmMapProps, 'focusId'>) {
  const sized = { ...props, height: 300 };
  return <FlatMap {...sized} features={useFeatures(sized)} />;
}

/**
 * Pass false for open3d to leave the 3D button out.
 */
function MapTools({ open3d }: { open3d: (() => void) | false }) {
  // Each entry holds the signal itself and not its value, so one button can both read the state
  // and flip it.
  const switches = [
    { state: showLabels, icon: Tag, label: lang('Labels', 'Majina') },
    { state: isCleanView, icon: Eye, label: lang('Clean view', 'Mwonekano safi') },
  ];
  return (
    <Row>
      <Segmented<Base>
        label={lang('Background', 'Picha ya chini')}
        value={currentBase()}
        onChange={(base) => (chosenBase.value = base)}
        options={[
          isLive() && { value: 'live', label: lang('Live', 'Moja kwa moja') },
          { value: 'satellite', label: lang('Satellite', 'Setilaiti') },
          { value: 'street', label: lang('Street', 'Mitaa') },
        ]}
      />
      {open3d && (
        <Button size="small" icon={Box} onClick={open3d}>
          3D
        </Button>
      )}
      {switches.map(({ state, icon, label }) => (
        <Button
          size="small"
          icon={icon}
          variant={state.value ? 'primary' : 'secondary'}
          aria-pressed={state.value}
          onClick={() => (state.value = !state.value)}
        >
          {label}
        </Button>
      ))}
    </Row>
  );
}

export function FarmMap(props: FarmMapProps) {
  // Called before the choice of view, because hooks must run in the same order at each render.
  const features = useFeatures(props);
  const [isIn3d, setIn3d] = useState(false);
  // If the features become empty while the globe is open, the flat map takes over, as the globe
  // needs something to show.
  if (isIn3d && features.length > 0) {
    // The elevation is read from the farm's notes: "Mean 245 m" gives 245. Without a match,
    // Number(undefined) is NaN, which is falsy, so the usual elevation is taken.
    return (
      <GlobeView
        label={MAP_WORDS.farmMap()}
        features={features}
        elevationM={Number(/mean\s+(\d{2,4})/i.exec(props.farm.mapNotes ?? '')?.[1]) || USUAL_ELEVATION_M}
        relay={(u) => addressOf('GET /contract-farming/map-3d', { query: { u } })}
        onClose={() => setIn3d(false)}
      />
    );
  }
  // The 3D button needs both a live connection and at least one feature; otherwise the tools
  // receive false.
  return (
    <Stack gap="small">
      <MapTools open3d={isLive() && features.length > 0 && (() => setIn3d(true))} />
      <FlatMap {...props} features={features} />
    </Stack>
  );
}
