import type { MemberCompany } from './company-switch.ts';
import type { SessionCheck, SessionReply } from './session.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** A 401 ends the session; a server in trouble must answer anything else. */
    'GET /auth/session': { reply: SessionCheck };
    /** Sent without a body. */
    'POST /auth/refresh': { reply: Partial<Pick<SessionReply, 'token' | 'session'>> };
    'POST /auth/logout': { body: {}; own: true };
    /** Only those that the person has proved to be theirs at sign-in. */
    'GET /auth/session/companies': { reply: { companies: MemberCompany[] }; own: true };
    'POST /auth/session/switch': { body: { targetTenantId: string }; reply: Partial<SessionReply> };
  }
}
