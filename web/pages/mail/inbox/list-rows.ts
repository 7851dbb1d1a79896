/*
 * Derives the rows on screen from the loaded letters, in computed steps: letters are grouped into
 * conversations, narrowed by search and filter, then turned into rows. The same grouping widens a
 * row's uid to the letters an action must reach. The selection is changed here too, since a range
 * depends on the order of the shown rows.
 */
import { computed } from '@preact/signals';
import { isSeen, isStarred, type MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { groupThreads, indexConversations, rowsMatching } from './conversations.ts';
import { shownFolder } from './folder-model.ts';
import { mailFilter, mailSearch, messages, openMailbox, selectedUids } from './inbox-state.ts';

interface MailFilter {
  id: typeof mailFilter.value;
  label: () => string;
  /**
   * Absent when the filter lets everything through.
   */
  matches?: (letter: MailMessage) => boolean;
}

export const MAIL_FILTERS: MailFilter[] = [
  { id: 'all', label: () => lang('All', 'Zote') },
  { id: 'unread', label: () => lang('Unread', 'Mpya'), matches: (letter) => !isSeen(letter) },
  { id: 'starred', label: () => lang('Starred', 'Zenye nyota'), matches: isStarred },
  { id: 'attachments', label: () => lang('Attachments', 'Viambatisho'), matches: (letter) => !!letter.hasAttachments },
];

/** Each draft stands alone: its row opens it for editing, so one behind another could never be finished. */
const peersOf = computed(() =>
  shownFolder.value.kind === 'drafts'
    ? (letter: MailMessage) => [letter]
    : indexConversations(messages.value, openMailbox.value),
);

const conversations = computed(() => groupThreads(messages.value, peersOf.value));

/** A letter's conversation as its row counts it, so that no action reaches into another row. */
export const conversationOf = computed(() => {
  // Maps each listed uid to the letters of its row. A letter outside the list falls back to the
  // peers found for it.
  const shown = new Map(conversations.value.flatMap(({ letters }) => letters.map(({ uid }) => [uid, letters])));
  return (letter: MailMessage) => shown.get(letter.uid) ?? peersOf.value(letter);
});

const everyRow = computed(() => conversations.value.map(({ row }) => row));

/**
 * The lowercase text is prepared once for each set of messages, so a key typed in the search only
 * compares.
 */
const searchable = computed(() =>
  messages.value.map((letter) => ({ letter, words: `${letter.subject ?? ''} ${letter.from ?? ''}`.toLowerCase() })),
);

export const searchedLetters = computed(() => {
  const text = mailSearch.value.trim().toLowerCase();
  // Blank text is part of every string, so without a search every letter passes.
  return searchable.value.filter(({ words }) => words.includes(text)).map(({ letter }) => letter);
});

export const shownListRows = computed(() => {
  const matches = MAIL_FILTERS.find(({ id }) => id === mailFilter.value)?.matches;
  const matching = matches ? searchedLetters.value.filter(matches) : searchedLetters.value;
  // Nothing was left out, so the rows already built serve again, as the same array.
  if (matching.length === messages.value.length) return everyRow.value;
  const wanted = new Set(matching);
  return rowsMatching(conversations.value, (letter) => wanted.has(letter));
});

/** Every letter of the conversations that these rows stand for. */
export function threadUidsFor(uids: number[]): number[] {
  const byUid = new Map(messages.value.map((letter) => [letter.uid, letter]));
  // A uid that is not loaded goes on as a bare letter with nothing but its uid.
  const widened = uids.flatMap((uid) => conversationOf.value(byUid.get(uid) ?? { uid }).map((peer) => peer.uid));
  // Two uids of one conversation widen to the same letters, and the set keeps each once.
  return [...new Set(widened)];
}

/**
 * The row toggled last, whether that ticked or cleared it.
 */
let anchorUid: number | undefined;

/** With `asRange`, adds every row from the one ticked last to this one. */
export function toggleUidSelected(uid: number, asRange = false): void {
  const selected = selectedUids.value;
  const shown = shownListRows.value.map((row) => row.uid);
  // The old anchor must be read before the next line replaces it. With 9, 7, 5, 3 shown and 7 as
  // anchor, Shift on 3 gives the ends 1 and 3, and the slice adds 7, 5 and 3. An anchor that is
  // unset or no longer shown gives -1, and the click becomes a plain toggle.
  const ends = [shown.indexOf(anchorUid ?? 0), shown.indexOf(uid)];
  anchorUid = uid;
  if (asRange && selected.length > 0 && !ends.includes(-1)) {
    selectedUids.value = [...new Set([...selected, ...shown.slice(Math.min(...ends), Math.max(...ends) + 1)])];
  } else {
    selectedUids.value = selected.includes(uid) ? selected.filter((other) => other !== uid) : [...selected, uid];
  }
}
