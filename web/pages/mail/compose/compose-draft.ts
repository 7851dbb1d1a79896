import { signal } from '@preact/signals';
import type { OutgoingFile, Recipients } from '#contract/mail/outgoing-letter.ts';
import type { LetterAddress } from '../attachments/fetch-attachment.ts';
import { onSessionEnd } from '../session/mail-session.ts';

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
export const parkedDrafts = signal<ComposeDraft[]>([]);

type ReadLetter = () => ComposeDraft | undefined;

let readOpenLetter: ReadLetter | undefined;
let interrupted: { person: string | undefined; letters: ComposeDraft[] } | undefined;

/** For the compose sheet, whose letter must outlast the session. Answers the function that ends it. */
export function followOpenLetter(read: ReadLetter): () => void {
  readOpenLetter = read;
  return () => (readOpenLetter = undefined);
}

onSessionEnd((ending, person) => {
  const letters = [...parkedDrafts.peek(), readOpenLetter?.()].filter((letter) => letter !== undefined);
  interrupted = ending === 'expired' ? { person, letters } : undefined;
  parkedDrafts.value = [];
});

/** For a letter whose saving met the end of the session. */
export function interruptLetter(letter: ComposeDraft): void {
  interrupted?.letters.push(letter);
}

/** Gives back the letters that the end of the last session interrupted, if they are this person's. */
export function resumeLetters(person: string | undefined): void {
  if (interrupted?.person === person) parkedDrafts.value = interrupted?.letters ?? [];
  interrupted = undefined;
}

export function blankDraft(from: string): ComposeDraft {
  return { from, to: '', cc: '', bcc: '', subject: '', html: '', attachments: [], includeSignature: true };
}
