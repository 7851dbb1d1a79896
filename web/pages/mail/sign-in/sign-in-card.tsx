/*
 * Draws the sign-in card, one screen for each value of the step signal. Every screen is built on
 * Step, which adds the frame, the error and notice banners and the busy submit button. Submitting
 * calls into the sign-in flow; on success the flow changes the step signal or lets the person into
 * the app, and the card redraws by itself. The address and code live in the flow and outlast a
 * screen, while the password and sender name belong to their own screens.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { LONGEST_SENDER_NAME } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { StepForm } from '#shell/public/step-form.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { shownError, shownNotice } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { CodeBoxes } from './code-boxes.tsx';
import { canOfferInstall, InstallButton, installHint } from './install-offer.tsx';
import {
  challenge,
  changeAddress,
  giveSenderName,
  identify,
  isBusy,
  resendCode,
  resendWaitMs,
  signInByCode,
  signInByPassword,
  step,
  typedAddress,
  typedCode,
} from './sign-in-flow.ts';

export const BRAND = { name: 'Vexla Mail', icon: '/mail/icons/mail-180.png' };
/**
 * Shorter than a second, so that the number shown trails the clock by about a quarter of a second
 * at most.
 */
const COUNTDOWN_TICK_MS = 250;

interface StepProps {
  title: string;
  description: string;
  button: { id: string; label: string; busyLabel?: string };
  onSubmit: () => unknown;
  footer?: ComponentChildren;
  children: ComponentChildren;
}

function Step({ title, description, button, onSubmit, footer, children }: StepProps) {
  // Only the address step passes its own busy label; the others fall back to this one.
  const { id, label, busyLabel = lang('Signing in…', 'Inaingia…') } = button;
  return (
    <AuthFrame brand={BRAND} title={title} description={description}>
      <StepForm onSubmit={onSubmit}>
        {shownError.value && <Notice tone="danger">{friendlyError(shownError.value)}</Notice>}
        {shownNotice.value && <Notice tone="success">{shownNotice.value}</Notice>}
        {children}
        <Button
          id={id}
          type="submit"
          variant="primary"
          size="large"
          fullWidth
          busy={isBusy.value}
          busyLabel={busyLabel}
        >
          {label}
        </Button>
        {footer}
      </StepForm>
    </AuthFrame>
  );
}

/**
 * Disabled during a request, because a reply that came after going back would move the step on
 * again and take the person off the address screen.
 */
function OtherAddress() {
  return (
    <Button variant="link" disabled={isBusy.value} onClick={changeAddress}>
      {lang('Use another address', 'Tumia anwani nyingine')}
    </Button>
  );
}

function AddressStep() {
  // False where installing cannot be offered, which leaves the footer empty.
  const install = canOfferInstall() && (
    <Stack gap="tight" align="center">
      <InstallButton />
      <Text size="small" tone="neutral">
        {installHint()}
      </Text>
    </Stack>
  );
  return (
    <Step
      title={lang('Sign in to your mail', 'Ingia kwenye barua zako')}
      description={lang(
        'Use your mailbox, or the address of your hosting account. Mailboxes are created in Hosting → Email.',
        'Tumia sanduku lako la barua, au anwani ya akaunti yako ya hosting. Masanduku ya barua huundwa kwenye Hosting → Barua pepe.',
      )}
      button={{ id: 'identifyBtn', label: lang('Continue', 'Endelea'), busyLabel: lang('Checking…', 'Inakagua…') }}
      onSubmit={identify}
      footer={install}
    >
      <TextField
        id="emailInput"
        label={lang('Email address', 'Anwani ya barua pepe')}
        type="email"
        autoComplete="username"
        autoFocus
        field={typedAddress}
      />
    </Step>
  );
}

function PasswordStep() {
  // Kept in the component and not in the flow, so the typed password goes when this screen does.
  const password = useSignal('');
  return (
    <Step
      title={lang('Enter your password', 'Weka nenosiri lako')}
      description={typedAddress.value}
      button={{ id: 'signInBtn', label: lang('Sign in', 'Ingia') }}
      onSubmit={() => signInByPassword(password.value)}
      footer={<OtherAddress />}
    >
      <PasswordField
        id="passwordInput"
        label={lang('Mailbox password', 'Nenosiri la sanduku')}
        autoComplete="current-password"
        autoFocus
        field={password}
      />
    </Step>
  );
}

function ResendButton() {
  // The tick carries no meaning of its own. The wait depends on Date.now(), which no signal
  // announces, so a state change is needed to draw the countdown again.
  const [tick, setTick] = useState(0);
  // Rounded up, so 400 ms left still shows 1 s and the button opens only when the wait is fully
  // over.
  const seconds = Math.ceil(resendWaitMs() / 1000);
  const mustWait = seconds > 0;
  useEffect(() => {
    // Each tick starts the next timer by changing the effect's dependency, and the chain stops
    // once the wait is over. A resend stores a new sentAt, which redraws the button, turns
    // mustWait true and starts the chain again.
    const timer = mustWait ? setTimeout(setTick, COUNTDOWN_TICK_MS, tick + 1) : undefined;
    return () => clearTimeout(timer);
  }, [mustWait, tick]);
  return (
    <Button id="otpResendBtn" variant="link" disabled={mustWait || isBusy.value} onClick={resendCode}>
      {mustWait
        ? lang(`Send again in ${seconds} s`, `Tuma tena baada ya sek. ${seconds}`)
        : lang('Send again', 'Tuma tena')}
    </Button>
  );
}

function CodeStep() {
  // Both kinds of input edit the same typedCode, so switching between them keeps what was typed.
  const [inBoxes, setInBoxes] = useState(false);
  // Holds the typed address itself when the server sent no masked form of it.
  const { masked } = challenge.value;
  const footer = (
    <>
      <Row justify="between">
        <Button id="otpModeBtn" variant="link" disabled={isBusy.value} onClick={() => setInBoxes(!inBoxes)}>
          {inBoxes ? lang('Use one field', 'Tumia kisanduku kimoja') : lang('Use digit boxes', 'Tumia visanduku sita')}
        </Button>
        <ResendButton />
      </Row>
      <OtherAddress />
    </>
  );
  return (
    <Step
      title={lang('Enter your code', 'Weka msimbo wako')}
      description={lang(`We sent a six-digit code to ${masked}.`, `Tumetuma msimbo wa tarakimu sita kwa ${masked}.`)}
      button={{ id: 'verifyBtn', label: lang('Sign in', 'Ingia') }}
      onSubmit={signInByCode}
      footer={footer}
    >
      {inBoxes ? (
        <CodeBoxes code={typedCode} />
      ) : (
        <TextField
          id="otpSingle"
          label={lang('Code', 'Msimbo')}
          inputMode="numeric"
          autoComplete="one-time-code"
          autoFocus
          field={typedCode}
        />
      )}
    </Step>
  );
}

/**
 * Reached only after the session has begun, so unlike the password and code screens it has no way
 * back to another address.
 */
function SenderStep() {
  const name = useSignal('');
  return (
    <Step
      title={lang('What should people call you?', 'Watu wakuite nani?')}
      description={lang(
        'This name stands beside your address in the mail you send.',
        'Jina hili huonekana pamoja na anwani yako kwenye barua unazotuma.',
      )}
      button={{ id: 'senderBtn', label: lang('Open my inbox', 'Fungua kikasha changu') }}
      onSubmit={() => giveSenderName(name.value)}
    >
      <TextField
        id="senderNameInput"
        label={lang('Sender name', 'Jina la mtumaji')}
        autoComplete="name"
        maxLength={LONGEST_SENDER_NAME}
        autoFocus
        field={name}
      />
    </Step>
  );
}

/**
 * Keyed by the values of the step signal: a new step there needs its screen here.
 */
const STEPS = { login: AddressStep, password: PasswordStep, otp: CodeStep, sender: SenderStep };

export function SignInCard() {
  // Reading the signal while rendering subscribes the card to it. Another step gives another
  // component, so Preact discards the old screen with its local state.
  const Shown = STEPS[step.value];
  return <Shown />;
}
