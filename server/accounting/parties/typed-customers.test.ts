/*
 * Checks which customer an invoice belongs to when it was written with a name and no id. The cases
 * enter, rename, delete and restore customers and clients of the agency in different orders, then
 * compare the customer ids and names on the stored documents. Two rules run through them: a name
 * that was a slip must give back what it drew in, while a name that was completed or long traded
 * under keeps its invoices. Documents are mostly made with `createDocument`, and corrections go
 * through the API so that its follow-up steps run.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { AgencyClient } from '#contract/agency/agency.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from '../documents/document-store.ts';
import { createDocument } from '../documents/save-document.ts';
import { customers } from './party-books.ts';

it.each(['before', 'after', 'by an import after', 'during the deletion of'])(
  'a customer who is entered %s their invoices has them',
  async (comes) => {
    const { api, context } = await testCompany();
    // Two spaces on purpose: the invoices below spell the name with one, and in small letters, and
    // must still match.
    const person = { displayName: 'Maji  Safi', phone: '0754 900 900' };
    if (comes === 'before') await api.post('/api/accounting/customers', person);
    // A module names whom it bills, and gives the phone number that it knows.
    const bill = (customerName: string, customerPhone?: string) =>
      createDocument(context, { customerName, customerPhone, totalAmount: 100, status: 'sent' });
    // The first gives no phone number and the second gives the same one in its international form,
    // so both are this person's.
    const own = [bill('maji safi'), bill('Maji Safi', '+255754900900')];
    // The same name with another phone number is somebody else, and must stay out of the result.
    bill('Maji Safi', '0713 111 222');
    // A bill comes from a supplier, so its name must not lead to a customer.
    await api.post<AccountingDocument>('/api/accounting/invoices', {
      documentType: 'bill',
      customerName: 'Maji Safi',
      totalAmount: 50,
    });
    // Here the invoices lie in the trash while the customer is entered, so it is their restoration
    // that must tie them to the customer.
    const deleted = comes === 'during the deletion of' ? own.map(({ invoiceId }) => invoiceId) : [];
    for (const id of deleted) await api.delete(`/api/accounting/invoices/${id}`);
    if (comes === 'after' || deleted.length > 0) await api.post('/api/accounting/customers', person);
    for (const id of deleted) await api.post(`/api/accounting/invoices/${id}/restore`);
    if (comes === 'by an import after') await api.post('/api/accounting/imports/customers', { records: [person] });

    // Looked up by name because the customer may have come by the form or by the import.
    const customerId = customers
      .list(context)
      .find(({ displayName }) => displayName === person.displayName)?.customerId;
    expect(customerId).toBeTruthy();
    const theirs = documents.list(context, { customerId }).map(({ invoiceId }) => invoiceId);
    expect(theirs).toEqual(own.map(({ invoiceId }) => invoiceId));
  },
);

const JUMA = 'Juma Khamis';

// Each tells the names that he had in the book, and whose documents he then has.
it.each([
  { was: 'a slip', names: [JUMA, 'Jumanne Khamis'], has: ['Jumanne Khamis'] },
  { was: 'a slip twice', names: ['Jumanne Khamis', JUMA, 'Jumanne  khamis'], has: ['Jumanne Khamis'] },
  { was: 'completed', names: [JUMA, 'Juma Khamis Ltd'], has: ['Juma Khamis Ltd'] },
  {
    was: 'changed after months of trade',
    names: [JUMA, 'Kariakoo Traders'],
    trades: true,
    has: Array(3).fill('Kariakoo Traders'),
  },
])('a customer whose name $was has what is theirs', async ({ names, has, trades }) => {
  // One invoice for each of the two names is typed before anybody is in the book. The customer is
  // then entered under the first name and corrected step by step.
  const { api, context } = await testCompany();
  const [first = '', ...corrected] = names;
  const bill = (customerName: string, issueDate = '2026-01-10', customerId?: string) =>
    createDocument(context, { customerId, customerName, issueDate, totalAmount: 100, status: 'sent' });
  const typed = [bill(JUMA), bill('Jumanne Khamis')];
  const { customerId } = await api.post<Customer>('/api/accounting/customers', { displayName: first });
  // Invoices of two further months make the name one under which the customer has really traded,
  // so a new name is no slip.
  if (trades) for (const month of ['02', '03']) bill(first, `2026-${month}-10`, customerId);
  for (const displayName of corrected) await api.put(`/api/accounting/customers/${customerId}`, { displayName });

  // In the last case January's invoice is adopted and February's and March's are the customer's by
  // id, which makes three, all renamed. After a slip only the invoice under the right name
  // remains, spelled as it was typed.
  expect(documents.list(context, { customerId }).map(({ customerName }) => customerName)).toEqual(has);
  // Of the two typed invoices one has found its customer. The other must be nobody's, including
  // one that a slip had drawn in and given back.
  expect(documents.list(context, { customerId: '' })).toHaveLength(typed.length - 1);
});

it('a customer who is deleted and entered again has their invoices', async () => {
  const { api, context } = await testCompany();
  const enter = () => api.post<Customer>('/api/accounting/customers', { displayName: JUMA });
  const former = await enter();
  // Bears the first customer's id, so it can reach the second only if it is handed over by name.
  createDocument(context, { customerId: former.customerId, customerName: JUMA, totalAmount: 100, status: 'sent' });
  await api.delete(`/api/accounting/customers/${former.customerId}`);
  const { customerId } = await enter();
  expect(documents.list(context, { customerId })).toHaveLength(1);
});

it('a client of the agency who bore a customer’s name by a slip leaves that customer alone', async () => {
  const { api, context } = await testCompany();
  const invoice = { customerName: JUMA, totalAmount: 100, status: 'sent' } as const;
  // Not billed through the agency, which shows that Juma has dealings apart from this client.
  createDocument(context, invoice);
  const { clientId } = await api.post<AgencyClient>('/api/social-media/clients', { name: JUMA });
  const [juma] = customers.list(context);
  expect(documents.list(context)).toMatchObject([{ customerId: juma?.customerId }]);

  await api.patch(`/api/social-media/clients/${clientId}`, { name: 'Jumanne Khamis' });
  // The correction makes a second customer instead of renaming the first, and the invoice stays
  // where it was.
  expect(customers.list(context).map(({ displayName }) => displayName)).toEqual([JUMA, 'Jumanne Khamis']);
  expect(documents.list(context)).toMatchObject([{ customerId: juma?.customerId }]);
});

// Somebody typed the new client over one whom they had just looked up.
it.each([{}, { phone: '0713000222' }])(
  'a client of the agency who is put right after being typed over with another one and %o has their own invoices alone',
  async (alsoTyped) => {
    const { api, context } = await testCompany();
    const juma = { name: JUMA, phone: '0712000111', monthlyFeeTzs: 100_000 };
    const baraka = { name: 'Baraka Ltd', phone: '0713000222', monthlyFeeTzs: 50_000 };
    const clients: string[] = [];
    for (const client of [juma, baraka]) {
      const { clientId } = await api.post<AgencyClient>('/api/social-media/clients', client);
      // Billed straight away, so each client has an invoice of their own that the wrong correction
      // could carry off.
      await api.post(`/api/social-media/clients/${clientId}/bill`, {});
      clients.push(clientId);
    }
    // Pairs id with name, since an invoice could keep one of them and lose the other.
    const whose = () => documents.list(context).map(({ customerId, customerName }) => [customerId, customerName]);
    const before = whose();
    // Juma's record first takes Baraka's name, in the second case with Baraka's phone number too,
    // and is then put back. Both steps together must leave no trace on either invoice.
    for (const typed of [{ ...juma, name: 'Baraka Ltd', ...alsoTyped }, juma])
      await api.patch(`/api/social-media/clients/${clients[0]}`, typed);
    expect(whose()).toEqual(before);
  },
);

it.each([undefined, '0712000111'])(
  'a client’s right name reaches the invoice beside a namesake, with %s in the book',
  async (phone) => {
    const { api, context } = await testCompany();
    // This namesake has another phone number, so the client below becomes a separate customer,
    // told apart by a contact in brackets.
    await api.post('/api/accounting/customers', { displayName: JUMA, phone: '0713000222' });
    // In this case the right name is in the book already with the client's own phone number, so
    // the correction should lead there.
    if (phone) await api.post('/api/accounting/customers', { displayName: 'Baraka Ltd', phone });
    const typed = { name: JUMA, phone: '0712000111', monthlyFeeTzs: 100_000 };
    const { clientId } = await api.post<AgencyClient>('/api/social-media/clients', typed);
    await api.post(`/api/social-media/clients/${clientId}/bill`, {});
    // The answer tells which customer the client has now. The invoice must carry the same id, and
    // the plain name without brackets.
    const { crmCustomerId: customerId } = await api.patch<{ crmCustomerId: string }>(
      `/api/social-media/clients/${clientId}`,
      { ...typed, name: 'Baraka Ltd' },
    );
    expect(documents.list(context)).toMatchObject([{ customerId, customerName: 'Baraka Ltd' }]);
  },
);

it('an invoice that was in the trash while the slip was corrected is not the wrong customer’s once it is restored', async () => {
  const { api, context } = await testCompany();
  const { invoiceId } = createDocument(context, { customerName: JUMA, totalAmount: 100, status: 'sent' });
  const { customerId } = await api.post<Customer>('/api/accounting/customers', { displayName: JUMA });
  // In the trash the invoice still belongs to the customer by id, and the renaming does not reach
  // it there. The restoration has to notice that the name no longer fits.
  await api.delete(`/api/accounting/invoices/${invoiceId}`);
  await api.put(`/api/accounting/customers/${customerId}`, { displayName: 'Jumanne Khamis' });
  await api.post(`/api/accounting/invoices/${invoiceId}/restore`);
  expect(documents.get(context, invoiceId)).toMatchObject({ customerId: '' });
});

it.each([
  ['customers', 'invoice'],
  ['vendors', 'bill'],
] as const)(
  'of %s, one who bore another one’s name for a moment has none of his papers',
  async (book, documentType) => {
    const { api, context } = await testCompany();
    const party = await api.post<Record<string, string>>(`/api/accounting/${book}`, {
      displayName: 'Kariakoo Traders',
    });
    // Each book answers with its own id field, so one of the two is there.
    const id = party['customerId'] ?? party['vendorId'];
    // Two months would speak for an established name, but these papers came only with the borrowed
    // one and must go with it.
    for (const issueDate of ['2026-01-10', '2026-02-10'])
      createDocument(context, { documentType, customerName: JUMA, issueDate, totalAmount: 100, status: 'sent' });
    for (const displayName of [JUMA, 'Kariakoo Traders']) {
      await api.put(`/api/accounting/${book}/${id}`, { displayName });
      // Both papers come with the wrong name, and neither stays once it is put right.
      expect(documents.list(context, { customerId: id })).toHaveLength(displayName === JUMA ? 2 : 0);
    }
  },
);

it.each([
  ['customers', 'invoice'],
  ['vendors', 'bill'],
] as const)(
  'of %s, the papers are found by a corrected name, and by the one that is printed on them',
  async (book, documentType) => {
    const { api } = await testCompany();
    const party = await api.post<Record<string, string>>(`/api/accounting/${book}`, { displayName: 'Msemaji Omari' });
    // A document holds a supplier's id in `customerId` too, so one field serves both books.
    const customerId = party['customerId'] ?? party['vendorId'];
    const bill = { documentType, customerId, customerName: 'Msemaji Omari', totalAmount: 100, status: 'sent' };
    await api.post('/api/accounting/invoices', bill);
    await api.put(`/api/accounting/${book}/${customerId}`, { displayName: 'Musa Omary' });
    // The answer shows the corrected name in both searches, yet the former one must still find the
    // paper.
    for (const name of ['Musa Omary', 'Msemaji'])
      expect(
        await api.get(`/api/accounting/invoices?documentType=${documentType}&limit=9&search=${name}`),
      ).toMatchObject({
        invoices: [{ customerId, customerName: 'Musa Omary' }],
      });
  },
);
