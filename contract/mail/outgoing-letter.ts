import { parseAddress, splitAddressField } from './addresses.ts';

export const MAX_ATTACHMENTS = 20;
export const MAX_FILE_BYTES = 20 * 1024 * 1024;
export const MAX_TOTAL_BYTES = 25 * 1024 * 1024;

export interface OutgoingFile {
  filename: string;
  contentType: string;
  /** In base64. */
  data: string;
}

/** Each as typed: addresses, with or without names, between commas or semicolons. */
export interface Recipients {
  to: string;
  cc: string;
  bcc: string;
}

export interface OutgoingLetter extends Recipients {
  mailbox: string;
  subject: string;
  body: string;
  html: string;
  inReplyTo?: string;
  references?: string[];
  attachments: OutgoingFile[];
}

export const addressesIn = (field: string) => splitAddressField(field).map((piece) => parseAddress(piece).email);

/** Two addresses with only a space between them would be read as a name and one address. */
const isRecipient = (piece: string) =>
  /^[^\s@]+@[^\s@]+$/.test(parseAddress(piece).email) &&
  (piece.includes('<') || !parseAddress(piece).name.includes('@'));

/** The error code of what is wrong with the recipients, if anything. */
export function recipientProblem({ to, cc, bcc }: Recipients): string | undefined {
  if (!to.trim()) return 'recipient_required';
  const isSound = addressesIn(to).length > 0 && [to, cc, bcc].flatMap(splitAddressField).every(isRecipient);
  return isSound ? undefined : 'invalid_recipient';
}
