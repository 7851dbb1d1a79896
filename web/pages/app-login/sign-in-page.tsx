/*
 * Renders sign-in by one-time code from the signals of the sign-in flow, with no state here beyond
 * a ref to the code input. While a company choice is pending, the page is a company picker.
 * Otherwise it shows the identifier form, and the code form joins it below once there is a
 * challenge id. Submits and clicks call the flow's functions, and a change in the signals redraws
 * the page. The preferred module and its brand vary the verify label and the sign-up link.
 */
import { Building2 } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import type { CompanyChoice } from '#contract/auth/sign-in.ts';
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { withRequestedPage } from '#core/session/landing/requested-page.ts';
import { notInstalled } from '#features/sign-in/sign-in-requests.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { StepForm } from '#shell/public/step-form.tsx';
import { offerInstall } from '#shell/surface/install-offer.ts';
import { Button } from '#ui/actions/button.tsx';
import { Tile } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { preferredModule, productBrand } from './login-product.ts';
import {
  challengeId,
  chooseCompany,
  code,
  companyChoice,
  identifier,
  lacksEventsCompany,
  message,
  running,
  startAgain,
  startOtp,
  verifyOtp,
} from './sign-in-flow.ts';
import './sign-in-page.css';

/**
 * The live region stays mounted while there is no message, because screen readers announce changes
 * inside a region that is already there. The words are a function called at render, and the
 * install button depends on that function being the very same one as notInstalled: wrapping it in
 * another arrow function would lose the button.
 */
function MessageLine() {
  const shown = message.value;
  return (
    <div class="sign-in-message" aria-live="polite">
      {shown && (
        <Notice
          tone={shown.tone}
          actions={
            shown.words === notInstalled && (
              <Button size="small" onClick={() => offerInstall(preferredModule.value)}>
                {lang('Install the app', 'Sakinisha app')}
              </Button>
            )
          }
        >
          {shown.words()}
        </Notice>
      )}
    </div>
  );
}

/**
 * This form stays on screen after a code is sent, so another can be requested. Its button then
 * turns secondary, which leaves the verify button as the primary one.
 */
function IdentifierForm() {
  return (
    <StepForm onSubmit={startOtp}>
      <TextField
        id="identifier"
        field={identifier}
        label={lang('Email or phone number', 'Barua pepe au namba ya simu')}
        placeholder={lang('you@company.co.tz or 0712 345 678', 'wewe@kampuni.co.tz au 0712 345 678')}
        autoComplete="username"
        autoFocus
      />
      <Button
        type="submit"
        size="large"
        variant={challengeId.value ? 'secondary' : 'primary'}
        busy={running.value === 'start'}
        busyLabel={lang('Sending...', 'Inatuma...')}
      >
        {lang('Send sign-in code', 'Tuma msimbo')}
      </Button>
    </StepForm>
  );
}

function CodeForm() {
  const field = useRef<HTMLInputElement>(null);
  // Runs on mount and again for each new challenge id, so asking for another code brings the
  // cursor back to this input although the form was already there.
  useEffect(() => field.current?.focus(), [challengeId.value]);

  return (
    <StepForm onSubmit={verifyOtp}>
      <TextField
        id="code"
        class="sign-in-code"
        field={code}
        inputRef={field}
        label={lang('Sign-in code', 'Msimbo wa kuingia')}
        inputMode="numeric"
        autoComplete="one-time-code"
      />
      <Button
        id="verifyBtn"
        type="submit"
        size="large"
        variant="primary"
        busy={running.value === 'verify'}
        busyLabel={lang('Verifying...', 'Inathibitisha...')}
      >
        {productBrand.value?.verifyLabel() ?? lang('Verify and open Vexla', 'Thibitisha na ufungue Vexla')}
      </Button>
    </StepForm>
  );
}

/**
 * A missing tenant list leaves just the way back to the start. While one selection runs, all tiles
 * are disabled, so a second company cannot be clicked meanwhile.
 */
function CompanyPicker({ choice }: { choice: CompanyChoice }) {
  return (
    <Stack id="appPicker" gap="small">
      {choice.tenants?.map(({ tenantId, displayName }) => (
        <Tile
          key={tenantId}
          title={displayName || tenantId}
          icon={Building2}
          disabled={running.value === 'select'}
          onClick={() => chooseCompany(choice, tenantId)}
        />
      ))}
      <Button variant="ghost" onClick={startAgain}>
        {lang('Start again', 'Anza upya')}
      </Button>
    </Stack>
  );
}

/**
 * Shares its element id with CompanyPicker. The two sit in different branches of SignInPage, so
 * the id is not duplicated on the page.
 */
function EventsLinks() {
  return (
    <p id="appPicker">
      <a href={pageAddress('/solvane/join/')}>{lang('Create a Solvane account', 'Fungua akaunti ya Solvane')}</a>
      {' · '}
      <a href={pageAddress('/login/')}>{lang('Vexla Business login', 'Ingia Vexla Business')}</a>
    </p>
  );
}

function SignUpLink({ address }: { address: string }) {
  return (
    <>
      {lang('New to Vexla?', 'Mgeni kwenye Vexla?')} <a href={address}>{lang('Create an account', 'Fungua akaunti')}</a>
    </>
  );
}

/** An installed till belongs to a company that has its account. */
function signUpAddress(): string | undefined {
  // Once EventsLinks is on screen it offers this same join address, so the sign-up link gives way
  // to it.
  if (preferredModule.value === 'solvane') return lacksEventsCompany.value ? undefined : pageAddress('/solvane/join/');
  return preferredModule.value ? undefined : withRequestedPage(pageAddress('/app-register/'));
}

export function SignInPage() {
  const product = productBrand.value;
  // The sub-line is a function in the product brand and is called here, so the frame receives
  // text. Without a product, the brand stays empty.
  const brand = product && { ...product, subLine: product.subLine() };
  const signUp = signUpAddress();

  if (companyChoice.value) {
    return (
      <AuthFrame
        brand={brand}
        title={lang('Choose a company', 'Chagua kampuni')}
        description={lang(
          'You belong to more than one. You can switch later.',
          'Upo kwenye kampuni zaidi ya moja. Unaweza kubadilisha baadaye.',
        )}
      >
        <MessageLine />
        <CompanyPicker choice={companyChoice.value} />
      </AuthFrame>
    );
  }

  return (
    <AuthFrame
      brand={brand}
      title={lang('Sign in', 'Ingia')}
      description={lang(
        'We will send you a one-time code. No password is needed.',
        'Tutakutumia msimbo wa kutumia mara moja. Huhitaji nenosiri.',
      )}
      alternative={signUp && <SignUpLink address={signUp} />}
    >
      <IdentifierForm />
      <MessageLine />
      {challengeId.value && <CodeForm />}
      {lacksEventsCompany.value && <EventsLinks />}
    </AuthFrame>
  );
}
