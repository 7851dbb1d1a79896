/*
 * Opens the dialog that resets a member's password, in one of two ways decided by the password
 * field. A filled field sets that password directly; an empty one asks first and then has a
 * set-password link emailed. The same test on the password is repeated in validation, sending, the
 * success message and the sign-out afterwards, so these places have to change together.
 */
import type { BodyOf } from '#contract/requests.ts';
import { generateMemberPassword } from '#contract/team/member-password.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { actor } from '#core/session/session-store.ts';
import { forgetSession, goToSignIn } from '#core/session/sign-out.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { shortPasswordError } from '../member-requests.ts';

/**
 * Kept as a constant so that typeof can derive the body type from the same route that the call
 * uses.
 */
const SET_PASSWORD = 'POST /auth/team/members/:userId/set-password';

/**
 * Answers the server's reply, or undefined when the question about emailing a link is declined and
 * nothing has been sent.
 */
async function resetPassword(member: TeamMember, password: string) {
  const send = (body: BodyOf<typeof SET_PASSWORD>) => serverData.call(SET_PASSWORD, { params: member, body });
  if (password) return send({ mode: 'set', password });
  const question = lang(
    'No password set. Email a set-password link to this member instead?',
    'Hujaweka nenosiri. Mtumie mwanatimu huyu kiungo cha kuweka nenosiri badala yake?',
  );
  return (await vxConfirm(question)) ? send({ mode: 'link' }) : undefined;
}

export function openResetPasswordModal(member: TeamMember) {
  const isOwn = member.userId === actor.value?.userId;
  return openFormDialog({
    title: lang('Reset password', 'Weka upya nenosiri'),
    description: dotted(member.fullName, member.email),
    size: 'small',
    submitLabel: lang('Reset password', 'Weka upya nenosiri'),
    busyLabel: lang('Resetting…', 'Inaweka upya…'),
    initial: { password: '' },
    // An empty password is let through unchecked, because it selects the link. Requiring one here
    // would cut off that way.
    validate: ({ password }) => ({ password: password && shortPasswordError(password) }),
    submit: ({ password }) => resetPassword(member, password),
    failure: lang('Could not reset the password.', 'Imeshindwa kuweka upya nenosiri.'),
    success: (_reply, { password }) =>
      password
        ? lang(
            'Password updated. Give it to them directly — it was not emailed.',
            'Nenosiri limebadilishwa. Mpe moja kwa moja — halijatumwa kwa barua pepe.',
          )
        : lang('A set-password link was emailed to them.', 'Ametumiwa kiungo cha kuweka nenosiri kwa barua pepe.'),
    onSaved(_reply, { password }) {
      // Applies to one's own account when a password was actually set; an emailed link leaves the
      // session as it is. The session is forgotten before the sign-in page opens, and void marks
      // that the form does not wait for this.
      if (isOwn && password) void forgetSession().then(() => goToSignIn());
    },
    // Generate fills the field and sends nothing, so the new password can be read and copied
    // before the form is submitted.
    body: ({ fields, set }) => (
      <>
        <TextField
          field={fields.password}
          label={lang('New password', 'Nenosiri jipya')}
          hint={lang('Leave it empty to email a link instead.', 'Acha wazi ili kutuma kiungo kwa barua pepe.')}
          labelAction={
            <Button variant="link" size="small" onClick={() => set({ password: generateMemberPassword() })}>
              {lang('Generate', 'Tengeneza')}
            </Button>
          }
        />
        <Notice tone="warning">
          {isOwn
            ? lang(
                'This is your own account — you will be signed out here and will need to sign in again with the new password.',
                'Hii ni akaunti yako — utatolewa hapa na itabidi uingie tena kwa nenosiri jipya.',
              )
            : lang(
                'They will be signed out on every device and must sign in again.',
                'Atatolewa kwenye kila kifaa na itabidi aingie tena.',
              )}
        </Notice>
      </>
    ),
  });
}
