/*
 * Checks a mailbox password against a limited number of tries, counted by address.
 */
import { forgetTries, spendTry } from '#server/auth/tries.ts';
import { type HostMailbox, isTruePassword } from '#server/outside/hosting/mailboxes.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** Refuses who has typed too many wrong ones. */
export function tryPassword(context: TenantContext, mailbox: HostMailbox, password: string): boolean {
  const account = `mailbox:${mailbox.address}`;
  // Spent before the check, so guesses cannot outrun the count; a right password clears it.
  spendTry(context, account);
  const isRight = isTruePassword(context, mailbox, password);
  if (isRight) forgetTries(context, account);
  return isRight;
}
