import { currencyCode } from '../money.ts';
import type { Item, PackageComponent } from './item.ts';
import type { StockBalance, StockMovement } from './stock.ts';

// Records as a server may give them. Older ones lack some fields, and hold others under another name.

interface ServedComponent extends PackageComponent {
  unitPrice?: number;
  listPrice?: number;
  costPrice?: number;
}

export interface ServedItem extends Partial<Omit<Item, 'packageComponents'>> {
  productId?: string;
  id?: string;
  unit?: string;
  costPrice?: number;
  image?: string;
  thumbnailUrl?: string;
  packageComponents?: ServedComponent[];
}

export function itemFrom(served: ServedItem): Item {
  const { productId, id, unit, costPrice, image, thumbnailUrl, ...item } = served;
  return {
    ...item,
    itemId: item.itemId || productId || id || '',
    name: item.name ?? '',
    sku: item.sku ?? '',
    unitOfMeasure: item.unitOfMeasure || unit,
    sellingPrice: item.sellingPrice ?? 0,
    standardCost: item.standardCost || costPrice || 0,
    currencyCode: currencyCode(item.currencyCode),
    reorderLevel: item.reorderLevel ?? 0,
    tracksExpiry: item.tracksExpiry === true,
    imageUrl: item.imageUrl || image || item.images?.[0] || thumbnailUrl,
    status: item.status ?? 'active',
    createdAt: item.createdAt ?? '',
  };
}

type MovementBasis = 'branchId' | 'itemId' | 'movementType' | 'quantity';

export interface ServedMovement
  extends Pick<StockMovement, MovementBasis>, Partial<Omit<StockMovement, MovementBasis>> {
  movementId?: string;
}

export function movementFrom(served: ServedMovement): StockMovement {
  const { id, movementId = '', occurredAt, createdAt, itemName = '', narration = '' } = served;
  return {
    ...served,
    id: id || movementId,
    itemName,
    narration,
    occurredAt: occurredAt || createdAt || '',
    createdAt: createdAt || occurredAt || '',
  };
}

/** A balance at or below its reorder level. */
export interface ServedStockAlert extends Partial<StockBalance> {
  name?: string;
  inStock?: number;
  reorderPoint?: number;
}

export interface StockAlert {
  itemId: string;
  itemName: string;
  quantityOnHand: number;
  reorderLevel: number;
  branchId?: string | undefined;
  warehouseId?: string | undefined;
}

export function stockAlertFrom(served: ServedStockAlert): StockAlert {
  const { itemId = '', name, inStock = 0, reorderPoint = 0, branchId, warehouseId } = served;
  return {
    itemId,
    itemName: served.itemName || name || itemId,
    quantityOnHand: served.quantityOnHand ?? inStock,
    reorderLevel: served.reorderLevel ?? reorderPoint,
    branchId,
    warehouseId,
  };
}
