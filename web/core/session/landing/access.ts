import { computed, effect, signal } from '@preact/signals';
import { allowsModule, mayReadPosReports, rolesOf } from '#contract/auth/role-access.ts';
import { builtPages } from '#core/deployment.ts';
import { readStored } from '#core/storage/storage.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { syncSessionCopies } from '#core/surface/session-copies.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { actor, tenant } from '../session-store.ts';
import {
  allowedApps,
  type Gate,
  gateFor,
  hasOnlyEvents,
  installedAppLanding,
  isLockedToHotel,
  isSafeRedirect,
  offersDashboard,
  ownLanding,
  signInLanding,
  type Standing,
} from './landing-rules.ts';
import { pageAddress } from './page-address.ts';

declare global {
  /** The key of this page's module, once the member has been turned away from it. */
  var __vexlaModuleDenied: string | undefined;
}

export const DEFAULT_MODULE_KEY = 'vexla-default-module';

interface HotelRoles {
  roles?: Record<string, { hotelOnly?: boolean }>;
  assignments?: Record<string, { roleKey?: string }>;
}

const hotelRoles = tenantJson<HotelRoles>('vexla-hotel-roles:');

/** Such a role opens the hotel whatever is ticked for the member. */
export function hasHotelOnlyRole(userId = actor.value?.userId ?? ''): boolean {
  const record = hotelRoles.read();
  const roleKey = record?.assignments?.[userId]?.roleKey;
  return record?.roles?.[roleKey ?? '']?.hotelOnly === true;
}

function standing(): Standing {
  return {
    actor: actor.value,
    tenant: tenant.value,
    hasHotelOnlyRole: hasHotelOnlyRole(),
    pinnedPath: readStored(DEFAULT_MODULE_KEY),
    hasPage: (path) => builtPages.includes(path),
  };
}

const allowed = computed(() => allowedApps(standing()));

/** Takes the underscore form, as `hr_payroll`. This shapes navigation; the server enforces access on its own. */
export const hasAppAccess = (key: string) => allowsModule(allowed.value, key);

/** Whether links lead to the dashboard. Its address stays open to whoever has access. */
export const hasDashboard = () => offersDashboard(standing());

/** Whether the member holds any of the roles, given in lower case. */
export const hasRole = (...roles: string[]) => rolesOf(actor.value).some((role) => roles.includes(role));

export const canOpenPosReports = () => mayReadPosReports(actor.value);
export const isSolvaneProductTenant = () => hasOnlyEvents(standing());
export const userDefaultLanding = () => ownLanding(standing());
export const defaultLandingPage = () => signInLanding(standing());
export const appLandingPage = () => installedAppLanding(standing());

function safeRedirectTarget(target: string | null | undefined): string {
  return isSafeRedirect(target) ? target : defaultLandingPage();
}

/** Leaves a sign-in page for good: the back button does not return to it. */
export async function navigateAfterAuth(target?: string | null): Promise<void> {
  await syncSessionCopies();
  await leaveUnasked(() => location.replace(pageAddress(safeRedirectTarget(target))));
}

export type AccessNotice = Exclude<Gate, { outcome: 'open' | 'move' }> | { outcome: 'pos-app'; landing: string };

/** Why this page is closed to the member. The shell shows it in place of the page. */
export const accessNotice = signal<AccessNotice | null>(null);

export function showPosAppNotice(): void {
  accessNotice.value = { outcome: 'pos-app', landing: defaultLandingPage() };
}

/** A new device learns of a hotel-only role from the company's settings, after its first page has begun to open. */
export function followHotelLock(): void {
  if (isLockedToHotel(standing())) return;
  effect(() => {
    if (!isLockedToHotel(standing())) return;
    if (!location.pathname.startsWith('/hotel/')) location.replace(pageAddress('/hotel/'));
    else if (accessNotice.peek()) location.reload();
  });
}

/** Answers whether the page may start. */
export function enforceRoleAccess(): boolean {
  const gate = gateFor(standing(), location.pathname);
  if (gate.outcome === 'open') return true;
  if (gate.outcome === 'move') {
    location.replace(pageAddress(gate.to));
  } else {
    globalThis.__vexlaModuleDenied = gate.module;
    accessNotice.value = gate;
  }
  return false;
}
