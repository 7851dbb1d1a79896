import type { Item } from '#contract/inventory/item.ts';
import type { Result } from '#core/requests/request.ts';
import { getActiveWarehouseId } from '#core/session/active-location.ts';
import { createItem } from './create-item.ts';
import { vexlaGenSku } from './item-codes.ts';
import { startingTax, taxRateOf } from './item-taxes.ts';

export interface ItemValues {
  name: string;
  itemType: 'goods' | 'service';
  sku: string;
  /** The code is locked to a generated one until the user asks to edit it. */
  isSkuTyped: boolean;
  barcode: string;
  category: string;
  unitOfMeasure: string;
  taxCode: string;
  vendorId: string;
  vendorName: string;
  warehouseId: string;
  currencyCode: string;
  sellingPrice: number | null;
  standardCost: number;
  quantity: number;
  description: string;
  images: string[];
}

export function blankItem(name: string, currencyCode: string): ItemValues {
  return {
    name,
    itemType: 'goods',
    sku: vexlaGenSku(),
    isSkuTyped: false,
    barcode: '',
    category: '',
    unitOfMeasure: 'pcs',
    // Without a VRN the quick form leaves the choice open.
    taxCode: startingTax(''),
    vendorId: '',
    vendorName: '',
    warehouseId: getActiveWarehouseId(),
    currencyCode,
    sellingPrice: null,
    standardCost: 0,
    quantity: 0,
    description: '',
    images: [],
  };
}

export async function saveItem({ isSkuTyped, ...values }: ItemValues): Promise<Result<Item>> {
  const isGoods = values.itemType === 'goods';
  const item = {
    ...values,
    sku: values.sku.trim() || vexlaGenSku(),
    sellingPrice: values.sellingPrice ?? 0,
    taxRate: taxRateOf(values.taxCode),
    trackingMode: isGoods ? 'stocked' : 'service',
    quantity: isGoods ? values.quantity : 0,
    imageUrl: values.images[0],
  };
  const result = await createItem(item);
  // A code that the user never chose is not worth an error: another is made.
  return result.status === 409 && !isSkuTyped ? createItem({ ...item, sku: vexlaGenSku() }) : result;
}
