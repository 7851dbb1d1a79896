import type { ComponentChildren } from 'preact';
import type { FeatureContent } from './map-features.ts';

export type LatLng = [latitude: number, longitude: number];

interface Look {
  color?: string;
  /** The width of the line or the outline, in pixels. */
  weight?: number;
  opacity?: number;
  fillOpacity?: number;
  dashed?: boolean;
  /** Shown on hover, and a pin's spoken name. */
  title?: string;
  popup?: ComponentChildren;
  onClick?: () => unknown;
}

export type MapShape = Look &
  (
    | { kind: 'pin'; at: LatLng; /** Lets it be dragged. */ onMove?: (to: LatLng) => unknown }
    | { kind: 'circle'; at: LatLng; radiusMetres: number }
    | { kind: 'line' | 'polygon'; points: LatLng[] }
  );

export interface TileSource {
  /** With `{z}`, `{x}` and `{y}`. Empty draws the sandbox's grid. */
  url: string;
  /** Plain text. */
  attribution?: string;
  maxZoom?: number;
  /** In place of `url`, for tiles that need the session. Nothing leaves the tile empty. */
  fetchTile?: (tile: Record<'z' | 'x' | 'y', number>) => Promise<Blob | undefined>;
}

export interface MapContent extends FeatureContent {
  /** To hide a layer, leave its shapes out. */
  shapes: readonly MapShape[];
  /** The deployment's street tiles unless given. */
  tiles?: TileSource | undefined;
  /** The view is fitted to the shapes when the first appear, and again whenever this changes. */
  fitKey?: string | undefined;
  /** What a fit takes in, in place of the shapes. */
  fitTo?: (() => { lat: number; lng: number }[]) | undefined;
  /** The closest that a fit goes: 13 unless said. */
  fitZoom?: number | undefined;
  /** Where a map without shapes opens: Dar es Salaam unless said. */
  start?: { at: LatLng; zoom: number } | undefined;
  /** Keeps the map here instead of fitting it to the shapes; a new one moves it. */
  view?: { at: LatLng; zoom: number } | undefined;
  onClick?: ((at: LatLng) => unknown) | undefined;
}
