/*
 * Registers a new borrower through a wizard whose steps share one form. Each forward step submits
 * that form: the earlier ones only move on, and the last opens the account. What is typed is
 * copied into a kept signal, without the passwords, and read back when the wizard is built again.
 * After a successful registration the draft is emptied and the login result goes to
 * `applyLoginResult`. `View` puts the lender's name around the wizard, or replaces it with a
 * notice when the registration link is refused.
 */
import { signal, useSignal, useSignalEffect } from '@preact/signals';
import type { PortalLoginResult } from '#contract/microfinance/portal/borrower-portal.ts';
import type { BodyOf } from '#contract/requests.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { borrowerData, reasonOr } from '#features/microfinance/borrower/borrower-data.ts';
import {
  borrowerKyc,
  BorrowerKycFields,
  borrowerKycInput,
  BureauConsent,
} from '#features/microfinance/borrower/borrower-kyc.tsx';
import { shortPasswordProblem } from '#features/microfinance/borrower/password-rule.ts';
import { deadEmail, kycInput } from '#features/microfinance/kyc/kyc-values.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { addToToast, toast } from '#ui/feedback/toast.tsx';
import type { Fields } from '#ui/form/field.ts';
import { createTypedSave } from '#ui/form/form-save.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormErrors, useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { applyLoginResult, isSigningUp, PORTAL_BRAND, signUpLink } from './borrower-session.ts';

/**
 * The keys do double duty: all but `account` are also handed to `BorrowerKycFields` as the name of
 * the part to show. Renaming one here means renaming it there.
 */
const steps = vocabulary({
  person: ['You', 'Wewe'],
  contact: ['Contact', 'Mawasiliano'],
  work: ['Work', 'Kazi'],
  kin: ['Kin', 'Ndugu'],
  account: ['Account', 'Akaunti'],
});

/**
 * The blank form. It is both the starting value of the draft and what the draft is set back to
 * after registration, so it must not be changed in place.
 */
const NEWCOMER = { ...borrowerKyc(), password: '', confirmation: '', privacyConsent: false };

type Values = typeof NEWCOMER;

/** Kept for whoever leaves the page and comes back, but for the password. */
const typed = signal(NEWCOMER);
keepSignals('borrower-sign-up', { typed });

/**
 * A false entry means that the field has no error. The passwords are compared exactly, without
 * trimming, so a trailing space in one of them counts as a difference.
 */
function accountErrors({ password, confirmation, privacyConsent }: Values): FormErrors<Values> {
  return {
    password: shortPasswordProblem(password),
    confirmation: confirmation !== password && lang('Passwords do not match', 'Nenosiri halifanani'),
    privacyConsent:
      !privacyConsent && lang('Data privacy consent is required.', 'Ridhaa ya faragha ya taarifa inahitajika.'),
  };
}

const register = createTypedSave((body: BodyOf<'POST /mf/client-portal/register'>) =>
  borrowerData.call('POST /mf/client-portal/register', { body }),
);

/**
 * An account that an earlier try has opened gets what was corrected since: a second one would have the same identity
 * card, and its owner could not sign in by a mistyped number.
 */
async function openAccount(values: Values) {
  const { password } = values;
  // The same details serve the registration and the later correction, so both send one reading of
  // the form.
  const details = borrowerKycInput(values);
  const link = { signupToken: signUpLink?.token, signupAlias: signUpLink?.alias };
  // The consent can be a fixed `true` because `accountErrors` refuses the last step while the box
  // is unticked.
  const body = { ...details, ...link, password, dataPrivacyConsentGiven: true as const };
  const { result, sent, warning } = await register(body);
  // A failure, or a registration that raised no warning, needs no correction and goes back as it
  // is.
  if (!result.ok || !warning) return result;
  // The borrower is not signed in yet, since `applyLoginResult` runs only in `onSaved`. The
  // request therefore carries the new account's own token.
  const headers = { Authorization: `Bearer ${result.data.token}` };
  const corrected = await borrowerData.call('PUT /mf/client-portal/kyc', { body: details, headers });
  // The correction does not include the password. If the first try sent password A and the form
  // now holds B, the warning is shown even when the other details were corrected, because B was
  // not what the account was opened with.
  if (!corrected.ok || sent.password !== password) addToToast(warning, 'warning');
  // The account exists even if the correction failed, so the registration still counts as a
  // success.
  return result;
}

function AccountFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <PasswordField id="signup-password" label={lang('Password', 'Nenosiri')} field={fields.password} required />
      <PasswordField
        id="signup-password-confirm"
        label={lang('Repeat the password', 'Rudia nenosiri')}
        field={fields.confirmation}
        required
      />
      <CheckboxField
        label={lang(
          'I agree that the lender may process my personal data to serve me.',
          'Nakubali taasisi ichakate taarifa zangu binafsi ili kunihudumia.',
        )}
        field={fields.privacyConsent}
      />
      <BureauConsent field={fields.crbConsentGiven} />
    </>
  );
}

/** Going forward checks the step on screen, so the last one is reached only with all before it in order. */
function Wizard() {
  // The position is not part of the kept draft: whoever comes back starts at the first step with
  // the fields filled in.
  const index = useSignal(0);
  // There are five steps, so index 4 is `account`. An index outside the list falls back to it as
  // well, which keeps `step` from being undefined.
  const step = steps.values[index.value] ?? 'account';
  const isLast = step === 'account';

  // `peek` takes the draft as a starting value without subscribing, so the effect that writes
  // `typed` on each change does not redraw the wizard through it.
  const form = useForm<Values, PortalLoginResult>({
    initial: typed.peek(),
    // Gives no account errors on the earlier steps, where the password fields are still empty and
    // out of sight.
    validate: (values) => isLast && accountErrors(values),
    async submit(values) {
      if (isLast) return openAccount(values);
      // Only the contact step waits for this check of the email. A problem it finds is returned as
      // the form's error, and the step stays where it is.
      const problem = step === 'contact' ? await deadEmail(kycInput(values)) : undefined;
      if (!problem) goTo(index.value + 1);
      return problem;
    },
    onSaved(result) {
      toast(
        lang(
          'Account created. Complete KYC updates and apply when ready.',
          'Akaunti imeundwa. Kamilisha KYC na uombe mkopo ukiwa tayari.',
        ),
      );
      // Empties the kept draft before signing in, so the next person to register on this device
      // does not find these details.
      typed.value = NEWCOMER;
      applyLoginResult(result);
    },
    failure: reasonOr(lang('Registration failed', 'Usajili umeshindikana')),
  });

  // Runs again whenever the form's values change. Both passwords are blanked in the copy, so they
  // must be typed again after leaving the page.
  useSignalEffect(() => void (typed.value = { ...form.values, password: '', confirmation: '' }));

  // Keeps the typed values by resetting the form to its own current ones, then changes the step
  // and scrolls to its top.
  function goTo(next: number): void {
    // A step opens without errors at its empty fields.
    form.reset(form.values);
    index.value = next;
    scrollTo(0, 0);
  }

  // Back calls `goTo` directly and so works with an unfinished step, while Next is a submit and
  // has to pass the form's checks.
  const buttons = (
    <Row justify="end">
      {index.value > 0 && <Button onClick={() => goTo(index.value - 1)}>{WORDS.back()}</Button>}
      <SubmitButton of={form}>
        {isLast ? lang('Create Account', 'Fungua Akaunti') : lang('Next', 'Endelea')}
      </SubmitButton>
    </Row>
  );
  return (
    <>
      <Stepper steps={steps.values.map((value) => steps.label(value))} current={index.value} onSelect={goTo} />
      <Form form={form} columns={1} messageId="signup-error" footer={buttons}>
        {isLast ? <AccountFields fields={form.fields} /> : <BorrowerKycFields fields={form.fields} parts={[step]} />}
      </Form>
    </>
  );
}

export function View() {
  // Without a registration link the query is empty. The name is then missing until a reply brings
  // one, and the description is left out.
  const lender = borrowerData.useResource('GET /mf/client-portal/signup-info', { query: signUpLink ?? {} });
  const state = lender.state.value;
  const name = lender.data?.institutionName;
  const invalidLink = lang(
    'This registration link is invalid. Ask your MFI for a new link.',
    'Kiungo hiki si sahihi. Omba kiungo kipya kutoka taasisi yako.',
  );
  // Only a refusal by the server marks the link as invalid. While the reply is awaited, or when
  // the network fails, the wizard is shown, as nothing is then known against the link.
  return (
    <AuthFrame
      brand={PORTAL_BRAND}
      title={lang('Create your account', 'Fungua akaunti yako')}
      description={name && `${name} - ${lang('client account creation', 'usajili wa akaunti ya mteja')}`}
      alternative={
        <Button variant="link" onClick={() => (isSigningUp.value = false)}>
          {lang('Already a client? Sign in', 'Tayari ni mteja? Ingia')}
        </Button>
      }
    >
      {state.status === 'failed' && !isNetworkFailure(state.failure) ? (
        <Notice tone="danger">{invalidLink}</Notice>
      ) : (
        <>
          <Notice
            actions={
              <Button size="small" onClick={() => (isSigningUp.value = false)}>
                {lang('Sign in', 'Ingia')}
              </Button>
            }
          >
            {lang(
              'Has your lender registered you already? Sign in with your phone number. “Forgot password?” gives you a first password.',
              'Je, taasisi yako imeshakusajili? Ingia kwa namba yako ya simu. “Umesahau nenosiri?” itakupa nenosiri la kwanza.',
            )}
          </Notice>
          <Wizard />
        </>
      )}
    </AuthFrame>
  );
}
