import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';

export function supplierOf({ supplierId }: PurchaseOrder) {
  return suppliers.data?.find(({ vendorId }) => vendorId === supplierId);
}

/** The supplier's present name, which may have changed since the order was saved. */
export function poSupplierName(order: PurchaseOrder): string {
  const supplier = supplierOf(order);
  return supplier ? supplierName(supplier) : order.supplierName;
}
