import { memberDisplayName } from '#contract/team/team-member.ts';
import { actor, memberName } from '#core/session/session-store.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import type { Option } from '#ui/form/options/options.ts';

/** The id itself until the team has been read, or when it could not be. */
export function userName(userId = ''): string {
  const member = teamMembers.data?.find((listed) => listed.userId === userId);
  if (member) return memberDisplayName(member) || userId;
  return userId === actor.value?.userId ? memberName() : userId;
}

/** The signed-in member first, then their colleagues by name. */
export function receiverOptions(): Option[] {
  const ownId = actor.value?.userId ?? '';
  const colleagues = (teamMembers.data ?? [])
    .filter(({ userId }) => userId !== ownId)
    .map(memberOption)
    .toSorted((first, second) => first.label.localeCompare(second.label));
  return [{ value: ownId, label: userName(ownId) }, ...colleagues];
}
