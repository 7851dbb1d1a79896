/*
 * Provides the three forms of the sign-up, for the account, the business and the review. Inputs
 * are bound to the shared registration fields, and each submit calls the flow function that
 * validates and moves on. A refusal comes back through signals: a general message appears above
 * the buttons, while a wrongly formed value is explained at its own field. StepEnd closes each
 * form, so messages and navigation behave alike in all three.
 */
import type { ComponentChildren } from 'preact';
import { formatTin, isRegisteredName, isTin } from '#contract/auth/registration.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';
import { NewPasswordField } from '#features/new-password/new-password-field.tsx';
import { StepForm } from '#shell/public/step-form.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { emailChecked, refusalText } from './email-check.ts';
import {
  busy,
  createAccount,
  fields,
  labels,
  leaveEmailField,
  leaveStep1,
  leaveStep2,
  pageMessage,
  refusedField,
  registration,
  showStep,
  step,
} from './sign-up-flow.ts';
import './sign-up-steps.css';

/**
 * The empty value is a real choice: it is what a new registration starts with, the review finds
 * its label here, and filledRegistration sends it as undefined.
 */
const linesOfBusiness = () => [
  { value: '', label: lang('Trade and services', 'Biashara na huduma') },
  { value: 'manufacturing', label: lang('Manufacturing', 'Uzalishaji') },
  { value: 'farming', label: lang('Farming', 'Kilimo') },
  { value: 'microfinance', label: lang('Microfinance', 'Mikopo Midogo') },
  { value: 'hotel', label: lang('Hotel', 'Hoteli') },
  { value: 'tarvolt360', label: lang('Transport and clearing', 'Usafirishaji na uondoshaji mizigo') },
  { value: 'attorneys', label: lang('Law firm', 'Kampuni ya uwakili') },
  { value: 'marketing', label: lang('Marketing', 'Masoko') },
];

function StepEnd({ children }: { children: ComponentChildren }) {
  // Calling the message during render subscribes this component to the signals it reads. A notice
  // about a missing field therefore goes away as soon as that field is filled, with no new submit.
  const message = pageMessage.value?.();
  return (
    <>
      {message && <Notice tone="danger">{message}</Notice>}
      <div class="sign-up-actions">
        {step.value > 1 && (
          <Button size="large" disabled={busy.value} onClick={() => showStep(step.value === 3 ? 2 : 1)}>
            {WORDS.back()}
          </Button>
        )}
        <Button id={`next${step.value}`} type="submit" size="large" variant="primary" busy={busy.value}>
          {children}
        </Button>
      </div>
    </>
  );
}

/**
 * Joins two sources of feedback: the local format test and the server's verdict.
 */
function EmailField() {
  const address = fields.email.value;
  // A check counts only for the exact address now in the field, so one more typed character hides
  // the old verdict at once.
  const check = emailChecked.value?.address === address ? emailChecked.value : null;
  // A malformed address is reported after a refused try to continue, not during the first typing.
  // An empty one is left to the general message.
  const isMalformed = refusedField.value === 'email' && address !== '' && !isEmailAddress(address);

  function error() {
    if (isMalformed) return lang('Enter a valid email address.', 'Ingiza barua pepe sahihi.');
    // While the server is being asked there is no verdict, so this yields false and no error is
    // shown.
    return check?.verdict?.ok === false && refusalText(check.verdict);
  }

  function progress() {
    if (!check) return lang('Your sign-in codes are sent here.', 'Namba zako za siri za kuingia hutumwa hapa.');
    // A check without a verdict is a request still under way.
    if (!check.verdict) return lang('Checking this address...', 'Inakagua anwani hii...');
    return <span class="sign-up-good">{lang('Looks good.', 'Inaonekana sawa.')}</span>;
  }

  return (
    <TextField
      id="email"
      noteId="emailMsg"
      type="email"
      field={fields.email}
      label={labels().email}
      required
      autoComplete="email"
      onBlur={leaveEmailField}
      error={error()}
      hint={progress()}
    />
  );
}

/**
 * The phone is optional: leaveStep1 does not ask for it, and a blank one is left out of the
 * request.
 */
export function AccountStep() {
  return (
    <StepForm id="step1" onSubmit={leaveStep1}>
      <TextField id="fullName" field={fields.fullName} label={labels().fullName} required autoComplete="name" />
      <EmailField />
      <TextField
        id="phone"
        type="tel"
        field={fields.phone}
        label={labels().phone}
        placeholder="0712 345 678"
        autoComplete="tel"
      />
      <NewPasswordField field={fields.password} label={labels().password} />
      <StepEnd>{lang('Continue', 'Endelea')}</StepEnd>
    </StepForm>
  );
}

export function BusinessStep() {
  // Shown when this field stopped the last try, no general message is set, and the name is still
  // wrong, so correcting the name removes the error without another submit.
  const nameError =
    refusedField.value === 'businessName' &&
    !pageMessage.value &&
    !isRegisteredName(fields.businessName.value) &&
    lang(
      'Enter your full registered business name (at least two words).',
      'Ingiza jina kamili la biashara iliyosajiliwa (angalau maneno mawili).',
    );
  // Follows the same rule. With an empty TIN, Continue sets the general message. Typing 12 empties
  // that notice, but its function is still in the signal, so no format error shows yet. The next
  // Continue calls stopAt without a message, and this error appears.
  const tinError =
    refusedField.value === 'tin' &&
    !pageMessage.value &&
    !isTin(fields.tin.value) &&
    lang(
      'A TRA TIN must be exactly 9 digits (e.g. 123-456-789).',
      'Nambari ya TIN ya TRA lazima iwe tarakimu 9 (mfano 123-456-789).',
    );

  return (
    <StepForm id="step2" onSubmit={leaveStep2}>
      <TextField
        id="businessName"
        noteId="businessNameMsg"
        field={fields.businessName}
        label={labels().businessName}
        required
        autoComplete="organization"
        error={nameError}
      />
      <TextField
        id="tin"
        noteId="tinMsg"
        field={fields.tin}
        label={labels().tin}
        required
        inputMode="numeric"
        placeholder="123-456-789"
        error={tinError}
        hint={lang('It is printed on every fiscal receipt.', 'Huchapishwa kwenye kila risiti ya kodi.')}
      />
      <TextField id="address" field={fields.address} label={labels().address} autoComplete="street-address" />
      <SelectField field={fields.plan} label={labels().plan} options={linesOfBusiness()} />
      <StepEnd>{lang('Continue', 'Endelea')}</StepEnd>
    </StepForm>
  );
}

/**
 * Reads the registration as typed; the TIN is formatted for display and the stored value stays as
 * it was. Submitting creates the account, and StepEnd's back button leads to step 2 with the
 * values intact.
 */
export function ReviewStep() {
  const { fullName, email, phone, businessName, tin, plan } = registration.value;
  const label = labels();
  return (
    <StepForm id="step3" onSubmit={createAccount}>
      <Card>
        <Facts
          facts={[
            { label: label.businessName, value: businessName, wide: true },
            { label: label.tin, value: formatTin(tin) },
            { label: label.plan, value: linesOfBusiness().find(({ value }) => value === plan)?.label },
            { label: label.fullName, value: fullName },
            { label: label.phone, value: phone },
            { label: label.email, value: email, wide: true },
          ]}
        />
      </Card>
      <StepEnd>{lang('Create account', 'Fungua akaunti')}</StepEnd>
    </StepForm>
  );
}
