import { batch, type Signal, signal } from '@preact/signals';
import type { MailAccount } from '#contract/mail/account.ts';
import { readStored } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';
import { eraseDeviceMail } from '../cache/device-storage.ts';

type Ending = 'signed-out' | 'expired';
/** `person` is the address of whoever was signed in. */
type EndListener = (ending: Ending, person: string | undefined) => void;

const TOKEN_KEY = 'vexla_mail_token';
const session = createPortalSession({ key: TOKEN_KEY, keptFor: 'device' });
const endListeners: EndListener[] = [];
let generation = 0;

export const mailToken = session.token;

/** Rises at each end of a session, so that a late reply can tell that it belongs to an earlier one. */
export const sessionGeneration = () => generation;

/** For whatever holds something of the person outside a `sessionSignal`. */
export function onSessionEnd(listener: EndListener): void {
  endListeners.push(listener);
}

/** A signal that returns to its first value when the session ends, so that the next person sees nothing of it. */
export function sessionSignal<Value>(initial: Value): Signal<Value> {
  const state = signal(initial);
  onSessionEnd(() => (state.value = initial));
  return state;
}

export const me = sessionSignal<MailAccount | undefined>(undefined);
export const isInApp = sessionSignal(false);

/** The mailbox whose password the server set itself at this sign-in; empty for the one that opens first. */
export const seededMailbox = sessionSignal<string | undefined>(undefined);

export function changeAccount(changes: Partial<MailAccount>): void {
  if (me.value) me.value = { ...me.value, ...changes };
}

export function beginMailSession(token: string): void {
  // A session that was never ended may have left another person's letters here.
  eraseDeviceMail();
  session.keep(token);
}

export function endMailSession(ending: Ending): void {
  generation += 1;
  const person = me.peek()?.user.email;
  batch(() => {
    session.forget();
    for (const listener of endListeners) listener(ending, person);
  });
  eraseDeviceMail();
}

/** Another tab has signed out, or in as someone else. */
export function followOtherTabs(): void {
  addEventListener('storage', () => {
    if (!isInApp.peek() || !session.isOutdated()) return;
    // Without a reload, a letter that is being written here can wait for its writer.
    if (readStored(TOKEN_KEY) === null) return endMailSession('expired');
    eraseDeviceMail();
    void leaveUnasked(() => location.reload());
  });
}
