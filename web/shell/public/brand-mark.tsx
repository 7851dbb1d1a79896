/*
 * Draws a product's icon and name, with an optional line below.
 */
import './brand-mark.css';

export interface ProductBrand {
  name: string;
  subLine?: string;
  icon: string;
}

const BUSINESS_BRAND: ProductBrand = { name: 'Vexla Business', icon: '/icon.svg' };

/**
 * The default also replaces an explicit undefined, so `AuthFrame` can pass on its own optional
 * brand unchecked.
 */
export function BrandMark({ brand = BUSINESS_BRAND }: { brand?: ProductBrand | undefined }) {
  return (
    <div id="appBrand" class="brand-mark" role="group" aria-label={brand.name}>
      <img id="appBrandIcon" src={brand.icon} alt="" width={32} height={32} />
      <div>
        <strong id="appBrandName">{brand.name}</strong>
        {brand.subLine && <small id="appBrandSub">{brand.subLine}</small>}
      </div>
    </div>
  );
}
