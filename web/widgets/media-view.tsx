import { FileText, ImageOff, Play } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { isVideoUrl } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import './media-view.css';

const SOUND = /\.(weba|m4a|ogg|opus|mp3|wav)([?#]|$)/i;
const DOCUMENT = /\.(pdf|bin|docx?|xlsx?|pptx?|csv|txt|zip)([?#]|$)/i;

/** The file name in an address, without the eight hexadecimal digits that a store adds to it. */
export function mediaName(url: string): string {
  try {
    const name = decodeURIComponent(
      url
        .replace(/[?#].*/s, '')
        .split('/')
        .at(-1) ?? '',
    );
    return name.replace(/-[0-9a-f]{8}(\.[a-z0-9]+)$/i, '$1') || 'media';
  } catch {
    return 'media';
  }
}

/** Shows a picture, plays a video or a sound, and links to a document. */
export function MediaView({ url }: { url: string }) {
  const src = safeWebUrl(url);
  const name = mediaName(url);
  if (!src) return null;
  if (SOUND.test(src)) return <audio class="media-view" controls preload="none" src={src} aria-label={name} />;
  if (isVideoUrl(src)) return <video class="media-view" controls preload="metadata" src={src} aria-label={name} />;
  if (!DOCUMENT.test(src)) return <img class="media-view" loading="lazy" src={src} alt={name} />;
  return (
    <LinkButton newTab size="small" icon={FileText} href={src}>
      {name}
    </LinkButton>
  );
}

/** A square of a picture, or a dark tile for a video. */
export function MediaTile({ url, label = mediaName(url) }: { url: string; label?: string }) {
  const [broken, setBroken] = useState('');
  const src = safeWebUrl(url);
  if (isVideoUrl(url)) {
    return (
      <span class="media-view-tile is-video" role="img" aria-label={label}>
        <Play aria-hidden="true" />
      </span>
    );
  }
  if (src && broken !== url)
    return <img class="media-view-tile" loading="lazy" src={src} alt={label} onError={() => setBroken(url)} />;
  return (
    <span class="media-view-tile" role="img" aria-label={lang(`${label} cannot be shown`, `${label} haionyesheki`)}>
      <ImageOff aria-hidden="true" />
    </span>
  );
}
