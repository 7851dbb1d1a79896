export const STAFF_VIEW = 'staff_impersonation';

export interface CustomerSession {
  sessionId?: string;
  tenantId?: string;
  counterpartyName?: string;
  email?: string;
  phone?: string;
  authMode?: string;
}

export const MODE_KEYS = [
  'accounting',
  'attorneys',
  'projects',
  'microfinance',
  'manufacturing',
  'tarvolt',
  'employee',
] as const;
export type ModeKey = (typeof MODE_KEYS)[number];

export interface Capabilities {
  memberships?: { tenantId: string; businessName?: string; current?: boolean }[];
  switchToken?: string;
  modes?: { key: string; label?: string }[];
  preferredMode?: string;
}

export interface PortalNotice {
  notificationId: string;
  title: string;
  body?: string;
  read?: boolean;
  createdAt?: string;
}

export interface OfSession {
  sessionId: string;
}

interface SignInPlace {
  tenantId?: string;
  branchId?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /portals/customer/login/request-otp': { body: SignInPlace & { identifier: string }; reply: SignInPlace };
    'POST /portals/customer/login/verify-otp': {
      body: SignInPlace & { identifier: string; otp: string };
      reply: CustomerSession;
    };
    /**
     * Production: a link to one customer or client, and the visit that it opened, end once the phone number or e-mail
     * address that the record had when the link was made is replaced, or a law firm closes the client's portal.
     */
    'POST /portals/customer/sessions/exchange': { body: { token: string }; reply: CustomerSession };
    /** Production: a visit ends with a 401 once its person is in no book, as a customer who was deleted by mistake. */
    'GET /portals/customer/sessions/:sessionId': { reply: CustomerSession };
    'POST /portals/customer/sessions/switch-provider': {
      body: OfSession & { switchToken: string; tenantId: string };
      reply: { session?: { sessionId?: string; id?: string } };
    };
    'GET /portals/customer/capabilities': { query: OfSession; reply: Capabilities };
    'GET /portals/customer/companies': {
      query: OfSession;
      reply: { companies?: { clientId: string; displayName?: string; current?: boolean }[] };
    };
    'POST /portals/customer/companies/switch': { body: OfSession & { clientId: string }; reply: CustomerSession };
    'POST /portals/customer/modes/enter': {
      body: OfSession & { mode: ModeKey };
      reply: { mode?: string; token?: string };
    };
    'GET /portals/customer/notifications': {
      query: OfSession;
      reply: { notifications?: PortalNotice[]; unread?: number };
    };
    'POST /portals/customer/notifications/read': { query: OfSession; body: {} };
    'POST /portals/customer/devices': {
      query: OfSession;
      body: { deviceId: string; pushToken: string; platform: 'android' };
    };
    'POST /portals/customer/devices/remove': { query: OfSession; body: { deviceId: string } };
  }
}
