import { randomBytes, randomInt } from 'node:crypto';
import { MINUTE_MS } from '#contract/durations.ts';
import { hashOf } from '#server/platform/company/tokens.ts';
import type { Services } from '#server/platform/context.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { forgetTries, requireTries, spendTry } from './tries.ts';

// A challenge comes before any company is known, so it has a table of its own. Its id is stored only
// as a hash and salts the code's, so the table alone does not give a six-digit code away.
defineTables(`CREATE TABLE IF NOT EXISTS challenges (
  id_hash TEXT PRIMARY KEY, purpose TEXT NOT NULL, identifier TEXT NOT NULL, code_hash TEXT NOT NULL,
  attempts_left INTEGER NOT NULL, expires_at INTEGER NOT NULL
)`);

export const CHALLENGE_MINUTES = 10;
const ATTEMPTS = 5;

type Purpose = 'sign-in' | 'mail-sign-in' | 'company-choice' | 'password-reset';

const asked = (purpose: Purpose, identifier: string) => `asked:${purpose}:${identifier}`;
const answered = (purpose: Purpose, identifier: string) => `${purpose}:${identifier}`;

export function newCode(): string {
  return String(randomInt(1_000_000)).padStart(6, '0');
}

/** Answers the challenge's id. Without a code, holding the id is the whole proof. */
export function openChallenge(services: Services, purpose: Purpose, identifier: string, code = ''): string {
  requireTries(services, answered(purpose, identifier));
  spendTry(services, asked(purpose, identifier));
  const { db } = services;
  db.run('DELETE FROM challenges WHERE expires_at <= ?', Date.now());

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
export function meetChallenge(services: Services, purpose: Purpose, id: string, code = ''): string | undefined {
  const { db } = services;
  const known = db.first<{ identifier: string }>(
    'SELECT identifier FROM challenges WHERE id_hash = ? AND purpose = ? AND expires_at > ?',
    hashOf(id),
    purpose,
    Date.now(),
  );
  if (!known) return undefined;
  const { identifier } = known;
  spendTry(services, answered(purpose, identifier));

  const challenge = db.first<{ code_hash: string }>(
    `UPDATE challenges SET attempts_left = attempts_left - 1
     WHERE id_hash = ? AND attempts_left > 0 RETURNING code_hash`,
    hashOf(id),
  );
  if (challenge?.code_hash !== hashOf(id + code)) return undefined;
  db.run('DELETE FROM challenges WHERE purpose = ? AND identifier = ?', purpose, identifier);
  forgetTries(services, answered(purpose, identifier));
  forgetTries(services, asked(purpose, identifier));
  return identifier;
}
