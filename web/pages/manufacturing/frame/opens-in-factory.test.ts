import { expect, test, vi } from 'vitest';
import { coffeeRoles } from '#contract/manufacturing/coffee/roles.ts';
import { crushingRoles } from '#contract/manufacturing/crushing/roles.ts';
import { factoryRoles } from '#contract/manufacturing/factory-roles.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { openFakePage } from '#core/session/testing/fake-page.ts';
import { readSectionFromAddress } from '#shell/links/page-address.ts';
import { declaredSections } from '#shell/modes/mode-rules.ts';
import { flattenSections, buildSectionTree } from '#shell/sections/section-tree.ts';
import { modes as coffee } from '../coffee/modes.ts';
import { modes as crushing } from '../crushing/modes.ts';
import { modes as factory } from '../factory/modes.ts';
import { opensInFactory } from './opens-in-factory.ts';

vi.hoisted(() => vi.stubGlobal('location', new URL('https://app.vexla.test/manufacturing/')));

function opens(
  query: string,
  { role = 'owner', stored = {} }: { role?: string; stored?: Record<string, string> } = {},
) {
  openFakePage();
  vi.stubGlobal('location', new URL(`https://app.vexla.test/manufacturing/${query}`));
  saveAuth({ token: 'token', actor: { tenantId: 't-1', userId: 'user-1', roles: [role] } });
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  readSectionFromAddress();
  return opensInFactory(factory);
}

const idsOf = (modes: typeof factory) =>
  flattenSections(buildSectionTree(modes.flatMap(declaredSections))).map(({ id }) => id);

test('only a section of the factory alone opens it whatever is remembered', () => {
  const stored = { 'vexla-mfg-mode:t-1': 'coffee' };
  const others = new Set([...idsOf(coffee), ...idsOf(crushing)]);
  for (const id of new Set(idsOf(factory)))
    expect([id, opens(`?tab=${id}`, { stored })]).toEqual([id, !others.has(id)]);
  for (const id of others) expect([id, opens(`?tab=${id}`, { stored })]).toEqual([id, false]);
});

test('a role of another mode waits for that mode', () => {
  const keys = [coffeeRoles, crushingRoles].flatMap(({ roles }) => Object.keys(roles));
  for (const role of keys) expect([role, opens('?tab=orders', { role })]).toEqual([role, role in factoryRoles.roles]);
  expect(opens('?tab=orders', { role: 'coffee_night_clerk' })).toBe(false);
});

test.each([
  ['', {}, true],
  ['?mode=restaurant', {}, true],
  ['?mode=Coffee', {}, false],
  ['', { 'vexla-mfg-mode:t-1': 'crushing-minerals' }, false],
  ['', { 'vexla-mfg-default-mode:t-1': 'coffee' }, false],
  ['', { 'vexla-crushing-in-use-t-1': '1' }, false],
  ['', { 'vexla-crushing-in-use-t-1': '1', 'vexla-mfg-default-mode:t-1': 'factory' }, true],
])('the address %s with %o', (address, stored, expected) => {
  expect(opens(address, { stored })).toBe(expected);
});
