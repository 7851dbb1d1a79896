import type { Signer } from '#contract/filing-pro/business-document.ts';
import { textIn } from './ai-replies.ts';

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

type Source = Record<string, unknown>;

export const signatoryIn = (sources: readonly Source[]) =>
  sources.map(({ signatureName }) => textIn(signatureName)).find(Boolean) ?? '';

/** The signatures that settings and document templates hold. One without a name is that of the first named signatory. */
export function signersIn(sources: readonly Source[]): Signer[] {
  const signers = sources
    .map((source) => ({
      name: signatoryIn([source]) || signatoryIn(sources),
      signatureImage: textIn(source.signatureImageUrl),
    }))
    .filter(({ signatureImage }) => signatureImage);
  return signers.filter((signer) => signer === signers.find(({ name }) => name === signer.name));
}
