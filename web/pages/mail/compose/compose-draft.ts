import type { OutgoingFile, Recipients } from '#contract/mail/outgoing-letter.ts';
import type { LetterAddress } from '../attachments/fetch-attachment.ts';
import { sessionSignal } from '../session/mail-session.ts';

export interface DraftFile extends OutgoingFile {
  size: number;
}

export interface ComposeDraft extends Recipients {
  from: string;
  subject: string;
  html: string;
  attachments: DraftFile[];
  includeSignature: boolean;
  inReplyTo?: string;
  references?: string[];
  /** The copy in Drafts that this one was reopened from. */
  stored?: LetterAddress;
}

/** Letters that could not be stored, the latest last. They are kept only while the page is open. */
export const parkedDrafts = sessionSignal<ComposeDraft[]>([]);

export function blankDraft(from: string): ComposeDraft {
  return { from, to: '', cc: '', bcc: '', subject: '', html: '', attachments: [], includeSignature: true };
}
