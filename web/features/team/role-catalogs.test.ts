/*
 * Checks that `roleCatalogs` falls back on the usual role sources when no module names a
 * `teamRoles` path, with `fetch` replaced by fixed replies.
 */
import { expect, test, vi } from 'vitest';
import { roleCatalogs } from './role-catalogs.ts';

test('a module list that names no source of roles leaves the usual ones', async () => {
  const modules = ['accounting', 'microfinance', 'manufacturing'].map((moduleKey) => ({ moduleKey, enabled: true }));
  const modes = [{ id: 'factory', labelEn: 'Factory', roles: [{ key: 'storekeeper' }] }];
  // The manufacturing address also contains `/roles`, so it must be matched first. Microfinance
  // gets the 404 and falls back on its built-in roles, while accounting has no usual source and
  // drops out of the result.
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.includes('/manufacturing/roles')) return Response.json({ active: true, modes });
    return address.includes('/roles') ? Response.json({}, { status: 404 }) : Response.json({ modules });
  });
  expect(await roleCatalogs.load()).toMatchObject({
    data: [
      { app: { key: 'microfinance' }, slot: 'primary', roles: expect.arrayContaining([{ key: 'ceo', label: 'CEO' }]) },
      { app: { key: 'manufacturing' }, slot: 'specialty', roles: [{ key: 'storekeeper' }] },
    ],
  });
});
