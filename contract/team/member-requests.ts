import type { OfTenant } from '#contract/requests.ts';
import type { Invitation, MemberAccess, TeamMember } from './team-member.ts';

type Newcomer = OfTenant & MemberAccess & { fullName: string; email: string; phone?: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /auth/team/members': { body: Newcomer & { password: string }; reply: { member?: TeamMember } };
    'POST /auth/team/invite': { body: Newcomer; reply: { invite: Invitation } };
    /** `moduleAccess` replaces the member's list. */
    'PUT /auth/team/members/:userId': {
      body:
        | (MemberAccess & { fullName: string; phone: string })
        | (OfTenant & { manufacturingRoles: string[] })
        | (OfTenant & MemberAccess & { role: string });
    };
    'DELETE /auth/team/members/:userId': {};
  }
}
