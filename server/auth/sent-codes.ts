import { MINUTE_MS } from '#contract/durations.ts';
import type { Services } from '#server/platform/context.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { CHALLENGE_MINUTES, newCode } from './challenges.ts';
import { forgetTries, requireTries, spendTry } from './tries.ts';

// For pages that name no challenge. All codes of the last minutes are good, or a stranger who asks for another would
// spoil the one that the owner is about to type.
defineTables(`CREATE TABLE IF NOT EXISTS sent_codes (
  receiver TEXT NOT NULL, sealed_code TEXT NOT NULL, expires_at INTEGER NOT NULL
)`);

const asked = (receiver: string) => `asked:${receiver}`;

/** Makes a code for a receiver, such as `borrower-reset:255754000001`. */
export function openCode(services: Services, receiver: string): string {
  requireTries(services, receiver);
  spendTry(services, asked(receiver));
  const code = newCode();
  services.db.run('DELETE FROM sent_codes WHERE expires_at <= ?', Date.now());
  services.db.run(
    'INSERT INTO sent_codes VALUES (?, ?, ?)',
    receiver,
    services.secrets.seal(code),
    Date.now() + CHALLENGE_MINUTES * MINUTE_MS,
  );
  return code;
}

/** A right code is right once, and ends the others. */
export function meetCode(services: Services, receiver: string, typed: string): 'right' | 'wrong' | 'expired' {
  const open = services.db.all<{ sealed_code: string }>(
    'SELECT sealed_code FROM sent_codes WHERE receiver = ? AND expires_at > ?',
    receiver,
    Date.now(),
  );
  if (open.length === 0) return 'expired';
  spendTry(services, receiver);
  if (!open.some(({ sealed_code: sealed }) => services.secrets.open(sealed) === typed)) return 'wrong';
  services.db.run('DELETE FROM sent_codes WHERE receiver = ?', receiver);
  forgetTries(services, receiver);
  forgetTries(services, asked(receiver));
  return 'right';
}
