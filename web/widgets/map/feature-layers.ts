/*
 * Draws features and their labels on a Leaflet map, in one layer group for each. The function that
 * `createFeatureLayers` returns takes the whole content every time and works out what came or
 * went. Layers are remembered by feature object, so an unchanged object keeps its layer. A click
 * opens the popup and takes over the highlight, which falls back to the selected id once the popup
 * closes.
 */
import * as leaflet from 'leaflet';
import { type ComponentChildren, h, render } from 'preact';
import type { FeatureContent, FeatureLabel, MapFeature } from './map-features.ts';

const SMALL_LABELS_ZOOM = 18;

/** The library takes a text as markup, so it is only ever handed elements. */
export function drawn(content: ComponentChildren): HTMLElement {
  const holder = document.createElement('div');
  render(content, holder);
  return holder;
}

/**
 * With bubbling off, a click on a feature does not also count as a click on the map. A point's
 * radius is 4 unless its style brings another, since the style is spread last.
 */
function pathOf({ kind, geometry, style }: MapFeature): leaflet.Path {
  const options = { ...style, bubblingMouseEvents: false };
  if (kind === 'point') return leaflet.circleMarker(geometry[0]?.[0] ?? [0, 0], { radius: 4, ...options });
  return kind === 'area' ? leaflet.polygon(geometry, options) : leaflet.polyline(geometry, options);
}

function labelOf({ kind, geometry: [first = []] }: MapFeature, label: FeatureLabel): leaflet.Marker {
  // An area is labelled at the middle of its bounding box, a line at its middle point: of 5
  // points, the one at index 2.
  const at = kind === 'area' ? leaflet.latLngBounds(first).getCenter() : first[Math.floor(first.length / 2)];
  const html = drawn([h('b', null, label.title), label.detail]);
  const className = `map-label map-label-${kind} ${label.className ?? ''}`;
  const icon = leaflet.divIcon({ html, className, iconSize: [0, 0] });
  return leaflet.marker(at ?? [0, 0], { icon, interactive: false, keyboard: false });
}

function showOnly(group: leaflet.LayerGroup, layers: leaflet.Layer[]): boolean {
  const wanted = new Set(layers);
  // `delete` both asks and strikes off, which leaves only the newcomers in `wanted`. With A and B
  // in the group and B and C asked for, A goes, B is untouched, C is added and the answer is true.
  for (const layer of group.getLayers()) if (!wanted.delete(layer)) group.removeLayer(layer);
  for (const layer of wanted) group.addLayer(layer);
  return wanted.size > 0;
}

/** Keeps a map's features in step with what it is told to show, touching only those that come or go. */
export function createFeatureLayers(map: leaflet.Map): (content: FeatureContent) => void {
  const [paths, labels] = [new WeakMap<MapFeature, leaflet.Path>(), new WeakMap<MapFeature, leaflet.Marker>()];
  const [pathGroup, labelGroup] = [leaflet.layerGroup().addTo(map), leaflet.layerGroup().addTo(map)];
  let latest: FeatureContent = {};
  let clicked: MapFeature | undefined;
  let highlighted: MapFeature | undefined;

  function highlight(): void {
    const wanted = clicked ?? latest.features?.find(({ id }) => id === latest.selectedId);
    // The former feature is restyled before the wanted one, so that the selected look wins when
    // both are the same.
    if (highlighted) paths.get(highlighted)?.setStyle(highlighted.style);
    if (wanted) paths.get(wanted)?.setStyle({ ...wanted.style, ...wanted.selectedStyle });
    highlighted = wanted;
  }

  function openPopup(feature: MapFeature, at: leaflet.LatLng): void {
    if (!feature.popup) return;
    const content = drawn(feature.popup(() => map.closePopup()));
    map.openPopup(content, at, { minWidth: 190, maxWidth: 300, autoPanPadding: [30, 30], className: 'map-popup' });
    // Set only after the popup opens: opening one closes the one before it, and that `popupclose`
    // clears `clicked`.
    clicked = feature;
    highlight();
  }

  function path(feature: MapFeature): leaflet.Path {
    const made = paths.get(feature) ?? pathOf(feature).on('click', ({ latlng }) => openPopup(feature, latlng));
    paths.set(feature, made);
    return made;
  }

  function showLabels(): void {
    const isClose = map.getZoom() >= SMALL_LABELS_ZOOM;
    const shown = (latest.features ?? []).flatMap((feature) => {
      const { label } = feature;
      // `small` also limits a label marked `always`: such a label is hidden at zoom 17 and shown
      // at 18.
      if (!label || !(label.always || latest.showLabels) || (label.small && !isClose)) return [];
      const made = labels.get(feature) ?? labelOf(feature, label);
      labels.set(feature, made);
      return made;
    });
    showOnly(labelGroup, shown);
  }

  map.on('zoomend', showLabels).on('popupclose', () => {
    clicked = undefined;
    highlight();
  });

  return (content) => {
    latest = content;
    const layers = (content.features ?? []).map(path);
    // Must be found before `showOnly` adds the layers, after which none would look new. If B
    // returns between A and C, then B and C are brought forward in turn, which restores the order
    // A, B, C.
    const firstNew = layers.findIndex((layer) => !pathGroup.hasLayer(layer));
    // What comes back is drawn last, over those that belong above it.
    if (showOnly(pathGroup, layers)) for (const layer of layers.slice(firstNew)) layer.bringToFront();
    // Compared by object, so a feature replaced by a new object with the same id also loses its
    // popup.
    if (clicked && !content.features?.includes(clicked)) map.closePopup();
    showLabels();
    highlight();
  };
}
