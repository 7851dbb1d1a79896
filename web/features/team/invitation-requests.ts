/*
 * Builds the link of an invitation, sends it by SMS, and revokes it. A first SMS and a reminder
 * share `sendSms`, so their text differs only in its opening. `runRequest` is handed the call
 * together with the words for each outcome, and so the functions here don't read the reply
 * themselves.
 */
import type { Invitation } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { companyData } from '#core/session/company-data.ts';
import { companyName } from '#core/session/session-store.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';

export const pendingInvitations = serverData.list('GET /auth/team/invites', 'invites');

/**
 * The token is encoded so that a character such as `+`, `&` or `#` in it stays part of the
 * parameter and doesn't cut it short or change it.
 */
export function invitationLink({ token }: Invitation): string {
  return `${publicOrigin()}/invite/?token=${encodeURIComponent(token)}`;
}

/**
 * Callers see to it that there is a phone number, as a missing one becomes an empty recipient
 * here. `opening` is put before the text as it stands, so it must bring its own space at the end,
 * as "Reminder: " does.
 */
function sendSms(invite: Invitation, opening = '') {
  const invitation = lang(
    `You've been invited to join ${companyName()} on Vexla. Click to accept: `,
    `Umealikwa kujiunga na ${companyName()} kwenye Vexla. Bofya kukubali: `,
  );
  return companyData.call('POST /messaging/bulk-sms/send', {
    body: {
      recipientPhoneNumber: invite.phone ?? '',
      message: opening + invitation + invitationLink(invite),
      senderId: 'VEXLA',
    },
  });
}

export function sendInviteSms(invite: Invitation) {
  return runRequest({
    request: () => sendSms(invite),
    success: lang(`SMS invite sent to ${invite.phone}.`, `Mwaliko wa SMS umetumwa kwa ${invite.phone}.`),
    failure: {
      fallback: lang(
        'Failed to send SMS. You can share the link manually.',
        'Imeshindwa kutuma SMS. Unaweza kumtumia kiungo mwenyewe.',
      ),
      unreachable: lang('Network error sending SMS.', 'Hitilafu ya mtandao katika kutuma SMS.'),
    },
  });
}

/**
 * Both checks come before the request: an invitation without a phone number, or one past its time,
 * gives an error toast and no SMS is sent.
 */
export async function resendInvite(invite: Invitation): Promise<void> {
  if (!invite.phone) {
    const noPhone = lang(
      'No phone number on this invite. Share the link manually.',
      'Mwaliko huu hauna namba ya simu. Mtumie kiungo mwenyewe.',
    );
    return toast(noPhone, 'error');
  }
  // Both sides are milliseconds since 1970. An expiry that cannot be parsed gives NaN, which is
  // never less than the present, so it doesn't count as expired.
  if (Date.parse(invite.expiresAt) < Date.now()) {
    const expired = lang('This invitation has expired. Send a new one.', 'Muda wa mwaliko huu umeisha. Tuma mwingine.');
    return toast(expired, 'error');
  }
  await runRequest({
    request: () => sendSms(invite, lang('Reminder: ', 'Kikumbusho: ')),
    success: lang('Invite SMS resent.', 'SMS ya mwaliko imetumwa tena.'),
    failure: lang('Failed to resend SMS.', 'Imeshindwa kutuma SMS tena.'),
  });
}

export function revokeInvite({ token }: Invitation) {
  return runRequest({
    confirm: lang('Revoke this invite?', 'Batilisha mwaliko huu?'),
    // The token alone tells which invitation is meant. It goes in the body as it is, without the
    // encoding that the link needs.
    request: () => serverData.call('POST /auth/team/invite/revoke', { body: { token } }),
    success: lang('Invite revoked.', 'Mwaliko umebatilishwa.'),
    failure: lang('Failed to revoke invite.', 'Imeshindwa kubatilisha mwaliko.'),
  });
}
