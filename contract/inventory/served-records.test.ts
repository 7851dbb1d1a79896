import { expect, test } from 'vitest';
import { itemFrom, movementFrom, stockAlertFrom } from './served-records.ts';

test('an item, a movement and an alert are read under their older names, and without their optional fields', () => {
  expect(
    itemFrom({ productId: 'i1', name: 'Soda', unit: 'crate', standardCost: 0, costPrice: 900, image: '/a.png' }),
  ).toMatchObject({
    itemId: 'i1',
    unitOfMeasure: 'crate',
    sellingPrice: 0,
    standardCost: 900,
    currencyCode: 'TZS',
    reorderLevel: 0,
    imageUrl: '/a.png',
    status: 'active',
  });
  expect(itemFrom({ images: ['/a.png'], thumbnailUrl: '/small.png' })).toMatchObject({ imageUrl: '/a.png' });
  const moved = { branchId: 'b1', itemId: 'i1', movementType: 'sale_issue', quantity: 2 } as const;
  const createdAt = '2026-03-05T08:00:00Z';
  expect(movementFrom({ ...moved, movementId: 'm1', createdAt })).toMatchObject({ id: 'm1', occurredAt: createdAt });
  expect(stockAlertFrom({ name: 'Soda', inStock: 3, reorderPoint: 10 })).toMatchObject({
    itemName: 'Soda',
    quantityOnHand: 3,
    reorderLevel: 10,
  });
});
