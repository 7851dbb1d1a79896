/*
 * Splits the text of a copy field into its email addresses, and words the message that names the
 * parts which are not addresses.
 */
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';

const MOST_NAMED = 5;

function typedParts(text: string): string[] {
  // A separator at either end leaves an empty string, which the filter drops.
  return text.split(/[\s,;]+/).filter(Boolean);
}

/** Each address once, in its first spelling. */
export function copyAddresses(text: string): string[] {
  const addresses = typedParts(text).filter(isEmailAddress);
  const lowered = addresses.map((address) => address.toLowerCase());
  // Keeps a part only at the first place of its lowercase form: for 'A', 'b', 'a' the places found
  // are 0, 1 and 0, so the third is dropped.
  return addresses.filter((address, index) => lowered.indexOf(address.toLowerCase()) === index);
}

export function copyAddressProblem(text: string): string | undefined {
  // Unlike the addresses above, repeats are matched by exact spelling.
  const invalid = [...new Set(typedParts(text).filter((part) => !isEmailAddress(part)))];
  if (invalid.length === 0) return undefined;
  return `${lang('Not a valid email address:', 'Barua pepe si sahihi:')} ${invalid.slice(0, MOST_NAMED).join(', ')}`;
}
