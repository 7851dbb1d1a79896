/*
 * Holds the state of signing in and the requests that move it on. An address leads to either a
 * password or an emailed code, and both end in enter, which begins the session, loads the account
 * and opens the app, with a stop at the sender name where one is missing. Every request runs
 * through attempt, so one runs at a time and a failure reaches the banner.
 */
import { signal } from '@preact/signals';
import type { MailSignIn } from '#contract/mail/account-requests.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { loadProfiles, saveSenderName, senderNameFor } from '../accounts/profiles.ts';
import { clearAlert, setError, setNotice } from '../session/banner.ts';
import { failWith, loadAccount, mailCall, shownReason } from '../session/mail-call.ts';
import { beginMailSession, isInApp, seededMailbox, sessionSignal } from '../session/mail-session.ts';

export const CODE_LENGTH = 6;
const RESEND_WAIT_MS = 30_000;

export const step = sessionSignal<'login' | 'password' | 'otp' | 'sender'>('login');
export const typedAddress = sessionSignal('');
export const challenge = sessionSignal({ challengeId: '', masked: '', sentAt: 0 });
export const typedCode = sessionSignal('');
export const isBusy = signal(false);

/**
 * Milliseconds left before another code may be asked for: 10 s after sending it is 20 000. Zero or
 * less means no wait, as with the initial sentAt of 0.
 */
export const resendWaitMs = () => challenge.value.sentAt + RESEND_WAIT_MS - Date.now();

/** Runs one step at a time, and shows why it failed. */
async function attempt(work: () => Promise<Result>): Promise<void> {
  if (isBusy.peek()) return;
  isBusy.value = true;
  // Cleared before the work and not after it, so that a notice set by the work, such as the one
  // for a new code, stays on screen.
  clearAlert();
  // The flag is released even if the work throws; otherwise every later attempt would return at
  // once.
  const result = await work().finally(() => (isBusy.value = false));
  if (!result.ok) setError(shownReason(result));
}

async function requestCode(resend: boolean): Promise<Result> {
  const email = typedAddress.value.trim();
  const result = await mailCall('POST /mail/auth/otp/start', { body: { email, resend } });
  // A failed request changes nothing here, so an earlier challenge and the code typed for it
  // remain.
  if (!result.ok) return result;
  const { challengeId, maskedDestination } = result.data;
  challenge.value = { challengeId, masked: maskedDestination || email, sentAt: Date.now() };
  typedCode.value = '';
  step.value = 'otp';
  if (resend) setNotice(lang('A new code is on its way.', 'Msimbo mpya umetumwa.'));
  return result;
}

async function enter(signedIn: Result<MailSignIn>, { askSender }: { askSender: boolean }): Promise<Result> {
  if (!signedIn.ok) return signedIn;
  const { token, firstInbox } = signedIn.data;
  // A successful reply without a token cannot begin a session, so it is reported as a failed
  // request.
  if (!token) return failWith('request_failed');
  beginMailSession(token);
  const account = await loadAccount();
  if (!account.ok) return account;

  if (firstInbox?.outcome === 'seeded') seededMailbox.value = firstInbox.email ?? '';
  if (askSender) await loadProfiles([typedAddress.value]);
  // Only a password sign-in asks for a name, and only after the profiles were loaded. Until the
  // name is given, isInApp is not set here.
  if (askSender && !senderNameFor(typedAddress.value)) step.value = 'sender';
  else isInApp.value = true;
  return account;
}

export const identify = () =>
  attempt(async () => {
    const result = await mailCall('POST /mail/auth/identify', { body: { email: typedAddress.value.trim() } });
    // This calls requestCode directly: resendCode goes through attempt, which would return at once
    // because this attempt still holds isBusy.
    if (result.ok && result.data.kind === 'admin') return requestCode(false);
    if (result.ok) step.value = 'password';
    return result;
  });

export const resendCode = () => attempt(() => requestCode(true));

export const signInByPassword = (password: string) =>
  attempt(async () => {
    const body = { email: typedAddress.value.trim(), password };
    return enter(await mailCall('POST /mail/auth/password', { body }), { askSender: true });
  });

export const signInByCode = () =>
  attempt(async () => {
    // Blanks from empty boxes and separators in a pasted code are dropped: '123 456' is sent as
    // 123456.
    const code = typedCode.value.replaceAll(/\D/g, '').slice(0, CODE_LENGTH);
    const body = { challengeId: challenge.value.challengeId, code };
    // After a lost reply the next press gets the first one's answer: the code itself is already spent.
    const signedIn = await askOnce(() => mailCall('POST /mail/auth/otp/verify', { body }));
    return enter(signedIn, { askSender: false });
  });

export const giveSenderName = (name: string) =>
  attempt(async () => {
    if (!name.trim()) return failWith('sender_name_required');
    const result = await saveSenderName(typedAddress.value.trim(), name.trim());
    if (result.ok) isInApp.value = true;
    return result;
  });

/**
 * The typed address stays, so it can be corrected instead of written again.
 */
export function changeAddress(): void {
  clearAlert();
  step.value = 'login';
}
