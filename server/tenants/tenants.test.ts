/*
 * Checks through the API how settings merge and how blobs are replaced, versioned and kept apart
 * between companies.
 */
import { expect, test } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';

test('settings are merged by key, and the profile among them reaches the session', async () => {
  const { api } = await testCompany({ company: { tin: '128-456-789' } });
  await api.patch('/api/tenants/settings', { sealSpec: { shape: 'round', size: 2 }, invoiceFooter: 'Karibu tena' });
  // The sealSpec is replaced rather than merged deeply, so size is gone below, while
  // invoiceFooter, which was not sent, stays.
  await api.patch('/api/settings', { sealSpec: { shape: 'oval' }, companyName: 'Amani Group' });
  await expect(api.patch('/api/tenants/settings', { tin: 5 })).rejects.toMatchObject({ status: 400 });

  expect(await api.get('/api/tenants/settings')).toEqual({
    settings: {
      sealSpec: { shape: 'oval' },
      invoiceFooter: 'Karibu tena',
      companyName: 'Amani Group',
      tin: '128-456-789',
    },
  });
  // The company name was sent as a setting but lives on the company's record, which the session
  // reads.
  expect(await api.get('/api/auth/session')).toMatchObject({ tenant: { displayName: 'Amani Group' } });
});

test('a blob is an object of one company, with a new version at every write', async () => {
  const [{ api }, other] = [await testCompany(), await testCompany()];
  const path = '/api/tenants/blob/units';
  const first = await api.put(path, { data: { bag: 50 } });
  const second = await api.put(path, { data: { tin: 20 } });
  await expect(api.put(path, { data: [] })).rejects.toMatchObject({ status: 400 });

  expect(second).not.toEqual(first);
  // The refused list left the second write in place, and its version is the one returned.
  expect(await api.get(path)).toEqual({ ...second, data: { tin: 20 } });
  expect(await other.api.get(path)).toEqual({ data: null, updatedAt: null });
});
