/*
 * Chooses the imagery under the map and fetches the live tiles through the farm's own requests. A
 * choice of live imagery counts only while the settings allow it and few tiles have failed;
 * otherwise the satellite layer takes its place. The user's choice in chosenBase is not
 * overwritten by that, so currentBase is the one to ask for what is really shown.
 */
import { signal } from '@preact/signals';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { TileSource } from '#widgets/map/map-shapes.ts';
import { manageData } from '../store/farm-requests.ts';

const MOST_FAILED_TILES = 6;

export type Base = 'live' | 'satellite' | 'street';

const settings = manageData.resource('GET /contract-farming/map-settings');
const failedTiles = signal(0);
export const chosenBase = signal<Base>('live');

/**
 * Settings that are not loaded count as not live. The failures are a running total that a good
 * tile does not reset: after 5 the live layer stays, and the sixth ends it.
 */
export const isLive = () => Boolean(settings.data?.live) && failedTiles.value < MOST_FAILED_TILES;
export const currentBase = (): Base => (chosenBase.value === 'live' && !isLive() ? 'satellite' : chosenBase.value);

/** A picture cannot send the session's headers, so the page fetches each tile itself. */
async function fetchTile(params: Record<'z' | 'x' | 'y', number>): Promise<Blob | undefined> {
  const tile = await manageData.call('GET /contract-farming/map-tiles/:z/:x/:y', { params, as: 'file' });
  if (tile.ok) return tile.data;
  failedTiles.value += 1;
  // Tests for equality, not for more, so that tiles still under way that fail as the seventh or
  // eighth do not repeat the notice.
  if (failedTiles.value === MOST_FAILED_TILES) {
    const notice = lang(
      'Live imagery is unavailable right now — showing Esri.',
      'Picha za moja kwa moja hazipatikani sasa — inaonyesha Esri.',
    );
    toast(notice, 'warning');
  }
  return undefined;
}

/** Nothing stands for the map's own streets. */
export function baseTiles(): TileSource | undefined {
  const base = currentBase();
  if (base === 'street') return undefined;
  if (base === 'satellite') return { url: deployment.satelliteTileUrl, attribution: 'Imagery © Esri' };
  const attribution = settings.data?.sandbox ? lang('Sandbox imagery', 'Picha za majaribio') : 'Imagery © Google';
  return { url: '', fetchTile, attribution, maxZoom: 21 };
}
