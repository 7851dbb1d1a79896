import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { runRequest } from '#ui/run-request.ts';

export const MEMBERS_PATH = '/auth/team/members';

/** The path of one member, or of something of theirs. */
export const memberPath = (...segments: string[]) => [MEMBERS_PATH, ...segments.map(encodeURIComponent)].join('/');

export const shortPasswordError = (password: string) =>
  password.length < SHORTEST_PASSWORD &&
  lang('Password must be at least 8 characters.', 'Nywila iwe na angalau herufi 8.');

export function removeMember({ userId, fullName, email }: TeamMember): Promise<boolean> {
  const name = fullName || email;
  return runRequest({
    confirm: {
      danger: true,
      okText: WORDS.remove(),
      message: lang(
        `Remove ${name} from the team? They will lose access immediately.`,
        `Umwondoe ${name} kwenye timu? Atapoteza ruhusa mara moja.`,
      ),
    },
    request: () => api.delete(memberPath(userId)),
    success: lang('Member removed.', 'Mwanatimu ameondolewa.'),
    failure: lang('Failed to remove member.', 'Imeshindwa kumwondoa mwanatimu.'),
    reload: teamMembers,
  });
}
