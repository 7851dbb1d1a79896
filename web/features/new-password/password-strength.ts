/*
 * Rates a password for the strength meter and separately checks the length rule that can refuse
 * it.
 */
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { lang } from '#core/language.ts';

/** From 0 to 4. It only advises: the one rule is the length. */
export function passwordScore(password: string): number {
  // One point for each test passed. "Abcdefghij12" has 12 characters, both cases and digits, so it
  // scores 4. Spaces and accented letters also pass the last test.
  return [
    password.length >= SHORTEST_PASSWORD,
    password.length >= 12,
    /[A-Z]/.test(password) && /[a-z]/.test(password),
    /[^A-Za-z]/.test(password),
  ].filter(Boolean).length;
}

export function strengthOf(score: number) {
  if (score <= 1) return { level: 'weak', label: lang('Weak', 'Nenosiri dhaifu') };
  if (score === 2) return { level: 'medium', label: lang('Fair', 'Wastani') };
  return { level: 'strong', label: score === 3 ? lang('Good', 'Nzuri') : lang('Strong!', 'Nzuri sana!') };
}

export function passwordProblem(password: string): string | undefined {
  if (password.length >= SHORTEST_PASSWORD) return undefined;
  // The 8 is written out, so it must be changed together with SHORTEST_PASSWORD.
  return lang('Use a password of at least 8 characters.', 'Tumia nenosiri lenye angalau herufi 8.');
}
