import { plainLetters } from '../search-text.ts';
import type { Words } from '../wording.ts';

/** Whoever buys at the counter without giving a name. Stored in English, or in both languages at once. */
export const WALK_IN: Words = ['Walk-in Customer', 'Mteja wa Kawaida'];

/** A customer of that name in the book is somebody else. */
export function isWalkIn(of: { customerId?: string | undefined; customerName?: string | undefined }): boolean {
  const name = plainLetters(of.customerName?.trim() ?? '');
  return !of.customerId && WALK_IN.some((known) => plainLetters(known) === name);
}
