import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readAfresh } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import type { Option } from '#ui/form/options/options.ts';

/** Everyone who signs in to the company: one read, shared by the whole page. */
export const teamMembers = follow(
  createResource(async () =>
    mapResult(await companyData.call('GET /auth/team/members'), (reply) =>
      rowsOf(reply, 'members', 'users', 'items', 'team'),
    ),
  ),
  '/auth/team/members',
);

/** The member as they stand now, whose access somebody else may have changed. */
export async function readMember(userId: string): Promise<Result<TeamMember>> {
  const all = await readAfresh(() => teamMembers.reload({ quietly: true }));
  if (!all.ok) return all;
  const member = all.data.find((one) => one.userId === userId);
  return member ? succeed(member) : { ok: false, status: 404, data: {} };
}

/** For a picker of people. */
export function memberOption(member: TeamMember): Option {
  return { value: member.userId, label: memberDisplayName(member), sub: member.email };
}
