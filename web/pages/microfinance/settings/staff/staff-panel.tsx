/*
 * Lists the team members with role, branch, approval limit and status, and opens the dialogs for
 * adding, editing and removing them. The rows come from `teamMembers`, while branch, limit and
 * status are looked up through `profileOf` for each row. The panel takes no settings and does no
 * reloading itself; the dialogs invalidate the list.
 */
import { UserPlus } from 'lucide-preact';
import { memberDisplayName, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { branchName } from '../../names.ts';
import { createUser, openEditMfUser, removeMfUser } from './staff-dialogs.tsx';
import { profileOf, roleLabel, roleOf, staffStatuses } from './staff-profile.ts';

/**
 * An approval limit of 0 is passed as null, because 0 means that the lending policy decides and is
 * no amount. The signed-in user's own row gets no remove action, so people cannot delete their own
 * account from this list.
 */
export function StaffPanel() {
  return (
    <RecordList<TeamMember>
      source={teamMembers}
      rowKey={({ userId }) => userId}
      moreActions={() => [{ label: lang('Add user', 'Ongeza mtumiaji'), icon: UserPlus, run: () => void createUser() }]}
      columns={[
        textColumn<TeamMember>(WORDS.name(), memberDisplayName, { strong: true, detail: (member) => member.email }),
        textColumn(lang('Role', 'Jukumu'), (member) => roleLabel(roleOf(member))),
        textColumn(WORDS.branch(), (member) => branchName(profileOf(member).branchId)),
        amountColumn(
          lang('Approval limit', 'Kikomo cha kuidhinisha'),
          (member) => profileOf(member).approvalLimit || null,
        ),
        badgeColumn(WORDS.status(), (member) => staffStatuses.look(profileOf(member).status)),
      ]}
      rowActions={(member) => [
        { label: WORDS.edit(), run: () => void openEditMfUser(member) },
        member.userId !== actingUserId() && { label: WORDS.remove(), danger: true, run: () => removeMfUser(member) },
      ]}
    />
  );
}
