/*
 * Holds the state of the three-step sign-up and the moves between its steps. All steps edit one
 * registration signal, which is also kept as a draft without the password. Leaving a step checks
 * its fields in order, and the first failure goes through stopAt, which marks and focuses that
 * field. The last step sends the registration, saves the session, drops the draft and navigates
 * away, while a taken address leads back to step 1.
 */
import { signal } from '@preact/signals';
import { isRegisteredName, isTin, type Registration } from '#contract/auth/registration.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { scrubInvisible } from '#core/outside-text/invisible-text.ts';
import { failureText, isPassing } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { navigateAfterAuth } from '#core/session/landing/access.ts';
import { requestedPage } from '#core/session/landing/requested-page.ts';
import { saveAuth } from '#core/session/session-store.ts';
import { passwordProblem } from '#features/new-password/password-strength.ts';
import { createSignUpSave } from '#features/sign-in/sign-up-save.ts';
import { fieldsOf } from '#ui/form/field.ts';
import { checkEmail, emailChecked, unanswered } from './email-check.ts';

type FieldName = keyof Registration;

export const labels = () => ({
  fullName: lang('Your full name', 'Jina lako kamili'),
  email: lang('Email address', 'Barua pepe'),
  phone: lang('Mobile number', 'Namba ya simu'),
  password: lang('Password', 'Nenosiri'),
  businessName: lang('Registered business name', 'Jina la biashara lililosajiliwa'),
  tin: lang('TRA TIN', 'TIN ya TRA'),
  address: lang('Business address', 'Anwani ya biashara'),
  plan: lang('Line of business', 'Aina ya biashara'),
});

export const registration = signal<Record<FieldName, string>>({
  fullName: '',
  email: '',
  phone: '',
  password: '',
  businessName: '',
  tin: '',
  address: '',
  plan: '',
});

const draft = keepSignals('sign-up', {
  typed: {
    get value() {
      // The password is blanked here so that it does not enter the kept draft.
      return { ...registration.value, password: '' };
    },
    set value(kept) {
      // A restored draft carries an empty password, so the one now in memory is put back over it.
      // Reading with peek avoids subscribing the code that restores the draft to this signal.
      registration.value = { ...kept, password: registration.peek().password };
    },
  },
});

export const fields = fieldsOf(registration);
export const step = signal<1 | 2 | 3>(1);
export const busy = signal(false);
/**
 * Holds a function, not text, so that the message is worked out at render from the current
 * language and field values.
 */
export const pageMessage = signal<(() => string | undefined) | null>(null);

/** The field that stopped the last try to go on. */
export const refusedField = signal<FieldName | null>(null);

/**
 * Clears the message as well, so a caller that wants one shown after the move must set it
 * afterwards, as createAccount does.
 */
export function showStep(next: 1 | 2 | 3): void {
  step.value = next;
  pageMessage.value = null;
  refusedField.value = null;
  scrollTo({ top: 0 });
}

/**
 * Expects the input's element id to equal the field name. Without a message, the field is left to
 * explain its own error. Focus is told not to scroll, since its jump would spoil the smooth scroll
 * that follows.
 */
function stopAt(name: FieldName, message?: () => string | undefined): void {
  refusedField.value = name;
  pageMessage.value = message ?? null;
  const field = document.getElementById(name);
  field?.focus({ preventScroll: true });
  field?.scrollIntoView({ behavior: 'smooth', block: 'center' });
}

function requireStepFields(names: FieldName[]): boolean {
  const isEmpty = (name: FieldName) => !registration.value[name].trim();
  // Spaces alone count as empty, and the order of the names decides which field is reported: with
  // both empty, businessName comes before tin.
  const missing = names.find(isEmpty);
  if (!missing) return true;
  // Gone as soon as the field is filled.
  const message = () => `${lang('Please fill in: ', 'Tafadhali jaza: ')}${labels()[missing]}.`;
  stopAt(missing, () => (isEmpty(missing) ? message() : undefined));
  return false;
}

/**
 * Starts the check early and does not wait for it. If the address is unchanged when leaveStep1
 * runs, checkEmail hands back the same request.
 */
export function leaveEmailField(): void {
  fields.email.value = scrubInvisible(fields.email.value);
  if (isEmailAddress(fields.email.value)) void checkEmail(fields.email.value);
}

export async function leaveStep1(): Promise<void> {
  // Must come before the values are read below, so that the cleaned address is the one validated
  // and checked.
  fields.email.value = scrubInvisible(fields.email.value);
  const { email, password } = registration.value;
  if (busy.value || !requireStepFields(['fullName', 'email', 'password'])) return;
  if (!isEmailAddress(email)) return stopAt('email');
  if (passwordProblem(password)) return stopAt('password', () => passwordProblem(password));

  busy.value = true;
  const passes = await checkEmail(email);
  busy.value = false;
  // The address can be edited while the check is awaited. A pass for the old text then does not
  // count, and the person stays at the email field.
  if (passes && email === fields.email.value) showStep(2);
  else stopAt('email');
}

export function leaveStep2(): void {
  const { businessName, tin } = registration.value;
  if (!requireStepFields(['businessName', 'tin'])) return;
  if (!isRegisteredName(businessName)) stopAt('businessName');
  else if (isTin(tin)) showStep(3);
  else stopAt('tin');
}

/**
 * Blank optional fields become undefined, which JSON leaves out: a phone of two spaces is not sent
 * at all. The password passes through untrimmed, because spaces can be part of it.
 */
function filledRegistration(): Registration {
  const { fullName, businessName, phone, address, plan, ...account } = registration.value;
  return {
    ...account,
    fullName: fullName.trim(),
    businessName: businessName.trim(),
    phone: phone.trim() || undefined,
    address: address.trim() || undefined,
    plan: plan || undefined,
  };
}

const register = createSignUpSave(
  (body: Registration) => serverData.call('POST /auth/register', { body }),
  ({ email }) => [email],
);

export async function createAccount(): Promise<void> {
  if (busy.value) return;
  busy.value = true;
  pageMessage.value = null;
  const { result, warning } = await register(filledRegistration());
  if (result.ok) {
    saveAuth(result.data);
    draft.drop();
    if (warning)
      await import('#ui/overlay/questions.tsx').then(
        ({ vxAlert }) => vxAlert(warning),
        () => {},
      );
    // The busy flag stays set on this path, so the form cannot be submitted again while the page
    // is being left.
    return navigateAfterAuth(requestedPage());
  }

  busy.value = false;
  if (isPassing(result)) unanswered.add(registration.value.email);
  // Someone took the address after it was checked, or the check could not be made.
  if (result.data.error === 'email_taken') {
    // Forgets the earlier pass, so that step 1 does not reuse it for the same address.
    emailChecked.value = null;
    showStep(1);
  }
  // Set after showStep, which would otherwise wipe it.
  pageMessage.value = () => failureText(result, lang('Could not create the account.', 'Imeshindwa kufungua akaunti.'));
}
