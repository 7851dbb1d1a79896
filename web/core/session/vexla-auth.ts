/*
 * Gathers session state, landing rules and sign-out behind one object that holds no state of its
 * own: reads go to the session store's signals, and calls pass straight to the modules that do the
 * work.
 */
import { getActiveBranchId, setActiveBranch, setActiveWarehouse } from './active-location.ts';
import { getHeaders } from './fetch/request-headers.ts';
import {
  appLandingPage,
  canOpenPosReports,
  defaultLandingPage,
  hasAppAccess,
  isSolvaneProductTenant,
  navigateAfterAuth,
  showPosAppNotice,
  userDefaultLanding,
} from './landing/access.ts';
import { isPublicPage } from './session-check.ts';
import { sessionReady } from './session-ready.ts';
import { actor, clearAuth, saveAuth, tenant, token, updateTenant } from './session-store.ts';
import { logout } from './sign-out.ts';

/**
 * Loaded at the first call that needs it, so a page that never uses these links does not fetch
 * their code.
 */
const links = () => import('./authenticated-links.ts');

/** The session as one object, for the shells and the console. Our own code imports the pieces. */
export const VexlaAuth = {
  // A getter, so each access gives the present value; a copy taken out of the object goes stale
  // after a sign-in or a switch.
  get token() {
    return token.value;
  },
  get actor() {
    return actor.value;
  },
  get tenant() {
    return tenant.value;
  },
  getToken: () => token.value,
  getHeaders,
  getActiveBranchId,
  setActiveBranch,
  setActiveWarehouse,
  saveAuth,
  updateTenant,
  clearAuth,
  logout,
  navigateAfterAuth,
  // `sessionReady` never resolves on a public page, so waiting for it there would hang the caller.
  requireAuth: () => (isPublicPage() ? Promise.resolve() : sessionReady),
  hasAppAccess,
  defaultLandingPage,
  appLandingPage,
  userDefaultLanding,
  isSolvaneProductTenant,
  canOpenPosReports,
  showPosAppNotice,
  startAuthenticatedRedirect: async (endpoint: string, payload?: object) =>
    (await links()).startAuthenticatedRedirect(endpoint, payload),
  downloadAuthenticatedFile: async (url: string, fileName?: string) =>
    (await links()).downloadAuthenticatedFile(url, fileName),
};
