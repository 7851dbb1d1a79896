/*
 * Lets someone join a team from an invitation link. The token in the address is first used to
 * preview the offer, which fills the company name in the title and the starting values of the
 * form. Accepting sends the same token with the full name and the chosen password, and the session
 * that comes back signs the person in. Both steps can meet an expired or used invitation, and both
 * word it through deadEnd.
 */
import type { InvitationOffer } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { serverData } from '#core/requests/server-data.ts';
import { navigateAfterAuth } from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { NewPasswordField } from '#features/new-password/new-password-field.tsx';
import { passwordProblem } from '#features/new-password/password-strength.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

/**
 * A missing parameter reads as null, so the fallback keeps the token a string for both requests.
 */
const token = new URLSearchParams(location.search).get('token') ?? '';

/** Read once: accepting it uses it up. */
const invitation = createResource(() => serverData.call('POST /auth/team/invite/preview', { body: { token } }));

/** Why the link leads nowhere, when trying again would not help. */
function deadEnd({ data }: Failure): string | undefined {
  if (data.error === 'invite_expired') {
    return lang('This invitation has expired. Ask for a new one.', 'Muda wa mwaliko huu umeisha. Omba mwingine.');
  }
  // Other failures give undefined, which tells the callers to treat them as ordinary errors that
  // may pass on a retry.
  if (data.error !== 'invite_not_found') return undefined;
  return lang('This invitation was withdrawn or has already been used.', 'Mwaliko huu umebatilishwa au umeshatumika.');
}

function AcceptForm({ offer }: { offer: InvitationOffer }) {
  const form = useForm({
    initial: { fullName: offer.fullName, password: '' },
    // Only the password is checked here; the name relies on its field being required.
    validate: ({ password }) => ({ password: passwordProblem(password) }),
    async submit(values) {
      // The email is shown in the form but is not among the values, so what is sent is the name,
      // the password and the token.
      const result = await serverData.call('POST /auth/team/invite/accept', { body: { ...values, token } });
      // A dead end becomes its own sentence; another failure is passed on unchanged for the form
      // to report.
      return result.ok ? result : (deadEnd(result) ?? result);
    },
    onSaved(session) {
      // The session is stored before navigating, so that the next page finds the user signed in.
      saveAuth(session);
      void navigateAfterAuth();
    },
    readWarning: vxAlert,
  });
  const accept = (
    <SubmitButton of={form} size="large" fullWidth>
      {lang('Accept invitation', 'Kubali mwaliko')}
    </SubmitButton>
  );
  return (
    <Form form={form} columns={1} footer={accept}>
      <TextField readOnly value={offer.email} label={WORDS.email()} autoComplete="username" />
      <TextField required field={form.fields.fullName} label={lang('Full name', 'Jina kamili')} autoComplete="name" />
      <NewPasswordField field={form.fields.password} label={lang('Choose a password', 'Chagua nenosiri')} />
    </Form>
  );
}

export function InvitePage() {
  const state = invitation.state.value;
  // False or undefined unless the preview failed for good. Loading, success and passing failures
  // are therefore left to Loaded, and only a dead end replaces it with the notice.
  const problem = state.status === 'failed' && deadEnd(state.failure);
  // Not known until the preview succeeds, so the title starts with the general wording.
  const company = invitation.data?.companyName;
  return (
    <AuthFrame
      title={company ? lang(`Join ${company}`, `Jiunge na ${company}`) : lang('Join your team', 'Jiunge na timu yako')}
      alternative={<a href={pageAddress('/app-login/')}>{lang('Already a member? Sign in', 'Umeshajiunga? Ingia')}</a>}
    >
      {problem ? (
        <Notice tone="danger">{problem}</Notice>
      ) : (
        <Loaded resource={invitation}>{(offer) => <AcceptForm offer={offer} />}</Loaded>
      )}
    </AuthFrame>
  );
}
