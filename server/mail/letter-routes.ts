/*
 * Serves a mailbox's folders and letters: listing, reading, flagging, filing and trashing.
 * Handlers first resolve the mailbox or folder through openMailbox or openFolder, then give the
 * result to the hosting functions that read or change letters. A UID counts only within its
 * mailbox and folder, so the two travel together. List rows carry a short preview in place of the
 * bodies, while reading one letter adds the bodies, what safeBody makes of the HTML, and numbered
 * attachments.
 */
import * as v from 'valibot';
import { trimmedText, wholeNumber } from '#contract/field-shapes.ts';
import { type FolderRow, type MailMessage, SEEN } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import {
  flagLetters,
  type HostLetter,
  hostLetters,
  moveLetters,
  purgeLetters,
} from '#server/outside/hosting/letters.ts';
import { addFolder, FOLDERS } from '#server/outside/hosting/mailboxes.ts';
import { refuse } from '#server/platform/refuse.ts';
import { plainText } from '#server/platform/safe-article.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { type MailContext, mailRoute } from './mail-people.ts';
import { safeBody } from './safe-html.ts';
import { openFolder, openMailbox } from './seats.ts';

const PREVIEW_LENGTH = 160;
/** Enough of a letter for its preview, with its character references still spelt out. */
const PREVIEW_SOURCE = 1000;
/**
 * One to 60 characters, with no dot, slash, backslash, wildcard, double quote or control
 * character: 'Tenders' passes, 'a/b' does not.
 */
const FOLDER_NAME = /^[^./\\*%"\p{Cc}]{1,60}$/u;
const DONE = { ok: true };

function previewOf({ bodyText = '', bodyHtml = '' }: HostLetter['content']): string {
  const tidy = (text: string) => text.replaceAll(/\s+/g, ' ').trim();
  // Style and script elements go with their contents. Each match becomes a space, so that words in
  // neighbouring elements do not run together.
  const words = tidy(bodyText || bodyHtml.replaceAll(/<(style|script)\b[^]*?<\/\1>|<[^<>]*>/gi, ' '));
  // Tidied a second time because decoding can bring in new white space, such as a non-breaking
  // space.
  return tidy(bodyText ? words : plainText(words.slice(0, PREVIEW_SOURCE))).slice(0, PREVIEW_LENGTH);
}

function asRow({ uid, flags, size, content, attachments }: HostLetter): MailMessage {
  // Takes both bodies out, so that a page of rows does not carry the full text of its letters.
  const { bodyText: _text, bodyHtml: _html, ...headers } = content;
  return {
    ...headers,
    uid,
    flags,
    size,
    preview: previewOf(content),
    hasAttachments: attachments.length > 0,
    attachmentCount: attachments.length,
    attachmentNames: attachments.map(({ filename }) => filename),
  };
}

/**
 * The order of the spreads matters: content puts back the bodies that asRow dropped, then the
 * fields from safeBody override any of the same name. The index is the attachment's position in
 * the letter.
 */
function asLetter(letter: HostLetter): MailMessage {
  const attachments = letter.attachments.map((file, index) => ({ ...file, index }));
  return { ...asRow(letter), ...letter.content, ...safeBody(letter.content.bodyHtml), attachments };
}

/**
 * Sorts by UID, highest first. A letter moved back into a folder takes a new UID there, so it
 * lists above older arrivals.
 */
function newestRows(context: MailContext, query: Partial<MailPlace> & Parameters<typeof pagingOf>[0]) {
  const order = { ...pagingOf(query, { most: 5000 }), orderBy: 'uid', descending: true } as const;
  const { rows, total } = hostLetters.page(context, openFolder(context, query), order);
  return { messages: rows.map(asRow), total };
}

/**
 * A UID that is not a number becomes 0, below the 1 at which the UIDs accepted in request bodies
 * start, so it ends in the same refusal as an absent letter.
 */
export function letterAt(context: MailContext, place: MailPlace, uid: string): HostLetter {
  return hostLetters.findBy(context, { ...place, uid: Number(uid) || 0 }) ?? refuseAsMissing('message');
}

const listFolders = mailRoute('GET /mail/messenger/folders', (context) => {
  const { address, folders } = openMailbox(context, context.query.mailbox);
  const rows = folders.map(({ name, specialUse }): FolderRow => {
    // Runs one count for each folder, so the cost grows with the number of folders.
    return { name, specialUse, unseen: hostLetters.count(context, { mailbox: address, folder: name, seen: false }) };
  });
  // Custom folders are those without a special use; they appear in both lists.
  return { folders: rows, customFolders: rows.filter(({ specialUse }) => !specialUse) };
});

const folderInput = v.object({ mailbox: v.string(), name: trimmedText });

const createFolder = mailRoute('POST /mail/messenger/folders', { body: folderInput }, (context) => {
  const mailbox = openMailbox(context, context.body.mailbox);
  if (!FOLDER_NAME.test(context.body.name))
    refuse(400, 'invalid_folder_name', ['A folder cannot have this name.', 'Folda haiwezi kuwa na jina hili.']);
  addFolder(context, mailbox, context.body.name);
  return DONE;
});

const listLetters = mailRoute('GET /mail/messenger/messages', (context) => newestRows(context, context.query));
const listLatest = mailRoute('GET /mail/messenger/latest', (context) => newestRows(context, context.query));

const readLetter = mailRoute('GET /mail/messenger/messages/:uid', (context) => {
  const place = openFolder(context, context.query);
  const letter = letterAt(context, place, context.params.uid);
  // Peeking returns the letter without marking it, and a letter already seen needs no second
  // write.
  if (letter.seen || context.query.peek === '1') return { message: asLetter(letter) };
  // Falls back to the letter as first read if flagging returns no row.
  const [read = letter] = flagLetters(context, place, [letter.uid], { add: [SEEN], remove: [] });
  return { message: asLetter(read) };
});

const place = { mailbox: v.string(), folder: v.string() };
/**
 * At least one UID and at most 5000, the same figure that newestRows gives pagingOf.
 */
const uids = v.pipe(v.array(wholeNumber(1)), v.nonEmpty(), v.maxLength(5000));
/**
 * A flag is an optional backslash or dollar sign and then 1 to 40 word characters, such as
 * '$Forwarded'. Either list may be empty, and each holds at most 20.
 */
const flags = v.pipe(v.array(v.pipe(v.string(), v.regex(/^[\\$]?\w{1,40}$/))), v.maxLength(20));
const patch = { add: flags, remove: flags };
const letters = { body: v.object({ ...place, uids }) };

const flagOne = mailRoute(
  'POST /mail/messenger/messages/:uid/flags',
  { body: v.object({ ...place, ...patch }) },
  (context) => {
    const opened = openFolder(context, context.body);
    // Looks the letter up first, so that an unknown UID is refused as missing before any flag is
    // changed.
    const { uid } = letterAt(context, opened, context.params.uid);
    return { flags: flagLetters(context, opened, [uid], context.body)[0]?.flags };
  },
);

const flagMany = mailRoute(
  'POST /mail/messenger/messages/flags',
  { body: v.object({ ...place, ...patch, uids }) },
  (context) => {
    flagLetters(context, openFolder(context, context.body), context.body.uids, context.body);
    return DONE;
  },
);

function moveTo(context: MailContext, chosen: MailPlace & { uids: number[] }, toFolder: string) {
  moveLetters(context, openFolder(context, chosen), chosen.uids, toFolder);
  return DONE;
}

/**
 * These three differ only in their destination. Unarchiving goes to the inbox, wherever the letter
 * was before it was archived.
 */
const filings = [
  mailRoute('POST /mail/messenger/messages/archive', letters, (context) =>
    moveTo(context, context.body, FOLDERS.archive),
  ),
  mailRoute('POST /mail/messenger/messages/unarchive', letters, (context) =>
    moveTo(context, context.body, FOLDERS.inbox),
  ),
  mailRoute('POST /mail/messenger/messages/spam', letters, (context) => moveTo(context, context.body, FOLDERS.junk)),
];

const moveInput = v.object({ mailbox: v.string(), fromFolder: v.string(), toFolder: v.string(), uids });

/**
 * The body says fromFolder where openFolder reads folder, so it is renamed on the way.
 */
const move = mailRoute('POST /mail/messenger/messages/move', { body: moveInput }, (context) =>
  moveTo(context, { ...context.body, folder: context.body.fromFolder }, context.body.toFolder),
);

const trash = mailRoute('POST /mail/messenger/messages/trash', letters, (context) => {
  const opened = openFolder(context, context.body);
  // Trashing a letter already in the trash deletes it instead of moving it. The reply says which
  // happened, so that a client can tell the two apart.
  const purged = opened.folder === FOLDERS.trash;
  if (purged) purgeLetters(context, opened, context.body.uids);
  else moveLetters(context, opened, context.body.uids, FOLDERS.trash);
  return { purged };
});

export const letterRoutes = [
  listFolders,
  createFolder,
  listLetters,
  listLatest,
  readLetter,
  flagOne,
  flagMany,
  ...filings,
  move,
  trash,
];
