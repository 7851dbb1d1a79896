/*
 * Leads from a point to public maps, either as links in a new tab or as an embedded street map.
 * Both parts build their addresses from coordinates alone and keep no state.
 */
import { ExternalLink } from 'lucide-preact';
import { EMBEDDED_MAP_URL, WEB_GLOBE_URL, WEB_MAP_URL } from '#contract/app/deployment.ts';
import { pointText } from '#contract/farming/map/coordinates.ts';
import type { boundsOf, Point } from '#contract/farming/map/geometry.ts';
import { lang } from '#core/language.ts';
import { withQuery } from '#core/requests/request.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';
import './farm-map.css';

/** The globe's camera: its height and its distance. */
const CAMERAS = { boundary: '120a,800d', project: '150a,500d' };

export function OutsideLinks({ point, of }: { point: Point; of: 'farm' | keyof typeof CAMERAS }) {
  // Joined by a bare comma, since the pair goes into addresses and not into text for reading.
  const pair = pointText(point, { between: ',' });
  const search = `${WEB_GLOBE_URL}/${encodeURIComponent(pair)}`;
  // A farm gets a wider view, zoom 16 against 18, and a plain search on the globe. The other kinds
  // add a camera position after the search.
  const links = {
    'Google Maps': withQuery(WEB_MAP_URL, of === 'farm' ? { q: pair, z: 16 } : { q: pair, ll: pair, z: 18 }),
    'Google Earth': of === 'farm' ? search : `${search}/@${pair},${CAMERAS[of]},35y,0h,0t,0r`,
  };
  return (
    <Row>
      {Object.entries(links).map(([name, href]) => (
        <LinkButton href={href} size="small" icon={ExternalLink} newTab>
          {name}
        </LinkButton>
      ))}
    </Row>
  );
}

interface EmbeddedMapProps {
  box: ReturnType<typeof boundsOf>;
  pin: Point | undefined;
  height: number;
}

export function EmbeddedMap({ box: { west, south, east, north }, pin, height }: EmbeddedMapProps) {
  // The two parameters order coordinates differently: the box starts with longitude (west, south,
  // east, north), the marker with latitude.
  const query = { bbox: [west, south, east, north].join(','), layer: 'mapnik', marker: pin && `${pin.lat},${pin.lng}` };
  return (
    <iframe
      class="cfm-embed"
      title={lang('Street map', 'Ramani ya mitaa')}
      src={withQuery(`${EMBEDDED_MAP_URL}/export/embed.html`, query)}
      height={height}
      loading="lazy"
      sandbox="allow-scripts allow-same-origin allow-popups"
    />
  );
}
