import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument } from '../documents/save-document.ts';
import { customers } from './party-books.ts';

it.each(['before', 'after', 'by an import after'])(
  'a customer who is entered %s their invoices has them',
  async (comes) => {
    const { api, context } = await testCompany();
    const person = { displayName: 'Maji  Safi', phone: '0754 900 900' };
    if (comes === 'before') await api.post('/api/accounting/customers', person);
    // A module names whom it bills, and gives the phone number that it knows.
    const bill = (customerName: string, customerPhone?: string) =>
      createDocument(context, { customerName, customerPhone, totalAmount: 100, status: 'sent' });
    const own = [bill('maji safi'), bill('Maji Safi', '+255754900900')];
    bill('Maji Safi', '0713 111 222');
    await api.post<AccountingDocument>('/api/accounting/invoices', {
      documentType: 'bill',
      customerName: 'Maji Safi',
      totalAmount: 50,
    });
    if (comes === 'after') await api.post('/api/accounting/customers', person);
    if (comes === 'by an import after') await api.post('/api/accounting/imports/customers', { records: [person] });

    const customerId = customers
      .list(context)
      .find(({ displayName }) => displayName === person.displayName)?.customerId;
    expect(customerId).toBeTruthy();
    const theirs = documents.list(context, { customerId }).map(({ invoiceId }) => invoiceId);
    expect(theirs).toEqual(own.map(({ invoiceId }) => invoiceId));
  },
);
