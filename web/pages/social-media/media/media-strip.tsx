/*
 * Shows the media chosen for a post or message as a row of tiles, each with a name and a button
 * that reports its removal to the parent, which owns the list.
 */
import { X } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { mediaName, MediaTile } from '#widgets/media-view.tsx';
import { fixMediaUrl } from './media-rules.ts';
import './media.css';

interface MediaStripProps {
  urls: readonly string[];
  nameOf?: (url: string) => string;
  /**
   * Receives the address exactly as it stood in urls, not the fixed form used for the tile, so the
   * parent can find it in its own list. Addresses also serve as keys and should not repeat.
   */
  onRemove: (url: string) => unknown;
}

export function MediaStrip({ urls, nameOf = mediaName, onRemove }: MediaStripProps) {
  if (urls.length === 0) return null;
  return (
    <div class="media-strip">
      {urls.map((url) => (
        <div key={url}>
          <MediaTile url={fixMediaUrl(url)} label={nameOf(url)} />
          <div class="truncate muted">{nameOf(url)}</div>
          <IconButton
            size="small"
            variant="secondary"
            icon={X}
            label={lang(`Remove ${nameOf(url)}`, `Ondoa ${nameOf(url)}`)}
            onClick={() => onRemove(url)}
          />
        </div>
      ))}
    </div>
  );
}
