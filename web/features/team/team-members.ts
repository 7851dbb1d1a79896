import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { rowsOf } from '#core/list-reply.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import type { Option } from '#ui/form/options.ts';

type MembersReply = TeamMember[] | Partial<Record<'members' | 'users' | 'items' | 'team', TeamMember[]>>;

/** Everyone who signs in to the company: one read, shared by the whole page. */
export const teamMembers = createResource<TeamMember[]>(async () =>
  mapResult(await tenantApi.get<MembersReply>('/auth/team/members'), (reply) =>
    rowsOf(reply, 'members', 'users', 'items', 'team'),
  ),
);

/** For a picker of people. */
export function memberOption(member: TeamMember): Option {
  return { value: member.userId, label: memberDisplayName(member), sub: member.email };
}
