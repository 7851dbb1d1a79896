/*
 * Lets someone who followed a reset link set a new password. The token comes from the address's
 * fragment and is sent along with the password. Once `changed` holds a text, a success notice
 * takes the place of the form. If the form reports a problem instead, the link below it offers a
 * new reset link in place of the way back to signing in.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { NewPasswordField } from '#features/new-password/new-password-field.tsx';
import { passwordProblem } from '#features/new-password/password-strength.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { BackToSignIn } from './back-to-sign-in.tsx';

/**
 * Reads the part after `#`, which browsers do not send to the server: `#token=abc` gives "abc".
 * Gives null when there is no token.
 */
export function resetToken(): string | null {
  return new URLSearchParams(location.hash.slice(1)).get('token');
}

/** Where the e-mailed link leads. */
export function ChoosePassword() {
  // Serves as both flag and text: empty keeps the form on screen, anything else replaces it.
  const changed = useSignal('');
  const form = useForm({
    initial: { password: '' },
    // Checked before sending, by the rule in `passwordProblem`, so a password it objects to does
    // not use up the link.
    validate: ({ password }) => ({ password: passwordProblem(password) }),
    submit: ({ password }) =>
      serverData.call('POST /auth/reset-password', { body: { token: resetToken() ?? '', password } }),
    // A link changes the password once. Its reply may have been lost, and another one typed since.
    readWarning: async () =>
      void (changed.value = lang(
        'Your password has been changed. The one that you typed first counts.',
        'Nenosiri lako limebadilishwa. Linalotumika ni lile uliloandika kwanza.',
      )),
    // `||=` keeps a text that `readWarning` has already set. A plain assignment would hide that
    // the password typed first is the one that counts.
    onSaved: () => (changed.value ||= lang('Your password has been changed.', 'Nenosiri lako limebadilishwa.')),
    failure: {
      codes: {
        invalid_token: lang('This link has expired. Ask for a new one.', 'Muda wa kiungo hiki umeisha. Omba kingine.'),
      },
    },
  });

  // Offered for any message the form shows, not only for an expired link.
  const askAgain = <a href={pageAddress('/forgot-password/')}>{lang('Ask for a new link', 'Omba kiungo kipya')}</a>;
  return (
    <AuthFrame
      title={lang('Choose a new password', 'Chagua nenosiri jipya')}
      alternative={form.message.value ? askAgain : <BackToSignIn />}
    >
      {changed.value ? (
        <Notice tone="success">{changed.value}</Notice>
      ) : (
        <Form form={form} columns={1} footer={<SubmitButton of={form} size="large" fullWidth />}>
          <NewPasswordField field={form.fields.password} label={lang('New password', 'Nenosiri jipya')} />
        </Form>
      )}
    </AuthFrame>
  );
}
