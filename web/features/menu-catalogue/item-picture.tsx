import { Dessert, Martini, Utensils } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { moneyText } from '../manufacturing-records/record-money.ts';
import { type CatalogueEntry, marginOf } from './catalogue-item.ts';
import './menu-cards.css';

const SIGN_LOOK = { size: 32, strokeWidth: 1.5 };

function Sign({ itemType }: { itemType: string }) {
  if (itemType === 'drink') return <Martini {...SIGN_LOOK} />;
  return itemType === 'resale' ? <Dessert {...SIGN_LOOK} /> : <Utensils {...SIGN_LOOK} />;
}

interface ItemPictureProps {
  item: Pick<CatalogueEntry, 'name' | 'imageUrl' | 'itemType'>;
  size?: 'strip' | 'preview';
}

/** The item's picture, or a sign of its kind. */
export function ItemPicture({ item, size }: ItemPictureProps) {
  const [broken, setBroken] = useState('');
  const address = safeImageUrl(item.imageUrl);
  if (address && address !== broken) {
    return (
      <img
        class="menu-picture"
        data-size={size}
        src={address}
        alt={item.name}
        loading="lazy"
        onError={() => setBroken(address)}
      />
    );
  }
  return (
    <span class="menu-picture" data-size={size} aria-hidden="true">
      <Sign itemType={address ? 'food' : item.itemType} />
    </span>
  );
}

/** "Cost: TZS 1,000 · 60%", or nothing for a recipe without a cost. */
export function costLine(price: number, cost: number): string {
  if (cost <= 0) return '';
  return `Cost: ${moneyText(cost)}${price ? ` · ${marginOf(price, cost)}%` : ''}`;
}
