import { PRACTICE_WORDS } from '#contract/farming/manage/practice-words.ts';
import { lang } from '#core/language.ts';

/** A text of the plant library in the reader's language; any other as it was typed. */
export function practiceText(stored: string | null | undefined): string {
  const text = stored ?? '';
  return lang(text, PRACTICE_WORDS[text] ?? text);
}

/** What to store of a text that a form showed through `practiceText`. */
export function storedPracticeText(shown: string): string {
  const text = shown.trim();
  return Object.keys(PRACTICE_WORDS).find((stored) => PRACTICE_WORDS[stored] === text) ?? text;
}
