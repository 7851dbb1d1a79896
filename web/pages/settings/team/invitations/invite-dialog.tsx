import { Copy, MessageSquareText } from 'lucide-preact';
import type { Invitation } from '#contract/team/team-member.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { Button } from '#ui/button.tsx';
import { copyText } from '#ui/copy-text.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { memberErrors, MemberFields, memberRequest, memberValuesOf } from '../access/member-fields.tsx';
import { invitationLink, pendingInvitations, sendInviteSms } from './invitation-requests.ts';

function InvitationReady({ invite }: { invite: Invitation }) {
  const lastDay = formatCalendarDate(invite.expiresAt);
  return (
    <Dialog
      title={lang('Invitation ready', 'Mwaliko uko tayari')}
      description={lang(
        `Share this link with ${invite.fullName}. It works once, until ${lastDay}.`,
        `Mtumie ${invite.fullName} kiungo hiki. Kinatumika mara moja, hadi ${lastDay}.`,
      )}
      footer={
        <>
          <CancelButton>{lang('Done', 'Nimemaliza')}</CancelButton>
          {invite.phone && (
            <Button
              icon={MessageSquareText}
              busyLabel={lang('Sending SMS...', 'Inatuma SMS...')}
              onClick={() => sendInviteSms(invite)}
            >
              {lang('Send via SMS', 'Tuma kwa SMS')}
            </Button>
          )}
          <Button variant="primary" icon={Copy} onClick={() => copyText(invitationLink(invite))}>
            {lang('Copy link', 'Nakili kiungo')}
          </Button>
        </>
      }
    >
      <TextField readOnly value={invitationLink(invite)} label={lang('Invitation link', 'Kiungo cha mwaliko')} />
    </Dialog>
  );
}

export async function openInviteModal(): Promise<void> {
  const created = await openFormDialog({
    title: lang('Invite a team member', 'Alika mwanatimu'),
    description: lang(
      'They accept from a link and choose their own password.',
      'Atakubali kupitia kiungo na kuchagua nywila yake.',
    ),
    size: 'large',
    submitLabel: lang('Create invitation', 'Tengeneza mwaliko'),
    initial: memberValuesOf(),
    validate: memberErrors,
    submit: (values) => api.post<{ invite: Invitation }>('/auth/team/invite', memberRequest(values)),
    failure: lang('Failed to create the invitation.', 'Imeshindwa kutengeneza mwaliko.'),
    body: (form) => <MemberFields form={form} />,
  });
  if (!created) return;
  pendingInvitations.invalidate();
  await openDialog(() => <InvitationReady invite={created.invite} />);
}
