/*
 * Shows an invitation's link in a dialog, where it can be copied or sent by SMS. `showInvitation`
 * opens the dialog with one invitation, and all that is shown derives from that, with no state
 * kept here. The field, the copy button and the SMS get the link from `invitationLink`, so the
 * three agree.
 */
import { Copy, MessageSquareText } from 'lucide-preact';
import type { Invitation } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { invitationLink, sendInviteSms } from './invitation-requests.ts';

/**
 * Sending by SMS is offered only when the invitation has a phone number, because `sendInviteSms`
 * doesn't check for one and would pass on an empty recipient. Copying the link stays possible
 * either way.
 */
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

export const showInvitation = (invite: Invitation) => openDialog(() => <InvitationReady invite={invite} />);
