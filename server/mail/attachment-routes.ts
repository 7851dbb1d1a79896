/*
 * Sends the attachments of one letter, either a single file chosen by its position or all of them
 * in one zip. Both routes open the folder, find the letter by uid, and hand the bytes to the same
 * download response.
 */
import { zipSync } from 'fflate';
import { safeFileName } from '#contract/files/file-name.ts';
import { attachmentBytes } from '#server/outside/hosting/letters.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { letterAt } from './letter-routes.ts';
import { mailRoute } from './mail-people.ts';
import { openFolder } from './seats.ts';

/** The type is the sender's claim, so the file is never served as a page. */
function download(bytes: Uint8Array<ArrayBuffer>, name: string, type: string): Response {
  // A type with parameters, such as text/csv; charset=utf-8, fails the pattern and goes out as
  // plain bytes. The name is made well formed first because encodeURIComponent throws on half of a
  // surrogate pair.
  return new Response(bytes, {
    headers: {
      'content-type': /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type : 'application/octet-stream',
      'content-length': String(bytes.length),
      'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name.toWellFormed())}`,
      'x-content-type-options': 'nosniff',
      'cache-control': 'no-store',
    },
  });
}

/** A second `Quote.pdf` becomes `Quote (2).pdf`. */
function distinctNames(names: string[]): string[] {
  const taken = new Set<string>();
  return names.map((name) => {
    let free = name;
    // Names are compared in lower case, since some file systems treat Quote.pdf and quote.pdf as
    // one file. The number goes before the last dot, or at the end when there is none: README
    // becomes README (2).
    for (let copy = 2; taken.has(free.toLowerCase()); copy += 1) free = name.replace(/(\.[^.]*)?$/, ` (${copy})$1`);
    taken.add(free.toLowerCase());
    return free;
  });
}

const readAttachment = mailRoute('GET /mail/messenger/messages/:uid/attachment', (context) => {
  const letter = letterAt(context, openFolder(context, context.query), context.params.uid);
  const index = Number(context.query.index ?? 0);
  // An index that is not a number, or is out of range, finds nothing and is refused as missing.
  const { filename, contentType } = letter.attachments[index] ?? refuseAsMissing('attachment');
  return download(attachmentBytes(context, letter, index), safeFileName(filename, 'attachment'), contentType);
});

const readZip = mailRoute('GET /mail/messenger/messages/:uid/attachments.zip', (context) => {
  const letter = letterAt(context, openFolder(context, context.query), context.params.uid);
  if (letter.attachments.length === 0) refuseAsMissing('attachment');
  const names = distinctNames(letter.attachments.map(({ filename }) => safeFileName(filename, 'attachment')));
  // The names become object keys, so two equal names would leave only one file in the zip. Names
  // and bytes are matched by position, which distinctNames keeps.
  const files = Object.fromEntries(names.map((name, index) => [name, attachmentBytes(context, letter, index)]));
  return download(new Uint8Array(zipSync(files, { level: 1 })), 'attachments.zip', 'application/zip');
});

export const attachmentRoutes = [readAttachment, readZip];
