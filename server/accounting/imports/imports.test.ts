import { expect, it } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from '../documents/document-store.ts';
import { customers } from '../parties/party-books.ts';

const IMPORTS = '/api/accounting/imports';

it('fills in what a known party lacks, and overwrites nothing', async () => {
  const { api, context } = await testCompany();
  const records = [
    { displayName: "Asha Ng'ombe", phone: '0754' },
    { displayName: ' ASHA  Ng’ombe', phone: '0713', tin: '123' },
    {},
  ];

  expect(await api.post(`${IMPORTS}/customers`, { records })).toMatchObject({
    created: ['cust-0001'],
    enriched: ['cust-0001'],
    errors: [{ record: '#3' }],
  });
  expect(customers.list(context)).toMatchObject([
    { displayName: "Asha Ng'ombe", phone: '0754', tin: '123', country: 'Tanzania' },
  ]);
});

it('imports a document once, with its discount, and nothing of a refused one', async () => {
  const { api, context } = await testCompany();
  const lines = [
    { description: 'Cement', quantity: 3, unitPrice: 20_000, taxRate: 18 },
    { description: 'Delivery', unitPrice: 40_000, taxRate: 0.18 },
  ];
  const good = { sourceReference: 'INV-7', partyName: 'Asha', discountAmount: 10_000, lines };
  const bad = { sourceReference: 'INV-8', partyName: 'Baraka', discountAmount: 500_000, lines };

  expect(await api.post(`${IMPORTS}/documents`, { documentType: 'invoice', records: [good, bad, good] })).toMatchObject(
    {
      created: { length: 1 },
      matched: { length: 1 },
      errors: [{ record: 'INV-8' }],
    },
  );
  expect(documents.list(context)).toMatchObject([{ status: 'draft', customerId: 'cust-0001', totalAmount: 106_200 }]);
  expect(customers.count(context)).toBe(1);
});

it('tells a document from another one of the same number, also when their lists come again', async () => {
  const { api, context } = await testCompany();
  const sale = (partyName: string, unitPrice: number) => ({
    sourceReference: '2026-03-05/1',
    partyName,
    lines: [{ description: 'Rice', unitPrice }],
  });
  const records = [sale('Asha', 5000), sale('mteja wa kawaida', 7000), sale('', 900)];
  const send = () => api.post(`${IMPORTS}/documents`, { documentType: 'invoice', records });
  expect(await send()).toMatchObject({ created: { length: 3 }, matched: [] });
  expect(await send()).toMatchObject({ created: [], matched: { length: 3 } });
  // A sale that was forgotten moves the others down.
  const late = [sale('Asha', 6000), ...records].map((record, place) => ({
    ...record,
    sourceReference: `2026-03-05/${place + 1}`,
  }));
  expect(await api.post(`${IMPORTS}/documents`, { documentType: 'invoice', records: late })).toMatchObject({
    created: { length: 1 },
    matched: { length: 3 },
  });

  const fare = { issueDate: '2026-03-05', lines: [{ description: 'Fare', unitPrice: 2000 }] };
  const sendFares = (...fares: object[]) =>
    api.post(`${IMPORTS}/documents`, { documentType: 'expense', records: fares });
  expect(await sendFares(fare, { ...fare, copy: 2 })).toMatchObject({ created: { length: 2 } });
  expect(await sendFares(fare, { ...fare, copy: 2 }, { ...fare, copy: 3 })).toMatchObject({
    created: { length: 1 },
    matched: { length: 2 },
  });

  expect(customers.list(context)).toMatchObject([{ displayName: 'Asha' }]);
  const numbers = documents.list(context, { documentType: 'invoice' }).map(({ referenceNumber }) => referenceNumber);
  expect(numbers.toSorted()).toEqual(['2026-03-05/1', '2026-03-05/1-2', '2026-03-05/1-3', '2026-03-05/1-4']);
});
