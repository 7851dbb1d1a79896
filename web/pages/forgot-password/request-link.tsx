/*
 * Asks for an e-mail address, requests a reset link for it and then confirms. `RequestLink`
 * switches between the two views by the `sentTo` signal: empty shows the form, an address shows
 * the confirmation. The form reports the address only after the server has accepted the request,
 * and the button on the confirmation clears the signal to start again.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { maskEmail } from '#contract/auth/sign-in.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { askOnce } from '#core/saves/save.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { BackToSignIn } from './back-to-sign-in.tsx';

/**
 * Gives back the successful reply, or else a sentence that says what went wrong. An empty address
 * is answered here without a request. The caller trims it first, so one made of spaces counts as
 * empty too.
 */
async function submitForgotPassword(email: string) {
  if (!email) return lang('Please enter your email.', 'Tafadhali ingiza barua pepe yako.');
  const unreachable = lang(
    'Network error. Please check your connection.',
    'Tatizo la mtandao. Tafadhali angalia muunganisho wako.',
  );
  const fallback = lang('Something went wrong. Try again.', 'Kuna tatizo. Jaribu tena.');

  // A corrected address gets a link of its own, whatever became of the first.
  const result = await askOnce(() => serverData.call('POST /auth/forgot-password', { body: { email } }));
  if (result.ok) return result;
  // No answer at all gets advice about the connection; for a refusal, `fallback` is the general
  // sentence handed to `failureText`.
  return isNetworkFailure(result) ? unreachable : failureText(result, fallback);
}

function RequestForm({ onSent }: { onSent: (email: string) => void }) {
  const field = useRef<HTMLInputElement>(null);
  const form = useForm({
    initial: { email: '' },
    // The form keeps the text as typed, so it is trimmed here and again in `onSaved`. That way the
    // confirmation shows the same address that was sent.
    submit: ({ email }) => submitForgotPassword(email.trim()),
    onSaved: (_reply, { email }) => onSent(email.trim()),
  });
  // Runs once after the form appears, when the ref points to the input. Coming back through "Try
  // another address" builds the form anew, so the field is empty and takes the focus again.
  useEffect(() => field.current?.focus(), []);

  const submitButton = (
    <SubmitButton id="submitBtn" of={form} size="large" fullWidth busyLabel={lang('Sending...', 'Inatuma...')}>
      {lang('Send Reset Link', 'Tuma Kiungo cha Kubadilisha')}
    </SubmitButton>
  );
  return (
    <Form id="formState" messageId="formError" form={form} columns={1} footer={submitButton}>
      <TextField
        id="email"
        type="email"
        field={form.fields.email}
        inputRef={field}
        label={lang('Email address', 'Barua pepe')}
        autoComplete="email"
      />
    </Form>
  );
}

export function RequestLink() {
  // Lives outside `RequestForm` because it has to outlast it: the form is gone once the
  // confirmation shows.
  const sentTo = useSignal('');

  if (!sentTo.value) {
    return (
      <AuthFrame
        title={lang('Forgot your password?', 'Umesahau nenosiri?')}
        description={lang(
          'We will email you a link for choosing a new one.',
          'Tutakutumia kiungo cha kuchagua nenosiri jipya kwa barua pepe.',
        )}
        alternative={<BackToSignIn />}
      >
        <RequestForm onSent={(email) => (sentTo.value = email)} />
      </AuthFrame>
    );
  }

  // The wording is conditional because the reply is not used to say whether the address has an
  // account. The address is shown masked, yet with enough context for its owner to notice a typing
  // mistake.
  return (
    <AuthFrame title={lang('Check your email', 'Angalia barua pepe yako')} alternative={<BackToSignIn />}>
      <Stack id="successState">
        <Notice tone="success">
          {lang(
            'If it has an account, a reset link is on its way to ',
            'Ikiwa ina akaunti, kiungo cha kubadilisha kimetumwa kwa ',
          )}
          <strong id={lang('maskedEmail', 'maskedEmailSw')}>{maskEmail(sentTo.value)}</strong>.
        </Notice>
        <Button size="large" onClick={() => (sentTo.value = '')}>
          {lang('Try another address', 'Jaribu anwani nyingine')}
        </Button>
      </Stack>
    </AuthFrame>
  );
}
