/*
 * Runs a Leaflet street map behind two methods, `show` and `remove`. `show` takes the whole
 * content each time and compares the view, the tiles and the shapes with what was last shown,
 * redrawing only the parts that differ. Features go to their own layers, which do that comparison
 * themselves. Handlers look up the latest content when they fire, so new callbacks work without a
 * redraw.
 */
import * as leaflet from 'leaflet';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { createFeatureLayers, drawn } from './feature-layers.ts';
import type { LatLng, MapContent, MapShape, TileSource } from './map-shapes.ts';
import 'leaflet/dist/leaflet.css';

const DAR_ES_SALAAM = { at: [-6.8, 39.28], zoom: 10 } satisfies MapContent['start'];
const STREETS: TileSource = { url: deployment.mapTileUrl, attribution: '© OpenStreetMap contributors' };

/** Stands in for a tile service: a grid whose squares name their corner. */
class SandboxTiles extends leaflet.GridLayer {
  override createTile({ x, y, z }: leaflet.Coords): HTMLElement {
    // Tiles are 256 pixels wide, so this is the top left corner. At zoom 1, tile 1, 1 starts at
    // pixel 256, 256, the middle of the world, at 0, 0.
    const { lat, lng } = leaflet.CRS.EPSG3857.pointToLatLng(leaflet.point(x * 256, y * 256), z);
    return Object.assign(document.createElement('div'), {
      className: 'map-sandbox-tile',
      ariaHidden: 'true',
      textContent: `${lat.toFixed(2)}, ${lng.toFixed(2)}`,
    });
  }
}

class FetchedTiles extends leaflet.GridLayer {
  fetchTile: TileSource['fetchTile'];

  override createTile({ x, y, z }: leaflet.Coords, done: leaflet.DoneCallback): HTMLElement {
    const picture = Object.assign(document.createElement('img'), { alt: '' });
    void this.fetchTile?.({ z, x, y }).then(async (bytes) => {
      if (bytes) picture.src = URL.createObjectURL(bytes);
      // Without bytes the picture has no source, so decoding rejects and the tile is reported as
      // failed. A successful decode gives undefined, which means no failure.
      const failure = await picture.decode().catch(() => new Error('The tile did not load.'));
      // Frees the blob, and must wait for the decoding that reads it.
      URL.revokeObjectURL(picture.src);
      // The map may have gone while the tile was on its way.
      if (picture.isConnected) done(failure ?? undefined, picture);
    });
    return picture;
  }
}

function tileLayer({ url, attribution = '', maxZoom = 19, fetchTile }: TileSource): leaflet.GridLayer {
  // A fetching function outranks `url`, and the grid is used only without both. Leaflet inserts an
  // attribution as markup, which is why the plain text is escaped.
  if (fetchTile)
    return Object.assign(new FetchedTiles({ maxZoom, attribution: escapeHtml(attribution) }), { fetchTile });
  if (url) return leaflet.tileLayer(url, { maxZoom, attribution: escapeHtml(attribution), referrerPolicy: 'origin' });
  return new SandboxTiles({
    maxZoom,
    attribution: lang('Sandbox map: no street tiles', 'Ramani ya majaribio: haina mitaa'),
  });
}

function pinLayer({ at, title, color, onMove }: MapShape & { kind: 'pin' }): leaflet.Marker {
  const icon = leaflet.divIcon({ className: 'map-pin', iconSize: [24, 24] });
  const pin = leaflet.marker(at, { icon, title: title ?? lang('Pin', 'Alama'), draggable: Boolean(onMove) });
  // A marker has no element until it is on the map, so the colour waits for `add`.
  if (color) pin.on('add', () => pin.getElement()?.style.setProperty('--pin', color));
  return pin.on('dragend', () => onMove?.([pin.getLatLng().lat, pin.getLatLng().lng]));
}

function outlineLayer(shape: Exclude<MapShape, { kind: 'pin' }>): leaflet.Path {
  const { color = '#408dfb', weight = 2, opacity = 1, fillOpacity = 0.15, dashed } = shape;
  const style = { color, weight, opacity, fillOpacity, dashArray: dashed ? '6 6' : undefined };
  if (shape.kind === 'circle') return leaflet.circle(shape.at, { ...style, radius: shape.radiusMetres });
  return shape.kind === 'line' ? leaflet.polyline(shape.points, style) : leaflet.polygon(shape.points, style);
}

/**
 * `current` gives the shape from the latest content. Clicks, moves and popups go through it
 * because they may change while the drawn layer stays.
 */
function layerOf(shape: MapShape, current: () => MapShape): leaflet.Layer {
  const layer: leaflet.Layer =
    shape.kind === 'pin'
      ? pinLayer({ ...shape, ...(shape.onMove && { onMove: (to) => movePin(current(), to) }) })
      : outlineLayer(shape);
  if (shape.popup) layer.bindPopup(() => drawn(current().popup));
  // A pin has its title on the marker already, so only outlines get a tooltip.
  if (shape.title && shape.kind !== 'pin') layer.bindTooltip(() => drawn(shape.title), { sticky: true });
  return layer.on('click', () => current().onClick?.());
}

const movePin = (shape: MapShape, to: LatLng) => shape.kind === 'pin' && shape.onMove?.(to);
/**
 * A circle counts with its centre alone, so a fit does not take in its radius.
 */
const pointsOf = (shape: MapShape): LatLng[] => ('at' in shape ? [shape.at] : shape.points);

export interface StreetMap {
  show(content: MapContent): void;
  remove(): void;
}

export function createMap(element: HTMLElement): StreetMap {
  const map = leaflet
    .map(element, { scrollWheelZoom: false, zoomAnimation: false, zoomControl: false })
    .setView(DAR_ES_SALAAM.at, DAR_ES_SALAAM.zoom);
  map.attributionControl.setPrefix(false);
  leaflet.control.zoom({ zoomInTitle: lang('Zoom in', 'Kuza'), zoomOutTitle: lang('Zoom out', 'Punguza') }).addTo(map);
  const base = leaflet.layerGroup().addTo(map);
  const overlay = leaflet.layerGroup().addTo(map);
  const showFeatures = createFeatureLayers(map);
  // Leaflet remembers its container's size and must be told when the element changes.
  const resizes = new ResizeObserver(() => map.invalidateSize());
  resizes.observe(element);

  let latest: MapContent = { shapes: [] };
  const shown = new Map<string, string>();
  // Past the edge of the world, longitudes keep counting; `wrap` turns 399 back into 39.
  map.on('click', ({ latlng }) => latest.onClick?.([latlng.lat, latlng.wrap().lng]));

  /** Redrawing what is the same would close a popup and lose the view that the person chose. */
  function hasChanged(part: string, value: unknown): boolean {
    // Functions drop out of JSON, so a new `onClick` alone is no change. A popup counts only as
    // present or absent, since its content is drawn when it opens.
    const text = JSON.stringify(value, (key, member: unknown) => (key === 'popup' ? Boolean(member) : member));
    const isNew = shown.get(part) !== text;
    shown.set(part, text);
    return isNew;
  }

  return {
    show(content) {
      // Comes first, so that handlers see the new content even when nothing is redrawn.
      latest = content;
      const { shapes, tiles = STREETS, fitKey, fitZoom = 13, start = DAR_ES_SALAAM } = content;
      if (content.view) {
        // Shares the name `view` with the fitting below, so changing from a fixed view to a fitted
        // one counts as a change.
        if (hasChanged('view', content.view)) map.setView(content.view.at, content.view.zoom, { animate: false });
      } else if (hasChanged('view', [fitKey, shapes.length > 0])) {
        const points = content.fitTo?.().map(({ lat, lng }): LatLng => [lat, lng]) ?? shapes.flatMap(pointsOf);
        // A lone pin has bounds without size, and `maxZoom` keeps the fit from going closer than
        // `fitZoom`.
        if (points.length > 0) map.fitBounds(points, { padding: [30, 30], maxZoom: fitZoom, animate: false });
        else map.setView(start.at, start.zoom, { animate: false });
      }
      if (hasChanged('tiles', tiles)) base.clearLayers().addLayer(tileLayer(tiles));
      showFeatures(content);
      // Leaves the drawn shapes, and any popup open on them, as they are. Equal text also means
      // that each index still stands for the same shape, which the lookup by index needs.
      if (!hasChanged('shapes', shapes)) return;
      overlay.clearLayers();
      for (const [index, shape] of shapes.entries())
        overlay.addLayer(layerOf(shape, () => latest.shapes[index] ?? shape));
    },
    remove() {
      // Stops the observer first, so that no resize reaches a map that has been removed.
      resizes.disconnect();
      map.remove();
    },
  };
}
