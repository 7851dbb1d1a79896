/*
 * Brings the two spellings of a listed product into one shape.
 */
import type { ListedProduct, StoreProduct } from '#contract/ecommerce/records.ts';

/**
 * Texts fall back with `||`, so an empty one is passed over; numbers use `??`, so a stock of 0
 * stays 0.
 */
export function toProduct({ status, ...listed }: ListedProduct): StoreProduct {
  return {
    ...listed,
    product_id: listed.product_id || listed.productId || '',
    ecom_title: listed.ecom_title || listed.name || listed.title,
    categoryName: listed.categoryName || listed.category,
    sellingPrice: listed.sellingPrice ?? listed.price ?? listed.unitPrice,
    quantity: listed.quantity ?? listed.stock,
    is_visible: listed.is_visible ?? (status ? status === 'active' : undefined),
  };
}
