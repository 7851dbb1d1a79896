import type { OfTenant } from '../requests.ts';
import type { SessionEntry } from './account-security.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Every session of the person, in whichever company. */
    'GET /auth/sessions': { reply: { sessions: SessionEntry[] } };
    'POST /auth/sessions/revoke': { body: OfTenant & { sessionId: string } };
    'POST /auth/sessions/revoke-all': { body: OfTenant };

    /** A portal sends only the two passwords. */
    'POST /auth/change-password': { body: Partial<OfTenant> & { currentPassword: string; newPassword: string } };

    'GET /auth/2fa': { query: OfTenant; reply: { enabled: boolean }; own: true };
    'PATCH /auth/2fa': { query: OfTenant; body: { enabled: boolean } };

    /** Binds a Google account to whoever is signed in. */
    'POST /auth/link-google/start': { body: {}; reply: { redirectUrl?: string } };
    'GET /auth/link-google/sandbox/:token': { reply: Blob; sandbox: true };
    'POST /auth/link-google/sandbox/:token': { form: { decision: string }; reply: Blob; sandbox: true };

    'POST /tenants/api-keys': { query: OfTenant; body: { label: string }; reply: { key?: string } };
  }
}
