import { expect, test } from 'vitest';
import type { Actor, Tenant } from '#contract/auth/session.ts';
import {
  allowedApps,
  gateFor,
  installedAppLanding,
  isSafeRedirect,
  offersDashboard,
  signInLanding,
  type Standing,
} from './landing-rules.ts';
import { rootForwardTarget } from './root-forward.ts';

type Given = Partial<Actor> &
  Pick<Tenant, 'plan' | 'productLine'> &
  Partial<Pick<Standing, 'pinnedPath' | 'hasHotelOnlyRole' | 'hasPage'>>;

function standing({
  plan,
  productLine,
  pinnedPath = null,
  hasHotelOnlyRole = false,
  hasPage = () => true,
  ...member
}: Given): Standing {
  const tenant = { tenantId: 't-1', plan, productLine };
  return { actor: { tenantId: 't-1', userId: 'user-1', ...member }, tenant, pinnedPath, hasHotelOnlyRole, hasPage };
}

test.each<[Given, string[] | '*' | null]>([
  [{ roles: ['Company Admin'] }, '*'],
  [{ roles: ['company_admin'], moduleAccess: ['accounting'] }, ['accounting', 'dashboard']],
  [{ roles: ['cashier'], moduleAccess: ['pos'] }, ['pos']],
  [{ roles: ['cpa'], moduleAccess: ['inventory'] }, ['inventory', 'dashboard']],
  [{ roles: ['loan_officer'] }, null],
  [{ roles: ['loan_officer', 'employee'] }, ['teamwork']],
  [{ roles: ['loan_officer'], moduleAccess: ['microfinance'] }, ['microfinance', 'dashboard']],
  [{ roles: ['employee'], moduleAccess: [' AI-CPA'] }, ['ai_cpa', 'ai', 'reporting']],
  [{ roles: ['cashier'], hasHotelOnlyRole: true }, ['hotel']],
  [{ roles: ['owner'], hasHotelOnlyRole: true }, '*'],
])('%j may open %j', (given, allowed) => {
  expect(allowedApps(standing(given))).toEqual(Array.isArray(allowed) ? new Set(allowed) : allowed);
});

test.each<[Given, boolean]>([
  [{ roles: ['owner'] }, true],
  [{ roles: ['cashier'] }, false],
  [{ roles: ['cashier'], moduleAccess: ['accounting', 'pos'] }, false],
  [{ roles: ['loan_officer'], moduleAccess: ['microfinance'] }, false],
  [{ roles: ['loan_officer'], moduleAccess: ['microfinance', 'accounting'] }, true],
])('links lead %j to the dashboard: %j', (given, expected) => {
  expect(offersDashboard(standing(given))).toBe(expected);
});

test.each<[Given, afterSignIn: string, inInstalledApp: string]>([
  [{ roles: ['owner'] }, '/dashboard/', '/dashboard/'],
  [{ roles: ['owner'], pinnedPath: '/inventory/', primaryModule: 'crm' }, '/inventory/', '/inventory/'],
  [{ roles: ['owner'], pinnedPath: '/dashboard/', primaryModule: 'ai' }, '/ai-cpa/', '/ai-cpa/'],
  [{ roles: ['accountant'], pinnedPath: '/inventory/' }, '/accounting/', '/accounting/'],
  [{ roles: ['loan_officer'], moduleAccess: ['microfinance'] }, '/microfinance/', '/microfinance/'],
  [{ roles: ['cpa'], moduleAccess: ['accounting'] }, '/dashboard/', '/dashboard/'],
  [{ roles: ['owner'], productLine: 'Solvane' }, '/solvane/', '/solvane/'],
  [{ roles: ['cashier'], plan: 'Microfinance' }, '/microfinance/', '/accounting/'],
  [{ roles: ['employee'], moduleAccess: ['social_media'], plan: 'marketing' }, '/social-media/', '/social-media/'],
  [{ roles: ['owner'], plan: 'hotel', hasPage: (path) => path !== '/hotel/' }, '/dashboard/', '/dashboard/'],
  [{ roles: ['cashier'], hasHotelOnlyRole: true }, '/hotel/', '/hotel/'],
])('%j lands on %s, and in an installed app on %s', (given, afterSignIn, inInstalledApp) => {
  expect([signInLanding(standing(given)), installedAppLanding(standing(given))]).toEqual([afterSignIn, inInstalledApp]);
});

test.each<[Given, string, object]>([
  [{ roles: ['employee'] }, '/settings/', { outcome: 'open' }],
  [{ roles: ['employee'] }, '/teamwork/index.html', { outcome: 'open' }],
  [{ roles: ['employee'] }, '/hr-payroll', { outcome: 'module-denied', module: 'hr_payroll', landing: '/teamwork/' }],
  [{ roles: ['employee'], moduleAccess: ['messaging'] }, '/crm/', { outcome: 'move', to: '/messaging/' }],
  [
    { roles: ['employee'], moduleAccess: ['messaging'] },
    '/accounting/',
    { outcome: 'module-denied', landing: '/messaging/' },
  ],
  [{ roles: ['cashier'], moduleAccess: ['accounting'] }, '/dashboard/', { outcome: 'move', to: '/accounting/' }],
  [
    { roles: ['cashier'], moduleAccess: ['pos'] },
    '/dashboard/',
    { outcome: 'no-business-access', sellsInPosApp: true },
  ],
  [
    { roles: ['employee'], moduleAccess: [] },
    '/teamwork/',
    { outcome: 'no-business-access', landing: '/employee-portal/' },
  ],
  [{ roles: ['employee'], moduleAccess: [] }, '/dashboard/', { outcome: 'move', to: '/employee-portal/' }],
])('%j at %s: %j', (given, path, gate) => {
  expect(gateFor(standing(given), path)).toMatchObject(gate);
});

test('a redirect may only name a path on this origin', () => {
  const unsafe = [
    '',
    'https://evil.example/',
    '//evil.example',
    '/\\evil.example',
    '/\n/evil.example',
    `/${'a'.repeat(1024)}`,
  ];
  expect(unsafe.filter(isSafeRedirect)).toEqual([]);
  expect(isSafeRedirect('/crm/?tab=leads#new')).toBe(true);
});

test.each([
  ['/', true, '/dashboard/index.html'],
  ['/index.html', false, '/app-login/index.html'],
  ['/accounting', false, '/accounting/index.html'],
  ['/crm/?tab=leads#new', true, '/crm/index.html?tab=leads#new'],
  ['//evil.example/', true, '/evil.example/index.html'],
  ['/\\evil.example', true, '/evil.example/index.html'],
])('the root page at %s (token: %s) forwards to %s', (address, hasToken, target) => {
  expect(rootForwardTarget(new URL(`vexla-app://app${address}`), hasToken)).toBe(target);
});
