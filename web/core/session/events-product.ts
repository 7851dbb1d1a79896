import type { Tenant } from '#contract/auth/session.ts';

declare global {
  interface Window {
    /** Set by the events product's own desktop shell. */
    vexlaSolvaneShell?: { isShell?: boolean };
  }
}

/** The events product's own shell, or its own host. */
export const isOnEventsHost = (): boolean =>
  Boolean(window.vexlaSolvaneShell) ||
  navigator.userAgent.includes('VexlaSolvaneShell/') ||
  location.hostname.startsWith('solvane.');

/** Signed up for the events product alone. */
export const isEventsCompany = (tenant: Tenant | null, tenantId = tenant?.tenantId ?? ''): boolean =>
  (tenant?.productLine ?? tenant?.product_line)?.toLowerCase() === 'solvane' || tenantId.startsWith('tenant-solvane-');
