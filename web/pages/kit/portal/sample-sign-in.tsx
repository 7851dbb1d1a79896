/*
 * Holds the portal's session and the form that fills it. A submitted code becomes a token in the
 * browser, without a request, and `onSaved` then gives that token to the session.
 */
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';

/**
 * Created once at module level, so everything that imports it shares one session.
 */
export const session = createPortalSession({ key: 'vexla-kit-portal', keptFor: 'device', handOver: 'token' });

export function SampleSignIn() {
  const form = useForm({
    initial: { code: '' },
    // Encoding keeps spaces and symbols out of the token: `A 1` becomes `sample-A%201`.
    submit: ({ code }) => succeed({ token: `sample-${encodeURIComponent(code)}` }),
    onSaved: ({ token }) => session.keep(token),
  });
  const title = lang('Sign in', 'Ingia');
  return (
    <AuthFrame title={title} description={lang('Any code opens this sample.', 'Msimbo wowote unafungua mfano huu.')}>
      <Form form={form} columns={1} footer={<SubmitButton of={form}>{title}</SubmitButton>}>
        <TextField label={lang('Code', 'Msimbo')} field={form.fields.code} required />
      </Form>
    </AuthFrame>
  );
}
