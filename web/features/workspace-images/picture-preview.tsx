/*
 * Draws a picture in a frame of the given shape. The address first passes through `safeImageUrl`;
 * when that yields nothing, the caller's `empty` text takes the picture's place, or an icon if
 * none was given.
 */
import { Image } from 'lucide-preact';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import './picture-preview.css';

interface PicturePreviewProps {
  address: string;
  alt: string;
  shape?: 'square' | 'wide' | 'signature' | 'seal';
  /** Said in place of a missing picture. */
  empty?: string;
  id?: string;
}

export function PicturePreview({ address, alt, shape = 'square', empty, id }: PicturePreviewProps) {
  const source = safeImageUrl(address);
  return (
    <div id={id} class="picture-preview" data-shape={shape}>
      {source ? <img src={source} alt={alt} /> : (empty ?? <Image size={20} aria-hidden="true" />)}
    </div>
  );
}
