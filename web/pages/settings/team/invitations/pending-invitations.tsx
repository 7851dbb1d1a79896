/*
 * Lists the entries of pendingInvitations in a table, with actions to copy the link, resend it by
 * SMS or revoke it. Each action hands the row's invitation to a function from invitation-requests,
 * or to copyText by way of its link.
 */
import { Ban, Copy, MessageSquareText } from 'lucide-preact';
import type { Invitation } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { invitationLink, pendingInvitations, resendInvite, revokeInvite } from '#features/team/invitation-requests.ts';
import { roleCatalogs } from '#features/team/role-catalogs.ts';
import { copyText } from '#ui/actions/copy-text.ts';
import { badgeColumn, dateColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { TitledList } from '../../frame/titled-list.tsx';
import { describeRole } from '../roles/team-roles.ts';

export function PendingInvitations() {
  // Only a loaded, empty list hides the table. While data is undefined the comparison is false, so
  // TitledList is still drawn and can show its failure text.
  if (pendingInvitations.data?.length === 0) return null;
  return (
    <TitledList<Invitation>
      id="invites-table"
      title={lang('Pending invitations', 'Mialiko inayosubiri')}
      source={pendingInvitations}
      rowKey={(invite) => invite.token}
      failed={lang('Could not load the invitations.', 'Imeshindwa kupakia mialiko.')}
      columns={[
        textColumn(lang('Invited', 'Aliyealikwa'), (invite) => invite.fullName, {
          strong: true,
          detail: (invite) => invite.email,
        }),
        phoneColumn((invite) => invite.phone),
        badgeColumn(lang('Role', 'Jukumu'), (invite) => describeRole(invite.role, roleCatalogs.data)),
        dateColumn(lang('Expires', 'Unaisha'), (invite) => invite.expiresAt, {
          // An expired invitation keeps its row and its date turns red. A later date gives false,
          // which means no tone.
          tone: (invite) => Date.parse(invite.expiresAt) < Date.now() && 'danger',
        }),
      ]}
      rowActions={(invite) => [
        { label: lang('Copy link', 'Nakili kiungo'), icon: Copy, run: () => copyText(invitationLink(invite)) },
        { label: lang('Resend by SMS', 'Tuma tena kwa SMS'), icon: MessageSquareText, run: () => resendInvite(invite) },
        { label: lang('Revoke', 'Batilisha'), icon: Ban, danger: true, run: () => revokeInvite(invite) },
      ]}
    />
  );
}
