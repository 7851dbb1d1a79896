import { expect, it } from 'vitest';
import { type BundleState, emptyState, normalizeState, planStartup, shouldDownload } from './bundle-state.ts';

const INSTALLER = '0.2.47';
const FIRST = '0.2.48-ota.1.a+0.2.47';
const SECOND = '0.2.48-ota.2.b+0.2.47';

const stateWith = (changes: Partial<BundleState>) => ({ ...emptyState(INSTALLER), ...changes });
const active = (confirmed: boolean, launches: number) => ({ version: FIRST, confirmed, launches });

it('makes a usable state of whatever the file holds', () => {
  for (const raw of [undefined, null, 'x', []]) expect(normalizeState(raw, INSTALLER)).toEqual(emptyState(INSTALLER));

  const versions = Array.from({ length: 25 }, (_, index) => `1.0.${index}`);
  const raw = {
    active: { version: FIRST, confirmed: 'yes', launches: '2' },
    pending: {},
    blocked: [...versions, 1, 2],
  };
  expect(normalizeState(raw, INSTALLER)).toEqual(stateWith({ active: active(false, 0), blocked: versions.slice(5) }));
});

it.each<[string, Partial<BundleState>, string]>([
  ['a pending bundle replaces the active one', { active: active(true, 9), pending: { version: SECOND } }, SECOND],
  ['a confirmed bundle stays', { active: active(true, 9) }, FIRST],
  ['an unconfirmed bundle gets a second launch', { active: active(false, 1) }, FIRST],
  ['but no third', { active: active(false, 2) }, INSTALLER],
  ['a blocked bundle is not promoted', { pending: { version: SECOND }, blocked: [SECOND] }, INSTALLER],
  ['nor one older than the installer', { pending: { version: '0.2.47-ota.1.a' } }, INSTALLER],
  ['nor one staged by another installer', { baseline: '0.2.46', pending: { version: SECOND } }, INSTALLER],
])('at start, %s', (_name, changes, served) => {
  const plan = planStartup(stateWith(changes), INSTALLER, () => true);
  expect(plan.version).toBe(served);
  expect(plan.state).toMatchObject({ baseline: INSTALLER, pending: null });
});

it('never serves a bundle whose folder is gone', () => {
  const state = stateWith({ active: active(true, 3), pending: { version: SECOND } });
  expect(planStartup(state, INSTALLER, (version) => version === FIRST).version).toBe(FIRST);
  expect(planStartup(state, INSTALLER, () => false).use).toBe('installer');
});

it('downloads neither what it has nor what it rolled back', () => {
  const rolledBack = planStartup(stateWith({ active: active(false, 2) }), INSTALLER, () => true).state;
  const wanted = (state: BundleState) => shouldDownload(state, FIRST, INSTALLER);
  expect(wanted(emptyState(INSTALLER))).toBe(true);
  const holders = [rolledBack, stateWith({ active: active(true, 1) }), stateWith({ pending: { version: FIRST } })];
  expect(holders.map(wanted)).toEqual([false, false, false]);
});
