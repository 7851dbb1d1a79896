import { publicOrigin } from '#core/surface/public-origin.ts';
import type { PicturedItem, PictureSources } from '../text/line-cells.ts';

let catalogue: () => readonly PicturedItem[] = () => [];

/** Lets a page that holds the inventory catalogue supply the pictures of lines that name only a product. */
export function providePictureCatalogue(items: typeof catalogue): void {
  catalogue = items;
}

export function pictureSources(): PictureSources {
  return { origins: [location.origin, publicOrigin()], catalogue: catalogue() };
}
