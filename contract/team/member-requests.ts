import type { SessionReply } from '#contract/auth/session.ts';
import type { OfTenant } from '#contract/requests.ts';
import type { Invitation, InvitationOffer, MemberAccess, SignInMethods, TeamMember } from './team-member.ts';

type Newcomer = OfTenant & MemberAccess & { fullName: string; email: string; phone?: string | undefined };

declare module '#contract/requests.ts' {
  interface Requests {
    /** Production: whoever may open no module is told of themselves alone. */
    'GET /auth/team/members': {
      query: OfTenant;
      reply: TeamMember[] | Partial<Record<'members' | 'users' | 'items' | 'team', TeamMember[]>>;
    };
    'POST /auth/team/members': { body: Newcomer & { password: string }; reply: { member?: TeamMember } };
    /**
     * `moduleAccess` replaces the member's list.
     *
     * Production: with another phone number, and with a sign-in address that is removed, the sessions end which a code to
     * the old one had opened. The owner of the company stays an administrator, and can't be removed, until they have
     * handed it over.
     */
    'PUT /auth/team/members/:userId': {
      body:
        | (Partial<OfTenant> & MemberAccess & { fullName: string; phone: string })
        | (OfTenant & { manufacturingRoles: string[] })
        | (OfTenant & MemberAccess & { role: string });
    };
    'DELETE /auth/team/members/:userId': {};

    'GET /auth/team/members/:userId/login-emails': { reply: SignInMethods; own: true };
    /** The address gets a link, and signs in once that was opened. */
    'POST /auth/team/members/:userId/login-emails': { body: { email: string } };
    /** Where that link leads. */
    'GET /auth/team/confirm-email/:token': { reply: Blob; own: true };
    'DELETE /auth/team/members/:userId/login-emails/:email': {};
    'DELETE /auth/team/members/:userId/google-links/:googleSub': {};
    /** With `set` the password is applied and never e-mailed. The two others e-mail a link, or a new password. */
    'POST /auth/team/members/:userId/set-password': {
      body: { mode: 'set'; password: string } | { mode: 'link' | 'generate' };
      reply: { message?: string };
    };

    'GET /auth/team/invites': { reply: { invites: Invitation[] }; own: true };
    'POST /auth/team/invite': { body: Newcomer; reply: { invite: Invitation }; own: true };
    'POST /auth/team/invite/revoke': { body: { token: string } };
    'POST /auth/team/invite/preview': { body: { token: string }; reply: InvitationOffer; own: true };
    'POST /auth/team/invite/accept': {
      body: { token: string; fullName: string; password: string };
      reply: SessionReply;
      own: true;
    };
  }
}
