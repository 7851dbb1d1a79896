import { randomBytes, randomInt } from 'node:crypto';
import { MINUTE_MS } from '#contract/durations.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import type { Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineTables } from '#server/platform/store/database.ts';

// A challenge comes before any company is known, so it has a table of its own. Its id is stored only
// as a hash and salts the code's, so the table alone does not give a six-digit code away.
defineTables(`CREATE TABLE IF NOT EXISTS challenges (
  id_hash TEXT PRIMARY KEY, purpose TEXT NOT NULL, identifier TEXT NOT NULL, code_hash TEXT NOT NULL,
  attempts_left INTEGER NOT NULL, expires_at INTEGER NOT NULL
)`);

export const CHALLENGE_MINUTES = 10;
export const ATTEMPTS = 5;
const MOST_OPEN_CHALLENGES = 5;

type Purpose =
  | 'sign-in'
  | 'mail-sign-in'
  | 'company-choice'
  | 'password-reset'
  | 'borrower-sign-in'
  | 'borrower-reset'
  | 'customer-sign-in';

export function newCode(): string {
  return String(randomInt(1_000_000)).padStart(6, '0');
}

/** Answers the challenge's id. Without a code, holding the id is the whole proof. */
export function openChallenge({ db }: Services, purpose: Purpose, identifier: string, code = ''): string {
  db.run('DELETE FROM challenges WHERE expires_at <= ?', Date.now());
  const open = db.all('SELECT 1 FROM challenges WHERE purpose = ? AND identifier = ?', purpose, identifier);
  if (open.length >= MOST_OPEN_CHALLENGES) {
    refuse(429, 'too_many_requests', [
      `Too many requests. Please try again in ${CHALLENGE_MINUTES} minutes.`,
      `Maombi ni mengi mno. Tafadhali jaribu tena baada ya dakika ${CHALLENGE_MINUTES}.`,
    ]);
  }

  const id = randomBytes(24).toString('base64url');
  const expiresAt = Date.now() + CHALLENGE_MINUTES * MINUTE_MS;
  db.run(
    'INSERT INTO challenges VALUES (?, ?, ?, ?, ?, ?)',
    hashOf(id),
    purpose,
    identifier,
    hashOf(id + code),
    ATTEMPTS,
    expiresAt,
  );
  return id;
}

/** Spends an attempt, and answers whom the challenge was for if it is met. A challenge is met only once. */
export function meetChallenge({ db }: Services, purpose: Purpose, id: string, code = ''): string | undefined {
  const challenge = db.first<{ identifier: string; code_hash: string }>(
    `UPDATE challenges SET attempts_left = attempts_left - 1
     WHERE id_hash = ? AND purpose = ? AND attempts_left > 0 AND expires_at > ? RETURNING identifier, code_hash`,
    hashOf(id),
    purpose,
    Date.now(),
  );
  if (challenge?.code_hash !== hashOf(id + code)) return undefined;
  db.run('DELETE FROM challenges WHERE purpose = ? AND identifier = ?', purpose, challenge.identifier);
  return challenge.identifier;
}
