import { effect } from '@preact/signals';
import { beginMailSession, mailToken } from '../session/mail-session.ts';
import { stopDelivery } from './background-delivery.ts';
import { persistSession, restoreSession } from './kept-session.ts';
import { checkShellUpdate } from './update-check.ts';

/** The app follows the token from now on, so that it neither keeps a session nor announces letters after its end. */
export function shareSession(): void {
  // A start without a token may only have failed to read the app's copy, which must then stay.
  let hadToken = false;
  effect(() => {
    const token = mailToken.value ?? '';
    if (token || hadToken) void persistSession(token);
    if (!token && hadToken) stopDelivery();
    hadToken = token !== '';
  });
}

export async function armShellUpdate(): Promise<void> {
  const offer = await checkShellUpdate();
  if (offer) (await import('./update-gate.ts')).showMailShellUpdateGate(offer);
}

export async function hydrateMailToken(): Promise<void> {
  const kept = mailToken.peek() ? '' : await restoreSession();
  if (kept) beginMailSession(kept);
}
