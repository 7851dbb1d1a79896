/*
 * Runs stored roles through `readRolesStore` as JSON and compares the tabs that come back. The
 * store's `sections` decide whether a missing tab is new or was taken away.
 */
import { expect, it } from 'vitest';
import { HOTEL_TABS, readRolesStore } from './roles.ts';

function tabsAfter(key: string, tabs: readonly string[], sections: readonly string[] | undefined, builtin = true) {
  const stored = { roles: { [key]: { key, tabs, builtin } }, assignments: {}, sections };
  return readRolesStore(JSON.stringify(stored)).roles[key]?.tabs;
}

it('a built-in role gains the sections that are newer than the store, and none that was taken from it', () => {
  const old = HOTEL_TABS.filter((tab) => tab !== 'shifts');
  expect(tabsAfter('manager', old, old)).toEqual(HOTEL_TABS);
  // The gained tab also puts the list into `HOTEL_TABS` order, so `stays` comes before `rooms`.
  expect(tabsAfter('front_desk', ['rooms', 'stays'], old)).toEqual(['stays', 'rooms', 'shifts']);
  expect(tabsAfter('housekeeping', ['rooms'], old)).toEqual(['rooms']);
  expect(tabsAfter('night_porter', ['rooms'], old, false)).toEqual(['rooms']);

  expect(tabsAfter('manager', old, HOTEL_TABS)).toEqual(old);
  // Without `sections`, `FIRST_SECTIONS` counts as known, and `shifts` is among them.
  expect(tabsAfter('manager', old, undefined)).toEqual(old);
});
