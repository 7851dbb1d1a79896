import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { MapContent } from './map-shapes.ts';
import type { createMap, StreetMap } from './street-map.ts';
import './map-view.css';

const library = createResource(() =>
  import('./street-map.ts').then(succeed, () =>
    fail(lang('The map could not be loaded.', 'Ramani imeshindwa kupakia.')),
  ),
);

/** Fetches the map's code beside the data that it will show, when a screen with a map opens. */
export function useMapSoon(): void {
  useEffect(() => void library.load(), []);
}

interface MapViewProps extends MapContent {
  label: string;
  id?: string;
  /** In pixels. */
  height?: number;
  /** Shown when the map's library cannot be loaded. */
  fallback?: ComponentChildren;
}

function Canvas({ create, label, id, height = 380, ...content }: MapViewProps & { create: typeof createMap }) {
  const element = useRef<HTMLDivElement>(null);
  const map = useRef<StreetMap | undefined>(undefined);
  useEffect(() => {
    if (element.current) map.current = create(element.current);
    return () => map.current?.remove();
  }, []);
  useEffect(() => map.current?.show(content));
  return (
    <div ref={element} id={id} class="map-view" role="region" aria-label={label} style={{ height: `${height}px` }} />
  );
}

/** Pins, circles, lines and polygons on a street map. They show, and can be used, where no tile loads. */
export function MapView(props: MapViewProps) {
  if (props.fallback && library.state.value.status === 'failed') return props.fallback;
  return <Loaded resource={library}>{(loaded) => <Canvas {...props} create={loaded.createMap} />}</Loaded>;
}
