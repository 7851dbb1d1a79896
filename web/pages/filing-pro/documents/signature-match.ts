import type { Signer } from '#contract/filing-pro/business-document.ts';

const wordsOf = (name: string): string[] => name.toLowerCase().match(/[\p{L}\d]+/gu) ?? [];
const isWithin = (some: string[], all: string[]) => some.length > 0 && some.every((word) => all.includes(word));

/** A document prints no handwriting rather than the wrong person's, so only one person may fit the name. */
export function signatureForName(name: string, people: readonly Signer[]): string {
  const asked = wordsOf(name);
  const fitting = people.filter(
    (person) =>
      person.signatureImage && (isWithin(asked, wordsOf(person.name)) || isWithin(wordsOf(person.name), asked)),
  );
  const exact = fitting.find((person) => wordsOf(person.name).join(' ') === asked.join(' '));
  return (exact ?? (fitting.length === 1 ? fitting[0] : undefined))?.signatureImage ?? '';
}
