import { expiryState } from '#contract/inventory/expiry.ts';
import { stockStatus, type StockItem } from '../catalog/stock-item.ts';

/** Expiry matters only for stock that is held. */
export function expiryStatus(item: StockItem): 'Expired' | 'Expiring Soon' | undefined {
  const state = item._qtyOnHand > 0 && expiryState(item);
  if (state === 'expired') return 'Expired';
  return state === 'expiring_soon' ? 'Expiring Soon' : undefined;
}

export function hasStatus(item: StockItem, wanted: string): boolean {
  const status = stockStatus(item);
  if (status === 'Service') return wanted === 'Service';
  if (wanted === 'In Stock') return item._qtyOnHand > 0;
  return wanted === status || wanted === expiryStatus(item);
}

/** The items with exactly this barcode or code; failing that, those whose barcode holds it. */
export function filterByBarcode(items: readonly StockItem[], scanned: string): StockItem[] {
  const code = scanned.trim().toLowerCase();
  const exact = items.filter(({ barcode, sku }) => barcode?.toLowerCase() === code || sku?.toLowerCase() === code);
  return exact.length > 0 ? exact : items.filter(({ barcode }) => barcode?.toLowerCase().includes(code));
}
