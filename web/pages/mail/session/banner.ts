import type { Failure } from '#core/requests/request.ts';
import { isSessionError, shownReason } from './mail-call.ts';
import { onSessionEnd, sessionSignal } from './mail-session.ts';

const NOTICE_MS = 6000;
const ERROR_MS = 8000;

type ErrorAction = 'resume' | 'password' | 'wrongpw' | 'host' | 'retry';

const ACTION_CODES: [ErrorAction, string[]][] = [
  ['resume', ['mailbox_stowed']],
  ['password', ['mailbox_password_required', 'mailbox_login_failed']],
  ['wrongpw', ['mailbox_login_failed']],
  ['host', ['service_not_found', 'service_suspended']],
  [
    'retry',
    [
      'service_not_found',
      'network_error',
      'unreadable_response',
      'request_failed',
      'server_error',
      'rate_limited',
      'rate_limit_exceeded',
    ],
  ],
];

/** The code of the error on show, or the server's own sentence. It goes before a notice. */
export const shownError = sessionSignal('');
export const shownNotice = sessionSignal('');

let timer: ReturnType<typeof setTimeout> | undefined;

export function errorActions(code = shownError.value): ErrorAction[] {
  return ACTION_CODES.filter(([, codes]) => codes.includes(code)).map(([action]) => action);
}

export function clearAlert(): void {
  clearTimeout(timer);
  shownError.value = '';
  shownNotice.value = '';
}

/** An error that the person must act on stays; any other leaves by itself. */
export function setError(failure: Failure | string): void {
  if (typeof failure !== 'string' && isSessionError(failure)) return;
  const code = typeof failure === 'string' ? failure : shownReason(failure);
  clearAlert();
  shownError.value = code;
  if (errorActions(code).every((action) => action === 'retry')) timer = setTimeout(clearAlert, ERROR_MS);
}

export function setNotice(text: string): void {
  clearAlert();
  shownNotice.value = text;
  timer = setTimeout(clearAlert, NOTICE_MS);
}

onSessionEnd((ending) => {
  clearAlert();
  if (ending === 'expired') shownError.value = 'session_expired';
});
