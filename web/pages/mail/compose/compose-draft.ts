import { effect, signal } from '@preact/signals';
import type { OutgoingFile, Recipients } from '#contract/mail/outgoing-letter.ts';
import { draftKey, type DraftStore, openDraft } from '#core/drafts/draft-store.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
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
  /** What a forwarded letter holds, and this one does not yet. */
  leftOut?: { letter: LetterAddress; files: { filename: string; contentType: string; index: number }[] };
  /** Names of files that were attached when the page ended. They must be attached again. */
  lostFiles?: string[];
}

const STORING_PAUSE_MS = 1000;

/** Letters that could not be stored, the latest last. */
export const parkedDrafts = signal<ComposeDraft[]>([]);

type ReadLetter = () => ComposeDraft | undefined;

let readOpenLetter: ReadLetter | undefined;
let interrupted: { person: string | undefined; letters: ComposeDraft[] } | undefined;

/** On their way into Drafts. */
const underway = new Set<ComposeDraft>();
/** Waits on this device for whoever is signed in. */
let store: DraftStore<ComposeDraft[]> | undefined;

const openLetters = () => [...parkedDrafts.peek(), readOpenLetter?.()].filter((letter) => letter !== undefined);

/** Files are too large to keep. Without them the letter is no longer the same as its copy in Drafts, which then stays. */
function withoutFiles({ stored, ...letter }: ComposeDraft): ComposeDraft {
  if (letter.attachments.length === 0) return { ...letter, ...(stored && { stored }) };
  return { ...letter, attachments: [], lostFiles: letter.attachments.map(({ filename }) => filename) };
}

function keepLetters(): void {
  const letters = [...underway, ...openLetters()];
  store?.write(letters.length > 0 ? letters.map(withoutFiles) : undefined);
}

keptOnPage.add(() => openLetters().some(({ attachments }) => attachments.length > 0));
effect(() => {
  if (parkedDrafts.value) keepLetters();
});

/** For the compose sheet, whose letter must outlast the page and the session. Answers the function that ends it. */
export function followOpenLetter(read: ReadLetter): () => void {
  const ended = new AbortController();
  let pause: ReturnType<typeof setTimeout> | undefined;
  function keepSoon() {
    clearTimeout(pause);
    pause = setTimeout(keepLetters, STORING_PAUSE_MS);
  }
  readOpenLetter = read;
  document.addEventListener('input', keepSoon, { signal: ended.signal });
  document.addEventListener('visibilitychange', keepLetters, { signal: ended.signal });
  addEventListener('pagehide', keepLetters, { signal: ended.signal });
  return () => {
    clearTimeout(pause);
    ended.abort();
    readOpenLetter = undefined;
    keepLetters();
  };
}

/** Keeps a letter whose sheet has closed, until the server has answered. */
export async function whileStoring<Outcome>(letter: ComposeDraft, work: Promise<Outcome>): Promise<Outcome> {
  underway.add(letter);
  keepLetters();
  const outcome = await work;
  underway.delete(letter);
  keepLetters();
  return outcome;
}

onSessionEnd((ending, person) => {
  keepLetters();
  store = undefined;
  interrupted = ending === 'expired' ? { person, letters: openLetters() } : undefined;
  parkedDrafts.value = [];
});

/** For a letter whose saving met the end of the session. */
export function interruptLetter(letter: ComposeDraft): void {
  interrupted?.letters.push(letter);
}

/**
 * Gives back the letters that the end of the last page or session interrupted, if they are this person's. Those that
 * another open tab is writing stay there.
 */
export async function resumeLetters(person = ''): Promise<void> {
  const opened = openDraft<ComposeDraft[]>(draftKey('letters', `mail:${person}`));
  store = opened;
  const found = opened.read() ?? [];
  const kept = (await opened.leaveToWriter()) ? [] : found;
  if (store !== opened) return;
  // From here on this tab is the one that writes them.
  if (kept.length > 0) opened.write(undefined);
  parkedDrafts.value = interrupted?.person === person ? interrupted.letters : kept;
  interrupted = undefined;
}

export function blankDraft(from: string): ComposeDraft {
  return { from, to: '', cc: '', bcc: '', subject: '', html: '', attachments: [], includeSignature: true };
}
