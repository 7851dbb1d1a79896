import { paintedSize } from './media-library.ts';

/** The pictures that every sandbox ad account holds already. */
export const PLATFORM_PICTURES = ['shop-front', 'weekend-offer', 'new-arrivals'].map((name, index) => ({
  name,
  url: `/api/ads-manager/sandbox-pictures/${name}`,
  ai: index === 2,
  ...paintedSize('square'),
}));
