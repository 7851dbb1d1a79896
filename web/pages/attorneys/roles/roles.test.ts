/*
 * Pins down what a role view grants: which role wins, and which screens, scope units, flows,
 * figures and reports follow from it. Each test builds a view with viewOf, which hands role names,
 * firm settings and an optional viewed-as role to roleViewOf, and then puts that view to the
 * helpers under test. The expectations cover full access, cloned roles, a suspended role and
 * viewing as somebody else.
 */
import { expect, test } from 'vitest';
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import { homeCtas, matterPrimaryCta, primaryCta } from './calls-to-action.ts';
import { kpisForTab } from './kpi-choice.ts';
import { LATE } from './role-tables.ts';
import { canSeeAllFieldLog, canViewNav, flowAllowed, reportAllowed, roleViewOf, scopeUnitOn } from './role-view.ts';

/**
 * The first key has a capital letter while the tests ask for att_role_field, so the match must
 * ignore case and still give back the key as stored.
 */
const customRoles = [
  { key: 'att_role_Field', tabs: ['fieldlog', 'finance'], permissions: ['trust.write'], kpis: ['renewals', 'unknown'] },
  { key: 'att_role_off', tabs: ['clients'], permissions: ['clients.write'], active: false },
];

/**
 * The settings are spread last, so a test that passes its own customRoles replaces the shared ones
 * instead of adding to them.
 */
function viewOf(roles: string, settings: FirmSettings = {}, viewAs = '') {
  return roleViewOf({ roles: roles.split(' '), ownPermissions: [], viewAs, settings: { customRoles, ...settings } });
}

// Owner wins over a clerk role and acts as no role at all; a bare "partner" is read as
// attorneys_partner.
test.each([
  ['owner attorneys_clerk', undefined],
  ['attorneys_clerk attorneys_advocate', 'attorneys_advocate'],
  ['attorneys_partner att_role_field', 'att_role_Field'],
  ['viewer partner', 'attorneys_partner'],
  ['viewer', undefined],
])('the roles "%s" act as %s', (roles, role) => {
  expect(viewOf(roles).role).toBe(role);
});

// Without LATE in the saved scope, diy counts as on even where the list leaves it out, as with
// ['finance']. Once LATE is there the list is taken at its word.
test.each([
  [undefined, true],
  [['finance'], true],
  [['finance', LATE], false],
  [['diy', LATE], true],
])('with the scope %j a late unit is on: %s', (enabledScope, isOn) => {
  expect(scopeUnitOn(viewOf('owner', { enabledScope }), 'diy')).toBe(isOn);
});

test('a unit that is off hides its work even from full access', () => {
  const view = viewOf('owner', { enabledScope: ['hearings', LATE] });
  expect([canViewNav(view, 'referrals'), flowAllowed(view, 'billing'), flowAllowed(view, 'client')]).toEqual([
    false,
    false,
    true,
  ]);
  expect(kpisForTab(view)).toEqual(['open-matters', 'hearings-today', 'pending-tasks']);
});

test('a custom role derives its flows from its screens, and a suspended one has nothing', () => {
  const field = viewOf('att_role_field');
  expect(field.flows).toEqual(['activity', 'billing', 'trust', 'engagement']);
  expect(kpisForTab(field)).toEqual(['renewals']);
  expect(
    matterPrimaryCta(field, 'finance', { hasEngagement: false, hasLitigation: false, hasCompliance: false })?.form,
  ).toBe('trust');

  const suspended = viewOf('att_role_off');
  expect([
    canViewNav(suspended, 'clients'),
    canViewNav(suspended, 'tasks'),
    primaryCta(suspended, 'dashboard'),
  ]).toEqual([false, true, undefined]);
});

// All four flows are granted, yet only the activity form is left on the dashboard.
test('the dashboard of a cloned role offers the work that needs no open case', () => {
  const clerk = { key: 'att_role_x', tabs: ['fieldlog'], permissions: ['hearings.write', 'activities.write'] };
  const flows = ['hearing', 'filing', 'document', 'activity'];
  const view = viewOf('att_role_x', { customRoles: [{ ...clerk, flows }] });
  expect(homeCtas(view).map(({ form }) => form)).toEqual(['activity']);
});

test('a section of forms opens only with the right to send them', () => {
  const tabs = ['new', 'settings', 'reports', 'clients'];
  // Tries four section ids against one set of tabs, so a difference in the result comes from the
  // permissions alone. The clients section needs none.
  const openWith = (...permissions: string[]) => {
    const view = viewOf('att_role_x', { customRoles: [{ key: 'att_role_x', tabs, permissions }] });
    return ['new', 'settings', 'create-report', 'clients'].filter((id) => canViewNav(view, id));
  };
  expect(openWith()).toEqual(['clients']);
  expect(openWith('matters.write')).toEqual(['new', 'clients']);
  expect(openWith('settings.write', 'reports.read')).toEqual(['settings', 'create-report', 'clients']);
});

// The owner keeps the money report while viewing as reception, whereas a real paralegal is refused
// it.
test('viewing as a role narrows flows and the field log, but no report', () => {
  const view = viewOf('owner', {}, 'attorneys_reception');
  expect([
    flowAllowed(view, 'trust'),
    canSeeAllFieldLog(view),
    reportAllowed(view, { key: 'trust', money: true }),
  ]).toEqual([false, false, true]);
  expect(reportAllowed(viewOf('attorneys_paralegal'), { key: 'trust', money: true })).toBe(false);
});
