// The Drafts folder has no place for what a forwarded letter leaves out. This device remembers it by the draft's words.
import { draftKey, storeDrafts, storedDrafts } from '#core/drafts/draft-store.ts';
import { parseBody, squeeze } from '../reader/quoted-history.ts';
import type { ComposeDraft } from './compose-draft.ts';

/**
 * For each mailbox. New entries go to the end and the list is cut from the front, so a 21st letter
 * pushes out the one stored longest ago.
 */
const MOST_KEPT = 20;
const NAME_LENGTH = 300;

interface StoredLetter {
  mailbox: string;
  subject?: string;
  html?: string;
}

const keyOf = ({ mailbox }: StoredLetter) => draftKey('left-out', `mail:${mailbox}`);

/**
 * The first 300 characters of subject and body text are the identity of a draft. A change within
 * them makes it another letter, while drafts that differ only later share one entry.
 */
const nameOf = ({ subject = '', html = '' }: StoredLetter) =>
  squeeze(`${subject} ${parseBody(html).textContent}`).slice(0, NAME_LENGTH);

export function rememberLeftOut(letter: StoredLetter, leftOut: ComposeDraft['leftOut']): void {
  const [id, kept] = [nameOf(letter), storedDrafts(keyOf(letter))];
  const others = kept.filter((draft) => draft.id !== id);
  const own = leftOut ? [{ id, value: JSON.stringify(leftOut) }] : [];
  // Without leftOut the old entry is removed, and storage is written only if there was one.
  if (leftOut || others.length < kept.length) storeDrafts(keyOf(letter), [...others, ...own].slice(-MOST_KEPT));
}

export function rememberedLeftOut(letter: StoredLetter): ComposeDraft['leftOut'] {
  const id = nameOf(letter);
  const kept = storedDrafts(keyOf(letter)).find((draft) => draft.id === id);
  return kept && JSON.parse(kept.value);
}
