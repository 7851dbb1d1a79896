/*
 * Provides the length check for a member's password and the confirmed removal of a member.
 */
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { messageOr } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';

/**
 * Gives false when the password is long enough, so the result can go straight into a form's
 * errors. The texts spell out 8 and must change along with SHORTEST_PASSWORD.
 */
export const shortPasswordError = (password: string) =>
  password.length < SHORTEST_PASSWORD &&
  lang('Password must be at least 8 characters.', 'Nenosiri liwe na angalau herufi 8.');

export function removeMember(member: TeamMember): Promise<boolean> {
  // An empty name falls back to the email too, so the question still says who is meant.
  const name = member.fullName || member.email;
  return runRequest({
    confirm: {
      danger: true,
      okText: WORDS.remove(),
      message: lang(
        `Remove ${name} from the team? They will lose access immediately.`,
        `Ondoa ${name} kwenye timu? Atapoteza ruhusa mara moja.`,
      ),
    },
    // Wrapped in a function, so building these options sends nothing; runRequest makes the call.
    request: () => serverData.call('DELETE /auth/team/members/:userId', { params: member }),
    success: lang('Member removed.', 'Mwanatimu ameondolewa.'),
    failure: messageOr(lang('Failed to remove member.', 'Imeshindwa kumwondoa mwanatimu.')),
  });
}
