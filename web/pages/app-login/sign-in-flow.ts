/*
 * Runs the sign-in by one-time code and holds its state in signals. startOtp asks for a code and
 * stores the challenge, verifyOtp sends the code with that challenge, and the reply either is a
 * session or asks for a company, which chooseCompany then settles. Each request goes through
 * runStep, and both endings meet in finishAuth, which saves the session and enters the app. On a
 * phone, a code read from the SMS takes the same path through verifyOtp.
 */
import { signal } from '@preact/signals';
import type { SessionReply } from '#contract/auth/session.ts';
import type { CodeSent, CompanyChoice } from '#contract/auth/sign-in.ts';
import { lang } from '#core/language.ts';
import { scrubInvisible } from '#core/outside-text/invisible-text.ts';
import { serverData } from '#core/requests/server-data.ts';
import { saveOnce } from '#core/saves/save.ts';
import { navigateAfterAuth } from '#core/session/landing/access.ts';
import { requestedPage } from '#core/session/landing/requested-page.ts';
import { actor, saveAuth, token } from '#core/session/session-store.ts';
import { writeStored } from '#core/storage/storage.ts';
import { isPhoneShell } from '#core/surface/surface.ts';
import { pause } from '#core/time/pause.ts';
import { sendWithProof, type Words } from '#features/sign-in/sign-in-requests.ts';
import { preferredModule } from './login-product.ts';
import { targetAfterSignIn } from './product-rules.ts';

/** A forward that has not happened by now was stopped, and must not leave a blank window. */
const FORWARD_PATIENCE_MS = 4000;

interface Message {
  tone: 'success' | 'danger' | 'info';
  words: Words;
}

const sessionEnded: Message = {
  tone: 'info',
  words: () => lang('Your session has ended. Please sign in again.', 'Muda wako umeisha. Tafadhali ingia tena.'),
};

export const identifier = signal('');
export const code = signal('');
export const challengeId = signal('');
export const companyChoice = signal<CompanyChoice | null>(null);
export const lacksEventsCompany = signal(false);
export const running = signal<'start' | 'verify' | 'select' | null>(null);
/**
 * Starts with the notice when the address says that the session expired; every later step clears
 * or replaces it.
 */
export const message = signal(new URLSearchParams(location.search).get('reason') === 'expired' ? sessionEnded : null);

/** A code that the SMS brought before the server had named the challenge. */
let pendingAutoCode = '';

function showError(words: Words): void {
  message.value = { tone: 'danger', words };
}

function enterApp(): Promise<void> {
  return navigateAfterAuth(targetAfterSignIn(preferredModule.value, requestedPage()));
}

/**
 * The pause begins once navigateAfterAuth has settled. While it lasts, the caller is kept waiting,
 * so the sign-in form does not flash up before the browser leaves.
 */
export async function forwardIfSignedIn(): Promise<void> {
  if (!token.value || !actor.value) return;
  await enterApp();
  await pause(FORWARD_PATIENCE_MS);
}

async function finishAuth(reply: SessionReply): Promise<void> {
  // A reply without a token must not be saved as a session, so it is shown as an invalid code.
  if (!reply.token) return showError(invalidCode);
  saveAuth(reply);
  // The events product asks for its mode again after every sign-in.
  writeStored('vexla-events-mode', null);
  await enterApp();
}

/** Runs one request at a time. A refusal shows the server's words, else the fallback for its error code. */
async function runStep<Reply>(
  step: 'start' | 'verify' | 'select',
  send: Parameters<typeof sendWithProof<Reply>>[0],
  fallback: (error?: string) => string,
) {
  // Undefined means either that another step is still running or that this one failed. Callers
  // just stop in both cases, as the message has been dealt with here.
  if (running.value) return undefined;
  running.value = step;
  message.value = null;
  // After a lost reply the next press gets the first one's answer: the code itself is already spent.
  const result = await saveOnce(() => sendWithProof(send));
  // Cleared before the caller goes on, because startOtp may start the verify step straight after
  // its own.
  running.value = null;

  lacksEventsCompany.value = !result.ok && result.data.error === 'no_solvane_workspace';
  if (result.ok) return result.data;
  // Trouble reported by the request itself comes first, then the server's message, then the
  // fallback.
  showError(result.trouble ?? (() => result.data.message || fallback(result.data.error)));
  return undefined;
}

function invalidCode(error?: string): string {
  if (error !== 'no_solvane_workspace')
    return lang('The code is invalid or expired.', 'Msimbo si sahihi au muda wake umeisha.');
  return lang(
    'No Solvane company is linked to this account. Create a Solvane account, or sign in from Vexla Business for Accounting/POS.',
    'Hakuna kampuni ya Solvane iliyounganishwa na akaunti hii. Fungua akaunti ya Solvane, au ingia kupitia Vexla Business kwa Uhasibu/POS.',
  );
}

/**
 * Takes a code from the SMS and submits it without a press. A code that comes too early is kept
 * until startOtp calls this again with the new challenge in place, and the kept copy is cleared
 * once it is used.
 */
function applyAutoCode(digits: string): void {
  // While a new code is being asked for, the challenge in hand is the old one.
  const isEarly = !challengeId.value || running.value === 'start';
  pendingAutoCode = isEarly ? digits : '';
  if (isEarly) return;
  code.value = digits;
  void verifyOtp();
}

async function startSmsAutofill(): Promise<void> {
  const { startSmsOtpAutofill } = await import('#core/surface/sms-autofill.ts');
  await startSmsOtpAutofill(applyAutoCode);
}

/**
 * Without a challenge the words leave open whether the account exists. They are returned as a
 * function, so the text is made in the language in use when it is shown.
 */
function codeSentWords(sent: CodeSent): Words {
  return () => {
    if (!sent.challengeId) {
      return (
        sent.message ||
        lang('If an account exists, a sign-in code has been sent.', 'Ikiwa akaunti ipo, msimbo umetumwa.')
      );
    }
    const destination = sent.maskedDestination || lang('your account', 'akaunti yako');
    return lang(`Code sent to ${destination}.`, `Msimbo umetumwa kwa ${destination}.`);
  };
}

export async function startOtp(): Promise<void> {
  identifier.value = scrubInvisible(identifier.value);
  if (!identifier.value)
    return showError(() => lang('Enter your email or phone number.', 'Weka barua pepe au namba yako ya simu.'));
  // Listening starts before the request is sent, because the SMS may arrive ahead of the server's
  // reply.
  if (isPhoneShell()) void startSmsAutofill();

  const body = { identifier: identifier.value };
  const sent = await runStep(
    'start',
    (options) => serverData.call('POST /auth/app-otp/start', { body, ...options }),
    () => lang('Could not send a sign-in code.', 'Imeshindwa kutuma msimbo.'),
  );
  if (!sent) return;
  // The old code goes only after a new one was sent; after a failed request the field and the
  // earlier challenge stay as they were.
  code.value = '';
  challengeId.value = sent.challengeId ?? '';
  message.value = { tone: 'success', words: codeSentWords(sent) };
  if (pendingAutoCode) applyAutoCode(pendingAutoCode);
}

export async function verifyOtp(): Promise<void> {
  // Spaces and dashes are allowed in what the user types: '123 456' is sent as '123456'. Input
  // without a digit counts as empty.
  const digits = code.value.replaceAll(/\D/g, '');
  if (!challengeId.value || !digits)
    return showError(() => lang('Enter the code you received.', 'Weka msimbo uliopokea.'));

  const body = {
    challengeId: challengeId.value,
    code: digits,
    ...(preferredModule.value && { preferredModule: preferredModule.value }),
  };
  const reply = await runStep(
    'verify',
    (options) => serverData.call('POST /auth/app-otp/verify', { body, ...options }),
    invalidCode,
  );
  // For a member of several companies the reply carries no session yet, only the choice to be
  // shown.
  if (reply?.challengeType === 'company_picker') companyChoice.value = reply;
  else if (reply) await finishAuth(reply);
}

/**
 * The selection token from the picker's reply stands in for the code, which is not sent again.
 */
export async function chooseCompany({ selectionToken }: CompanyChoice, tenantId: string): Promise<void> {
  const body = { selectionToken, tenantId };
  const reply = await runStep(
    'select',
    (options) => serverData.call('POST /auth/app-otp/select', { body, ...options }),
    invalidCode,
  );
  if (reply) await finishAuth(reply);
}

/**
 * Goes back to the first step but keeps the identifier, so the user need not type it again. With
 * the challenge gone, verifyOtp refuses until startOtp has brought a new one.
 */
export function startAgain(): void {
  companyChoice.value = null;
  challengeId.value = '';
  message.value = null;
}
