import { MINUTE_MS } from '#contract/durations.ts';
import { type HostMailbox, isTruePassword } from '#server/outside/hosting/mailboxes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const MOST_MISSES = 5;
const COUNTED_FOR_MS = 10 * MINUTE_MS;

const misses = defineCollection<{ missId: string; address: string; at: number }, 'missId'>({
  name: 'mail-password-misses',
  module: 'mail',
  noun: 'miss',
  idField: 'missId',
  inBackups: false,
});

/** Counts a wrong password, so answer one with `reply`: `refuse` would undo the count. */
export function tryPassword(context: TenantContext, mailbox: HostMailbox, password: string): boolean {
  const { address } = mailbox;
  if (misses.count(context, { address, at: { above: Date.now() - COUNTED_FOR_MS } }) >= MOST_MISSES) {
    refuse(429, 'too_many_attempts', [
      'Too many wrong passwords. Please try again in 10 minutes.',
      'Umekosea nenosiri mara nyingi mno. Tafadhali jaribu tena baada ya dakika 10.',
    ]);
  }
  const isRight = isTruePassword(context, mailbox, password);
  if (isRight) for (const { missId } of misses.list(context, { address })) misses.remove(context, missId);
  else misses.insert(context, { address, at: Date.now() });
  return isRight;
}
