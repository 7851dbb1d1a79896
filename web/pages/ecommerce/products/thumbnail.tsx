/*
 * Draws a product picture, or a package icon when there is no picture or it failed to load.
 */
import { useSignal } from '@preact/signals';
import { Package } from 'lucide-preact';
import { pictureAddress } from '#features/item-catalogue/catalogue.ts';
import { classNames } from '#ui/class-names.ts';
import './products.css';

export function Thumbnail({ picture, large }: { picture: string | undefined; large?: boolean }) {
  // Remembers which picture failed, not just that one did, so a different `picture` is tried
  // afresh.
  const broken = useSignal('');
  const look = classNames('product-thumb', large && 'is-large');
  if (!picture || broken.value === picture)
    return (
      <span class={look} aria-hidden="true">
        <Package size={large ? 22 : 16} />
      </span>
    );
  return (
    <img class={look} src={pictureAddress(picture)} alt="" loading="lazy" onError={() => (broken.value = picture)} />
  );
}
