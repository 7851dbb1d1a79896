/*
 * Stores and checks members' passwords, one salted scrypt hash for each member in each company.
 * Setting one replaces the last, and checking one hashes the attempt with the stored salt. The
 * salt goes into scrypt as its hex text, and both sides must keep to that or no stored password
 * would match.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import * as v from 'valibot';
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * The upper limit bounds how much text a request can have hashed.
 */
export const newPassword = v.pipe(
  v.string(),
  v.minLength(
    SHORTEST_PASSWORD,
    inBoth(['Use a password of at least 8 characters.', 'Tumia nenosiri lenye angalau herufi 8.']),
  ),
  v.maxLength(1024),
);

/** Apart from the member's record, which is sent to pages whole. */
const passwords = defineCollection<{ userId: string; salt: string; hash: string }, 'userId'>({
  name: 'passwords',
  module: 'auth',
  noun: 'password',
  idField: 'userId',
  inBackups: false,
});

export function setPassword(context: TenantContext, userId: string, password: string): void {
  const salt = randomBytes(16).toString('hex');
  // The member's id is the record's id, so the old record has to go before the new one is
  // inserted.
  forgetPassword(context, userId);
  passwords.insert(context, { userId, salt, hash: scryptSync(password, salt, 32).toString('hex') });
}

export function hasPassword(context: TenantContext, userId: string): boolean {
  return passwords.find(context, userId) !== undefined;
}

export function isPassword(context: TenantContext, userId: string, attempt: string): boolean {
  const stored = passwords.find(context, userId);
  // Both hashes are 32 bytes long, and timingSafeEqual throws on unequal lengths. A member without
  // a password matches no attempt.
  return stored !== undefined && timingSafeEqual(scryptSync(attempt, stored.salt, 32), Buffer.from(stored.hash, 'hex'));
}

export function forgetPassword(context: TenantContext, userId: string): void {
  if (hasPassword(context, userId)) passwords.remove(context, userId);
}
