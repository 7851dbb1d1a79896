/*
 * Puts media files into the ads library, either handed in by a caller or painted here for a
 * subject. Painting works out a size, has the picture drawn and then joins the ordinary path, so
 * both kinds are stored, logged and inserted by the same code. The row is built from what
 * storeMedia reports about the file plus the facts the caller passes in.
 */
import type { FileDimensions } from '#contract/ads-manager/media-requests.ts';
import type { AdsMedia, Shape } from '#contract/ads-manager/media.ts';
import { storeMedia } from '#server/platform/media/media-store.ts';
import { logActivity } from '../activity-log.ts';
import { adsCollection } from '../records.ts';
import { type AdsContext, chosenClientId } from '../scope.ts';
import { SHAPE_RULES } from './media-specs.ts';
import { sandboxPicture } from './sandbox-picture.ts';

/** Quick to paint, and still sharp enough for every platform. */
const PAINTED_SHARE = 2 / 3;

export const adsMedia = adsCollection<AdsMedia, 'mediaId'>('media item', 'mediaId');

export function addToLibrary(
  context: AdsContext,
  file: Parameters<typeof storeMedia>[1],
  facts: FileDimensions & Pick<AdsMedia, 'shape' | 'aiGenerated' | 'derivedFrom'>,
): AdsMedia {
  const { url, contentType, size, seconds, filename } = storeMedia(context, file);
  logActivity(context, 'Media added', { name: filename });
  // When seconds is missing or 0, the spread adds nothing and the row has no durationSec; 12.6
  // seconds is kept as 13.
  return adsMedia.insert(context, {
    ...facts,
    ...(seconds && { durationSec: Math.round(seconds) }),
    kind: contentType.startsWith('video/') ? 'video' : 'image',
    url,
    storageKey: `ads/${url.split('/').at(-1)}`,
    contentType,
    sizeBytes: size,
    clientId: chosenClientId(context),
    platformRefs: {},
  });
}

export function paintedSize(shape: Shape) {
  // Two thirds of the recommended size, in whole pixels: square 1080×1080 gives 720×720, and
  // landscape 1200×628 gives 800×419.
  const { recW, recH } = SHAPE_RULES[shape];
  return { width: Math.round(recW * PAINTED_SHARE), height: Math.round(recH * PAINTED_SHARE) };
}

export function paintIntoLibrary(
  context: AdsContext,
  subject: string,
  shape: Shape,
  facts: Pick<AdsMedia, 'aiGenerated' | 'derivedFrom'> = {},
): AdsMedia {
  const size = paintedSize(shape);
  const file = {
    name: `${subject.slice(0, 40)}-${shape}.png`,
    bytes: sandboxPicture(subject, size.width, size.height),
  };
  return addToLibrary(context, file, { ...size, ...facts, shape });
}
