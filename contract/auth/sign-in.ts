import type { SessionReply } from './session.ts';

export interface CodeSent {
  /** Without one there is no code to ask for. */
  challengeId?: string;
  maskedDestination?: string;
  message?: string;
}

export interface CompanyOption {
  tenantId: string;
  displayName: string;
}

/** The person is verified, and belongs to more than one company. */
export interface CompanyChoice {
  challengeType: 'company_picker';
  tenants?: CompanyOption[];
  selectionToken: string;
}

export type CodeVerified = CompanyChoice | (SessionReply & { challengeType?: undefined });

/** `amina@duka.co.tz` gives `am***@duka.co.tz`. */
export function maskEmail(address: string): string {
  const [name = '', domain, ...rest] = address.split('@');
  if (domain === undefined || rest.length > 0) return address;
  return `${name.slice(0, name.length > 2 ? 2 : 1)}***@${domain}`;
}
