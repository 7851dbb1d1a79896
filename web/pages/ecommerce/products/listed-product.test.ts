/*
 * Checks that both spellings of a listed product give the same fields.
 */
import { expect, test } from 'vitest';
import { toProduct } from './listed-product.ts';

test('a product is read in either spelling', () => {
  const joined = { productId: 'p-1', name: 'Rice', category: 'Food', price: 20_000, stock: 0, status: 'hidden' };
  const own = { product_id: 'p-1', ecom_title: 'Rice', categoryName: 'Food', sellingPrice: 20_000, quantity: 0 };
  expect(toProduct(joined)).toMatchObject({ ...own, is_visible: false });
  // The title "Rice" wins over the name "RICE 5KG", and an explicit `is_visible` is kept.
  expect(toProduct({ ...own, name: 'RICE 5KG', is_visible: true })).toMatchObject({ ...own, is_visible: true });
});
