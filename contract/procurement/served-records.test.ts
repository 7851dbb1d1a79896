/*
 * Checks that sparse records, and those under older field names, come out of the four readers with
 * their gaps filled. `toMatchObject` compares only the fields named here, so others may pass
 * through unnoticed.
 */
import { expect, test } from 'vitest';
import { orderFrom, paymentFrom, receiptFrom, requestFrom } from './served-records.ts';

const createdAt = '2026-03-05T08:00:00Z';

test('An order is read under its older field names, and in shillings without a currency', () => {
  const served = { id: 'po1', poNumber: 'PO-2026-00004', supplierId: 's1', branchId: 'b1', createdAt };
  // Neither the line nor the order has a total, so 3 × 500 = 1500 has to be worked out for the
  // line and then summed for the order.
  const lines = [{ id: 'l1', productId: 'i1', description: 'Cement', quantity: 3, unitPrice: 500 }];
  expect(orderFrom({ ...served, status: 'sent', lines })).toMatchObject({
    purchaseOrderId: 'po1',
    purchaseOrderNumber: 'PO-2026-00004',
    currencyCode: 'TZS',
    exchangeRate: 1,
    totalAmount: 1500,
    orderDate: '2026-03-05',
    lines: [
      {
        purchaseOrderLineId: 'l1',
        itemId: 'i1',
        itemName: 'Cement',
        quantityOrdered: 3,
        quantityReceived: 0,
        unitCost: 500,
      },
    ],
  });
});

test('Receipts, payments and order requests are read without their optional fields', () => {
  expect(receiptFrom({ id: 'receipt-1', purchaseOrderId: 'po1', createdAt })).toMatchObject({
    receiptId: 'receipt-1',
    purchaseOrderNumber: 'po1',
    receivedAt: createdAt,
  });
  expect(paymentFrom({ paidAmount: 20, exchangeRate: 2600 })).toMatchObject({ amount: 20, exchangeRate: 2600 });

  const isEmpty = { lines: [], purchaseOrders: [] };
  // `JSON.parse` returns `any`, which lets through the nulls that `ServedRequest` does not allow
  // but the reader must withstand.
  expect(requestFrom(JSON.parse('{ "orderRequestId": "r1", "lines": null, "purchaseOrders": null }'))).toMatchObject(
    isEmpty,
  );

  // Only this allocation holds the number PO-1, so the group below can get it only by a lookup on
  // its `purchaseOrderId`.
  const allocations = [{ purchaseOrderId: 'po1', purchaseOrderNumber: 'PO-1', supplierName: 'Simba' }];
  const request = requestFrom({
    orderRequestId: 'r1',
    status: 'submitted',
    createdAt,
    lines: [{ orderRequestLineId: 'l1', description: 'Paper', quantityRequested: 2, allocations }],
    purchaseOrders: [{ purchaseOrderId: 'po1' }],
  });
  expect(request).toMatchObject({
    orderRequestNumber: 'r1',
    lines: [{ itemName: 'Paper', quantityOpen: 0 }],
    purchaseOrders: [{ purchaseOrderNumber: 'PO-1', currencyCode: 'TZS', bills: [] }],
  });
});
