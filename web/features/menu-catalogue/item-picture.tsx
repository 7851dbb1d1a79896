import { Dessert, Hotel, Martini, Utensils } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { moneyText } from '../manufacturing-records/record-money.ts';
import { type CatalogueEntry, marginOf } from './catalogue-item.ts';
import './menu-cards.css';

const SIGN_LOOK = { size: 32, strokeWidth: 1.5 };

function Sign({ itemType }: { itemType: string }) {
  if (itemType === 'room') return <Hotel {...SIGN_LOOK} />;
  if (itemType === 'drink') return <Martini {...SIGN_LOOK} />;
  return itemType === 'resale' ? <Dessert {...SIGN_LOOK} /> : <Utensils {...SIGN_LOOK} />;
}

/** Something that is sold from a card: an item of the catalogue, or with the type `room` a kind of hotel room. */
export type Pictured = Pick<CatalogueEntry, 'name' | 'imageUrl' | 'itemType'>;

interface ItemPictureProps {
  item: Pictured;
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
      <Sign itemType={address && item.itemType !== 'room' ? 'food' : item.itemType} />
    </span>
  );
}

/** "Cost: TZS 1,000 · 60%", or nothing for a recipe without a cost. */
export function costLine(price: number, cost: number): string {
  if (cost <= 0) return '';
  return `${lang('Cost:', 'Gharama:')} ${moneyText(cost)}${price ? ` · ${marginOf(price, cost)}%` : ''}`;
}
