/*
 * Checks through the API that purchase orders and bills which name a supplier only by typed text
 * end up under the vendor's id. The first test enters the vendor at four different moments around
 * the same two papers and expects the same result each time. The second renames a vendor, then
 * deletes and enters it again, and follows which id each paper holds after each step. Each run
 * starts with its own test company, so the stored lists can be compared whole.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Vendor } from '#contract/accounting/party.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { purchaseOrders } from '#server/procurement/procurement-records.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument } from '../documents/save-document.ts';
import { vendors } from './party-books.ts';

const MOMENTS = ['before', 'between', 'after', 'with many others after'];

it.each(MOMENTS)('a supplier who comes into the book %s his papers is one', async (comes) => {
  const { api, context } = await testCompany();
  const typed = { supplierId: 'Wazo Cement', supplierName: 'Wazo Cement' };
  // The bill's text is in lower case while the vendor is entered as Wazo Cement, so matching has
  // to ignore case.
  const party = { customerId: 'wazo cement', customerName: 'Wazo Cement' };
  const lines = [{ description: 'Cement', quantity: 1, unitPrice: 100 }];
  let vendor: Vendor | undefined;
  // Keeps the reply in the outer variable, because the expectations at the end need the new id
  // whichever moment it was entered at.
  const enter = async () =>
    (vendor = await api.post<Vendor>('/api/accounting/vendors', { displayName: 'Wazo Cement' }));

  if (comes === 'before') await enter();
  await api.post<PurchaseOrder>('/api/procurement/purchase-orders', {
    ...typed,
    lines: [{ description: 'Cement', quantity: 1, unitCost: 100 }],
  });
  if (comes === 'between') await enter();
  await api.post<AccountingDocument>('/api/accounting/invoices', {
    documentType: 'bill',
    status: 'sent',
    ...party,
    lines,
  });
  if (comes === 'after') await enter();
  if (comes === 'with many others after') {
    // Wazo Cement comes last of 26 names in one import, so the papers must be matched for the
    // whole batch and not just for its first records.
    const names = [...Array.from({ length: 25 }, (_, index) => `Supplier ${index}`), 'Wazo Cement'];
    await api.post('/api/accounting/imports/vendors', { records: names.map((displayName) => ({ displayName })) });
    vendor = vendors.list(context).find(({ displayName }) => displayName === 'Wazo Cement');
  }

  // A list of one expected record also demands that exactly one is stored, so a duplicate order
  // would fail here.
  expect(purchaseOrders.list(context)).toMatchObject([{ supplierId: vendor?.vendorId }]);
  expect(documents.list(context)).toMatchObject([{ customerId: vendor?.vendorId }]);
});

it('a supplier whose name was a slip leaves its papers to whom they name, and one who is entered again has his', async () => {
  const { api, context } = await testCompany();
  const bill = (customerName: string) =>
    api.post('/api/accounting/invoices', {
      documentType: 'bill',
      status: 'sent',
      customerId: customerName,
      customerName,
      lines: [{ description: 'Cement', quantity: 1, unitPrice: 100 }],
    });
  // Other case and a double space: when this bill is given back, its customerId must read exactly
  // as typed here, not as the vendor spelt it.
  await bill('WAZO  cement');
  await bill('Twiga Cement');
  // As a gate pass names its transporter.
  createDocument(context, { documentType: 'bill', status: 'approved', customerName: 'Twiga Cement', totalAmount: 100 });
  await api.post('/api/procurement/purchase-orders', {
    supplierId: 'Wazo Cement',
    supplierName: 'Wazo Cement',
    lines: [{ description: 'Cement', quantity: 1, unitCost: 100 }],
  });
  const enter = (displayName: string) => api.post<Vendor>('/api/accounting/vendors', { displayName });
  const former = await enter('Wazo Cement');
  await api.put(`/api/accounting/vendors/${former.vendorId}`, { displayName: 'Twiga Cement' });
  const holders = () => documents.list(context).map(({ customerId }) => customerId);
  // After the rename the first bill holds its typed text again, while both Twiga bills have moved
  // to the vendor, also the one created without a customerId.
  expect(holders()).toEqual(['WAZO  cement', former.vendorId, former.vendorId]);
  expect(purchaseOrders.list(context)).toMatchObject([{ supplierId: 'Wazo Cement' }]);

  await api.delete(`/api/accounting/vendors/${former.vendorId}`);
  const { vendorId } = await enter('Twiga Cement');
  // The two bills still carried the deleted vendor's id, and must pass to the new id though the
  // name is the same.
  expect(holders()).toEqual(['WAZO  cement', vendorId, vendorId]);
});
