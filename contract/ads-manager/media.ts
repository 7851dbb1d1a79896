export const ADS_MEDIA_TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp', 'video/mp4', 'video/quicktime'];
export const ADS_MEDIA_ACCEPT = ADS_MEDIA_TYPES.join(',');

export const SHAPES = ['square', 'portrait', 'vertical', 'landscape', 'wide'] as const;
export type Shape = (typeof SHAPES)[number];

/** A picture or a video of the library. Some records have `type` for `kind`, and `key` or `name` for `storageKey`. */
export interface AdsMedia {
  mediaId: string;
  clientId?: string | undefined;
  kind?: string;
  type?: string;
  url?: string | undefined;
  publicUrl?: string;
  storageKey?: string;
  key?: string;
  name?: string;
  width?: number | undefined;
  height?: number | undefined;
  dims?: string;
  durationSec?: number | undefined;
  contentType?: string;
  sizeBytes?: number;
  createdAt?: string;
  platformRefs?: Record<string, unknown>;
  /** The item of which the AI made this one, in another `shape`. */
  derivedFrom?: string;
  shape?: Shape;
  aiGenerated?: boolean;
}

export const isVideo = (media: AdsMedia) => (media.kind ?? media.type) === 'video';

export function storedName(media: AdsMedia): string {
  return (media.storageKey ?? media.key ?? media.name ?? '').split('/').at(-1) || 'media';
}

/** `uploads/a/banner-0f0f0f0f.png` is `banner.png`. */
export const mediaLabel = (media: AdsMedia) => storedName(media).replace(/-[0-9a-f]{8}(\.[^.]+)$/, '$1');

/** The items that the ids name, in the order of the ids. */
export function mediaWithIds(library: readonly AdsMedia[], ids: readonly string[]): AdsMedia[] {
  return ids.flatMap((id) => library.find(({ mediaId }) => mediaId === id) ?? []);
}
