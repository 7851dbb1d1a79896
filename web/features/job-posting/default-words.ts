import { defaultFormFields } from '#contract/recruiting/default-form.ts';
import { lang } from '#core/language.ts';

const pairs = new Map<string, [english: string, swahili: string]>();
defaultFormFields((english, swahili) => {
  for (const text of [english, swahili]) pairs.set(text, [english, swahili]);
  return english;
});

/** A question that the company left as it was given follows the reader's language, not the recruiter's. */
export function inReadersLanguage(text: string): string {
  const words = pairs.get(text);
  return words ? lang(...words) : text;
}
