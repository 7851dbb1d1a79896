// A mail server locks an account that keeps giving a wrong password, so a refused mailbox is left alone for a while.
import { MINUTE_MS } from '#contract/durations.ts';
import { mailboxKey, sameMailbox } from '#contract/mail/account.ts';
import type { Result } from '#core/requests/request.ts';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { setError, shownError } from '../session/banner.ts';
import { errorCode } from '../session/mail-call.ts';
import { sessionSignal } from '../session/mail-session.ts';

export const LOGIN_FAILED = 'mailbox_login_failed';

const LONGEST_PAUSE_MS = 10 * MINUTE_MS;

interface Pause {
  ms: number;
  isOver: boolean;
}

const pauses = sessionSignal<Partial<Record<string, Pause>>>({});

function setPause(mailbox: string, pause: Pause | undefined): void {
  pauses.value = { ...pauses.peek(), [mailboxKey(mailbox)]: pause };
}

export const isPaused = (mailbox: string) => pauses.value[mailboxKey(mailbox)]?.isOver === false;

/** One minute, then two, four, eight and ten. Refusals of requests that were already on their way add nothing. */
export function pauseForLogin(mailbox: string): void {
  if (!shownError.value && sameMailbox(mailbox, currentMailbox())) setError(LOGIN_FAILED);
  if (isPaused(mailbox)) return;
  const earlier = pauses.value[mailboxKey(mailbox)];
  const pause = { ms: earlier ? Math.min(earlier.ms * 2, LONGEST_PAUSE_MS) : MINUTE_MS, isOver: false };
  setPause(mailbox, pause);
  setTimeout(() => {
    if (pauses.value[mailboxKey(mailbox)] === pause) setPause(mailbox, { ...pause, isOver: true });
  }, pause.ms);
}

/** For every request that opens a mailbox unasked. */
export function heedRefusal(mailbox: string, result: Result): void {
  if (!result.ok && errorCode(result) === LOGIN_FAILED) pauseForLogin(mailbox);
}

export const liftPause = (mailbox: string) => setPause(mailbox, undefined);
