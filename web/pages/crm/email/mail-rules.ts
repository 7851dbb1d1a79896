/*
 * Holds the limits and small rules that the recipient area, the attachment field and the sending
 * share. Addresses are compared by their lower-case form, while the spelling that came first is
 * kept.
 */
import { formatFileSize, MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';

export const CRM_EMAIL_MAX = 500;
const CRM_EMAIL_MAX_FILES = 10;
const CRM_EMAIL_MAX_BYTES = 20 * MEGABYTE;

export interface Recipient {
  email: string;
  name?: string | undefined;
  phone?: string | undefined;
}

export const addressKey = ({ email }: Recipient) => email.toLowerCase();

/**
 * Splits at commas and semicolons and drops blank pieces: "a; , b" gives "a" and "b". Duplicates
 * and malformed addresses stay in.
 */
export const addressesIn = (to: string) => to.split(/[,;]/).flatMap((piece) => piece.trim() || []);

/** Each address once, as it first occurs. */
export function distinctRecipients(all: Recipient[]): Recipient[] {
  return [...Map.groupBy(all, addressKey).values()].flatMap(([first]) => first ?? []);
}

export const tooManyText = () =>
  lang(
    `Send at most ${CRM_EMAIL_MAX} at a time. Remove a group or send in batches.`,
    `Tuma zisizozidi ${CRM_EMAIL_MAX} kwa mara moja. Ondoa kundi au tuma kwa mafungu.`,
  );

/** A file that is too large by itself is passed over; a full mail ends the taking. */
export function admitFiles<Item extends { name: string; size: number }>(attached: Item[], chosen: Item[]) {
  // A copy, so the caller's list is left unchanged. With 15 MB attached and files of 25, 4 and 3
  // MB chosen, the first is passed over, the second brings the total to 19 MB, and the third would
  // make 22, so the taking ends there. Its refusal replaces the earlier one. Exactly 20 MB is
  // still allowed.
  const files = [...attached];
  let refusal = '';
  for (const file of chosen) {
    const { name, size } = file;
    if (files.length >= CRM_EMAIL_MAX_FILES)
      return {
        files,
        refusal: lang(
          `Attach at most ${CRM_EMAIL_MAX_FILES} files`,
          `Ambatisha mafaili yasiyozidi ${CRM_EMAIL_MAX_FILES}`,
        ),
      };
    if (size > CRM_EMAIL_MAX_BYTES) {
      refusal = lang(
        `${name} is ${formatFileSize(size)}. This email cannot exceed 20 MB.`,
        `${name} ni ${formatFileSize(size)}. Barua pepe hii haiwezi kuzidi MB 20.`,
      );
    } else if (files.reduce((total, other) => total + other.size, size) > CRM_EMAIL_MAX_BYTES) {
      return {
        files,
        refusal: lang(
          `Adding ${name} would put this email over 20 MB`,
          `Ukiongeza ${name}, barua pepe hii itazidi MB 20`,
        ),
      };
    } else {
      files.push(file);
    }
  }
  return { files, refusal };
}
