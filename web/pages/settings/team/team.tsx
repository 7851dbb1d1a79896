/*
 * Lays out the team page: a table of members, the actions on each row, buttons to add or invite
 * people, and the pending invitations below. It holds no state of its own; the rows come from the
 * shared teamMembers resource. Editing, sign-in emails, password reset, adding and inviting open
 * dialogs defined elsewhere, so this page mainly connects them to a member.
 */
import { AtSign, KeyRound, Pencil, Send, UserMinus, UserPlus } from 'lucide-preact';
import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openInviteModal } from './invitations/invite-dialog.tsx';
import { PendingInvitations } from './invitations/pending-invitations.tsx';
import { AppsCell, BranchesCell, RoleCell } from './member-cells.tsx';
import { openAddMemberModal, openEditMemberModal } from './member-dialogs.tsx';
import { removeMember } from './member-requests.ts';
import { openLoginEmailsModal } from './sign-in/login-emails-dialog.tsx';
import { openResetPasswordModal } from './sign-in/reset-password-dialog.tsx';

/**
 * Called with the member of a row, so each closure keeps that member as it was when the actions
 * were built. The three dialog actions discard their result with void, while removal returns its
 * own to the caller.
 */
function memberActions(member: TeamMember) {
  return [
    { label: WORDS.edit(), icon: Pencil, run: () => void openEditMemberModal(member) },
    {
      label: lang('Sign-in emails', 'Barua pepe za kuingia'),
      icon: AtSign,
      run: () => void openLoginEmailsModal(member),
    },
    {
      label: lang('Reset password', 'Weka upya nenosiri'),
      icon: KeyRound,
      run: () => void openResetPasswordModal(member),
    },
    { label: WORDS.remove(), icon: UserMinus, danger: true, run: () => removeMember(member) },
  ];
}

export function View() {
  // Asks for the same resource that the table below uses as its source. Both must name the same
  // one, or the table would not show what is refreshed here.
  useFresh(teamMembers);
  return (
    <Screen
      title={lang('Team', 'Timu')}
      description={lang(
        'Who signs in, and what each person may open.',
        'Nani anaingia, na kila mmoja anaweza kufungua nini.',
      )}
      mainAction={{
        label: lang('Add member', 'Ongeza mwanatimu'),
        icon: UserPlus,
        run: () => void openAddMemberModal(),
      }}
      moreActions={[{ label: lang('Invite', 'Alika'), icon: Send, run: () => void openInviteModal() }]}
    >
      <RecordList<TeamMember>
        id="team-members-table"
        label={lang('Team members', 'Wanatimu')}
        source={teamMembers}
        rowKey={(member) => member.userId}
        failed={lang('Could not load the team.', 'Imeshindwa kupakia timu.')}
        rowActions={memberActions}
        columns={[
          textColumn(lang('Member', 'Mwanatimu'), memberDisplayName, {
            strong: true,
            // The email stands under the display name and so tells apart two members with the same
            // name.
            detail: (member) => member.email,
          }),
          { header: lang('Role', 'Jukumu'), phone: 'status', cell: (member) => <RoleCell member={member} /> },
          { header: lang('Apps', 'Programu'), phone: 'double', cell: (member) => <AppsCell member={member} /> },
          { header: lang('Branches', 'Matawi'), cell: (member) => <BranchesCell member={member} /> },
        ]}
      />
      <PendingInvitations />
    </Screen>
  );
}
