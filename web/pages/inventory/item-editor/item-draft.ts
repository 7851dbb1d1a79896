/*
 * Turns a stored item into the plain values that the editor's form works on, and those values back
 * into a request. draftOf fills gaps with defaults, so an empty object gives the draft of a new
 * item. requestOf drops what does not fit the chosen type, and sends opening stock just for goods
 * with a quantity. As draftOf starts the quantity at 0, an existing item is saved without stock
 * unless the form sets one.
 */
import { isServiceItem } from '#contract/inventory/item-kind.ts';
import type { NewItem, Item } from '#contract/inventory/item.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { sanitizeItemCategory } from '#features/add-item/item-categories.ts';
import { vexlaGenSku } from '#features/add-item/item-codes.ts';
import { startingTax, taxRateOf } from '#features/add-item/item-taxes.ts';

export interface ItemDraft {
  itemType: 'goods' | 'service';
  name: string;
  sku: string;
  barcode: string;
  brand: string;
  category: string;
  unitOfMeasure: string;
  description: string;
  currencyCode: string;
  sellingPrice: number;
  standardCost: number;
  /**
   * Empty for a stored item that has no code and a rate other than 0; requestOf then sends no
   * code.
   */
  taxCode: string;
  reorderLevel: number;
  tracksExpiry: boolean;
  expiryDate: string;
  images: string[];
  quantity: number;
  /**
   * Cost of one unit of the opening stock. 0 stands for not given, and requestOf leaves it out.
   */
  openingRate: number;
  warehouseId: string;
}

/** A stored item that names no tax goes on so, until one is chosen. */
function taxOf({ itemId, taxRate }: Partial<Item>): string {
  if (!itemId) return startingTax();
  return taxRate === 0 ? 'zero-rated' : '';
}

/**
 * A missing sku gets a generated code, but an empty stored one is kept, since ?? replaces just
 * null and undefined.
 */
export function draftOf(item: Partial<Item>, warehouseId = ''): ItemDraft {
  return {
    itemType: item.itemId && isServiceItem(item) ? 'service' : 'goods',
    name: item.name ?? '',
    sku: item.sku ?? vexlaGenSku(),
    barcode: item.barcode ?? '',
    brand: item.brand ?? '',
    category: item.category ?? '',
    unitOfMeasure: item.unitOfMeasure ?? 'pcs',
    description: item.description ?? '',
    currencyCode: item.currencyCode ?? BASE_CURRENCY,
    sellingPrice: item.sellingPrice ?? 0,
    standardCost: item.standardCost ?? 0,
    taxCode: item.taxCode ?? taxOf(item),
    reorderLevel: item.reorderLevel ?? 0,
    tracksExpiry: item.tracksExpiry ?? false,
    expiryDate: item.expiryDate ?? '',
    // The picture that documents show comes first, also where the list lacks it.
    images: [...new Set([item.imageUrl ?? '', ...(item.images ?? [])])].filter(Boolean),
    quantity: 0,
    openingRate: 0,
    warehouseId,
  };
}

/** A tax that is not in the list, written by another module, keeps its stored code and rate. */
export function requestOf({ quantity, openingRate, warehouseId, ...draft }: ItemDraft): NewItem {
  const isGoods = draft.itemType === 'goods';
  // A service may still carry expiry values from before its type was switched; they are left out
  // here.
  const tracksExpiry = isGoods && draft.tracksExpiry;
  return {
    ...draft,
    category: sanitizeItemCategory(draft.category),
    trackingMode: isGoods ? 'stocked' : 'service',
    taxCode: draft.taxCode || undefined,
    taxRate: taxRateOf(draft.taxCode),
    reorderLevel: isGoods ? draft.reorderLevel : 0,
    tracksExpiry,
    expiryDate: (tracksExpiry && draft.expiryDate) || undefined,
    imageUrl: draft.images[0] ?? '',
    ...(isGoods &&
      quantity > 0 && { quantity, openingRate: openingRate || undefined, warehouseId: warehouseId || undefined }),
  };
}
