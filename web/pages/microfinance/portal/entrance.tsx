/*
 * Draws the borrower's way into the portal: the sign-up view or the sign-in form, as `isSigningUp`
 * says. A login reply goes to `applyLoginResult`, which stores the lenders it offers and opens the
 * session if it brings a token. Stored lenders appear as buttons under the form, and choosing one
 * goes on through `switchProvider`.
 */
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { askOnce } from '#core/saves/save.ts';
import { borrowerData, reasonOr } from '#features/microfinance/borrower/borrower-data.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import {
  applyLoginResult,
  forgetLenders,
  isSigningUp,
  lenderChoice,
  lenders,
  PORTAL_BRAND,
  providerLabel,
  signUpLink,
  switchProvider,
} from './borrower-session.ts';

/**
 * The import sits in a function, so the sign-up code is fetched when the view is loaded and not
 * with this page.
 */
const loadSignUp = () => import('./sign-up.tsx');

function signIn({ phone, password }: { phone: string; password: string }) {
  // Cleared before the request, so a failed login does not leave the lenders of an earlier one on
  // offer.
  forgetLenders();
  // The password goes as typed, while spaces around the phone number are cut. The lender comes
  // from the alias in the address, or else from the last session that was opened.
  const body = { phone: phone.trim(), password, ...lenderChoice() };
  return askOnce(() => borrowerData.call('POST /mf/client-portal/login', { body }));
}

function LenderCards() {
  if (lenders.value.length === 0) return null;
  return (
    <Stack id="provider-select" gap="small">
      <strong role="status">{lang('Choose your MFI provider', 'Chagua taasisi yako ya MFI')}</strong>
      {lenders.value.map((lender) => (
        <Button key={lender.tenantId} onClick={() => switchProvider(lender.tenantId)}>
          {dotted(providerLabel(lender), lender.clientName, lender.status && statusLook(lender.status).label)}
        </Button>
      ))}
    </Stack>
  );
}

function SignIn() {
  // Serves both as the general fallback and as the text for a 401.
  const failed = lang('Login failed', 'Imeshindikana kuingia');
  const form = useForm({
    initial: { phone: '', password: '' },
    validate: ({ phone, password }) =>
      (!phone.trim() || !password) && lang('Please enter phone and password', 'Tafadhali andika simu na nenosiri'),
    submit: signIn,
    onSaved: applyLoginResult,
    failure: { ...reasonOr(failed), codes: { 401: failed } },
  });
  // The dialog's code is fetched on the click, and the phone number typed so far is handed over.
  // If `forDialog` gives nothing, nothing opens.
  const resetPassword = async () =>
    void (await forDialog(import('./password-reset.tsx')))?.openForgotPassword(form.values.phone.trim());
  return (
    <AuthFrame
      brand={PORTAL_BRAND}
      title={lang('Borrower portal', 'Portal ya mkopaji')}
      description={lang(
        'See your loans, pay and apply, with the phone number that your lender has.',
        'Angalia mikopo yako, lipa na uombe, kwa namba ya simu uliyosajili.',
      )}
      alternative={
        signUpLink && (
          <Button variant="link" onClick={() => (isSigningUp.value = true)}>
            {lang('New here? Create an account', 'Mgeni? Fungua akaunti')}
          </Button>
        )
      }
    >
      <Form
        form={form}
        columns={1}
        messageId="login-error"
        footer={
          <SubmitButton of={form} id="login-btn">
            {lang('Sign In', 'Ingia')}
          </SubmitButton>
        }
      >
        <TextField
          id="login-phone"
          label={WORDS.phone()}
          type="tel"
          autoComplete="username"
          placeholder="0712 345 678"
          field={form.fields.phone}
        />
        <PasswordField
          id="login-password"
          label={lang('Password', 'Nenosiri')}
          autoComplete="current-password"
          field={form.fields.password}
          labelAction={
            <Button variant="link" size="small" onClick={resetPassword}>
              {lang('Forgot password?', 'Umesahau nenosiri?')}
            </Button>
          }
        />
      </Form>
      <LenderCards />
    </AuthFrame>
  );
}

export function Entrance() {
  // The signal starts true on a registration link and is read during render, so the button in the
  // sign-in form switches views without a page load.
  return isSigningUp.value ? <LazyView load={loadSignUp} /> : <SignIn />;
}
