/*
 * Lets a referrer sign in or create an account, on two tabs of one public page. Both forms end in
 * the same step: the token and the profile are stored, and the browser moves on to the dashboard.
 * Each form maps the server's error codes to its own wording. The email is tidied in the same way
 * for both, so an account is looked up under the form in which it was registered.
 */
import { useSignal } from '@preact/signals';
import type { ReferrerSignIn } from '#contract/referrals/referral-requests.ts';
import type { BodyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { askOnce } from '#core/saves/save.ts';
import { writeStoredJson } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { createSignUpSave } from '#features/sign-in/sign-up-save.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { WORDS, word } from '#ui/common-words.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { BRAND, PROFILE_KEY, referralData, session } from './referrer-session.ts';

const signIn = word('Sign in', 'Ingia');
const signUp = word('Create account', 'Fungua akaunti');
/**
 * A function, so that the labels are worded at render time; both password fields spread its
 * result.
 */
const passwordLook = () => ({
  label: lang('Password', 'Nenosiri'),
  toggleLabels: { show: lang('Show password', 'Onyesha nenosiri'), hide: lang('Hide password', 'Ficha nenosiri') },
});
/**
 * Spaces around the address and capital letters make no difference. Passwords don't pass through
 * here or any other tidying, as a space or a capital may belong to them.
 */
const plainEmail = (typed: string) => typed.trim().toLowerCase();
/**
 * Builds the failure wording of a form: a sentence for each known error code, a fallback for the
 * rest and one for a server that can't be reached.
 */
const worded = (fallback: string, codes: Record<string, string>) => ({
  fallback,
  codes,
  order: [],
  unreachable: lang('Network error.', 'Tatizo la mtandao.'),
});

/**
 * The token has to be stored before the page changes, because the dashboard is a separate page
 * that finds the session in storage. A reply without a token stores nothing, and one without a
 * profile stores an empty object. Moving with replace keeps the filled-in form out of the browser
 * history, so Back doesn't return to it.
 */
function enter({ token, referrer = {} }: ReferrerSignIn): void {
  if (token) {
    session.keep(token);
    writeStoredJson(PROFILE_KEY, referrer);
  }
  void leaveUnasked(() => location.replace('/referrals/dashboard/'));
}

function SignIn() {
  const form = useForm({
    initial: { email: '', password: '' },
    submit: ({ email, password }) =>
      askOnce(() => referralData.call('POST /referrals/auth/login', { body: { email: plainEmail(email), password } })),
    failure: worded(lang('Login failed. Please try again.', 'Imeshindikana kuingia. Jaribu tena.'), {
      invalid_credentials: lang('Invalid email or password.', 'Barua pepe au nenosiri si sahihi.'),
    }),
    onSaved: enter,
  });
  return (
    <Form
      form={form}
      columns={1}
      footer={
        <SubmitButton of={form} busyLabel={lang('Logging in…', 'Inaingia…')}>
          {signIn()}
        </SubmitButton>
      }
    >
      <TextField label={WORDS.email()} type="email" autoComplete="username" field={form.fields.email} required />
      <PasswordField {...passwordLook()} autoComplete="current-password" field={form.fields.password} required />
    </Form>
  );
}

/**
 * Made once for the module and not inside SignUp, which is unmounted whenever the user changes to
 * the other tab. What it keeps between attempts thus outlives the form. The second function names
 * the email as the part of the body that it goes by.
 */
const register = createSignUpSave(
  (body: BodyOf<'POST /referrals/auth/register'>) => referralData.call('POST /referrals/auth/register', { body }),
  ({ email }) => [email],
);

function SignUp() {
  const form = useForm({
    initial: { fullName: '', email: '', phone: '', password: '' },
    async submit({ fullName, email, phone, password }) {
      // A phone number left blank becomes undefined and so drops out of the request, instead of
      // being sent as an empty text.
      const person = { fullName: fullName.trim(), email: plainEmail(email), phone: phone.trim() || undefined };
      const { result, warning } = await register({ ...person, password });
      // The warning is awaited before the result is returned, because a returned result leads to
      // enter, which leaves the page and would take the message with it.
      if (warning) await vxAlert(warning);
      return result;
    },
    failure: worded(lang('Could not create account.', 'Imeshindikana. Jaribu tena.'), {
      email_taken: lang('That email is already registered.', 'Barua pepe hii imeshatumika.'),
      weak_password: lang('Password is too weak (8+ characters).', 'Nenosiri ni dhaifu — herufi 8 au zaidi.'),
      invalid_email: lang('Invalid email address.', 'Barua pepe si sahihi.'),
      invalid_name: lang('Please enter your full name.', 'Tafadhali andika jina kamili.'),
    }),
    onSaved: enter,
  });
  const { fields } = form;
  return (
    <Form
      form={form}
      columns={1}
      footer={
        <SubmitButton of={form} busyLabel={lang('Creating…', 'Inafungua…')}>
          {signUp()}
        </SubmitButton>
      }
    >
      <TextField label={lang('Full name', 'Jina kamili')} autoComplete="name" field={fields.fullName} required />
      <TextField label={WORDS.email()} type="email" autoComplete="username" field={fields.email} required />
      <TextField label={lang('Phone (optional)', 'Simu (si lazima)')} type="tel" field={fields.phone} />
      <PasswordField {...passwordLook()} field={fields.password} required />
    </Form>
  );
}

export function Entrance() {
  // A link ending in ?tab=register opens the sign-up form, and any other value or none opens
  // sign-in. The address is only the starting point: later changes of tab live in the signal and
  // don't alter it.
  const tab = useSignal(new URLSearchParams(location.search).get('tab') === 'register' ? 'register' : 'login');
  const title = lang('Referral programme', 'Mpango wa kuleta wateja');
  return (
    <AuthFrame
      brand={BRAND}
      title={title}
      description={lang('Bring businesses to Vexla, and earn from it.', 'Lete biashara kwa Vexla, upate kipato.')}
      alternative={<a href="/referrals/terms/">{lang('Programme terms', 'Masharti ya mpango')}</a>}
    >
      <Tabs
        label={title}
        options={[
          { value: 'login', label: signIn() },
          { value: 'register', label: signUp() },
        ]}
        value={tab.value}
        onChange={(next) => (tab.value = next)}
      />
      {tab.value === 'login' ? <SignIn /> : <SignUp />}
    </AuthFrame>
  );
}
