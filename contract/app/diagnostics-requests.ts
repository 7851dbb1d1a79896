/**
 * Types the report that an app posts about itself: platform, page and device around a list of
 * events, whose details may take any shape.
 */
interface DiagnosticEvent {
  at: string;
  type: string;
  href: string;
  detail?: unknown;
}

export interface DiagnosticReport {
  platform: string;
  href: string;
  userAgent: string;
  /** Empty when it cannot be had. */
  deviceId: string;
  tenantId?: string;
  userId?: string;
  events: DiagnosticEvent[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /diagnostics/app': { body: DiagnosticReport; own: true };
  }
}
