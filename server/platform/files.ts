/*
 * Stores uploads as blobs in one table and turns them back into replies. An upload's first bytes
 * decide its type when it is stored, and that stored type later decides whether a browser shows or
 * downloads it. Private files are found by name and tenant together, while pictures stored as
 * public are found by name alone. Rows are only inserted and deleted here, never updated, so a
 * name keeps standing for the same bytes.
 */
import { randomBytes } from 'node:crypto';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Services, TenantContext } from './context.ts';
import { readable } from './language.ts';
import { refuse } from './refuse.ts';
import { defineTables } from './store/database.ts';

// `insertFile` fills the columns by position, so a change to their order must be made there too.
defineTables(`CREATE TABLE IF NOT EXISTS files (
  name TEXT PRIMARY KEY, tenant_id TEXT NOT NULL, original_name TEXT NOT NULL,
  type TEXT NOT NULL, is_public INTEGER NOT NULL, bytes BLOB NOT NULL
)`);

/** A file part of a multipart body: `v.object({ file: uploadedFile })`. */
export const uploadedFile = v.object(
  { name: v.string(), bytes: v.instance(Uint8Array) },
  inBoth(['A file is required.', 'Faili linahitajika.']),
);

export interface FileContent {
  name: string;
  bytes: Uint8Array;
}

export interface StoredFile {
  /** Generated and unguessable; the uploader's own name is never used as an address. */
  fileName: string;
  originalName: string;
  type: string;
  size: number;
}

/**
 * Also the mark by which `fileHeaders` tells a file that must be downloaded.
 */
const DOWNLOAD = { type: 'application/octet-stream', ending: 'bin' };

/** The kinds that are safe to show in a page, told by their first bytes and not by what the sender claims. */
const SHOWN_KINDS = [
  { type: 'image/png', ending: 'png', start: /^89504e47/ },
  { type: 'image/jpeg', ending: 'jpg', start: /^ffd8ff/ },
  { type: 'image/gif', ending: 'gif', start: /^47494638/ },
  { type: 'image/webp', ending: 'webp', start: /^52494646.{8}57454250/ },
  { type: 'image/x-icon', ending: 'ico', start: /^00000100/ },
  { type: 'application/pdf', ending: 'pdf', start: /^25504446/ },
  { type: 'video/webm', ending: 'webm', start: /^1a45dfa3/ },
  // After `ftyp` stands the brand: `qt`, `M4A`, or one of MP4's own (`iso`, `mp4`, `avc`, `M4V`, `3gp`).
  { type: 'video/quicktime', ending: 'mov', start: /^.{8}667479707174/ },
  { type: 'audio/mp4', ending: 'm4a', start: /^.{8}667479704d3441/ },
  { type: 'video/mp4', ending: 'mp4', start: /^.{8}66747970(69736f|6d7034|617663|4d3456|336770)/ },
  { type: 'audio/ogg', ending: 'ogg', start: /^4f676753/ },
  { type: 'audio/wav', ending: 'wav', start: /^52494646.{8}57415645/ },
  { type: 'audio/mpeg', ending: 'mp3', start: /^(494433|fffb|fff3|fff2)/ },
];

/**
 * Twelve bytes make 24 hex digits, so `.{8}` in a pattern skips four bytes. `52494646`, any four
 * bytes, then `57454250` is WebP, while the same start with `57415645` is WAV. An empty or very
 * short file matches nothing and becomes a download.
 */
export function kindOf(bytes: Uint8Array) {
  const head = Buffer.from(bytes.subarray(0, 12)).toString('hex');
  return SHOWN_KINDS.find(({ start }) => start.test(head)) ?? DOWNLOAD;
}

function insertFile({ db, tenantId }: TenantContext, { name, bytes }: FileContent, isPublic: boolean): StoredFile {
  const { type, ending } = kindOf(bytes);
  // Sixteen random bytes give 32 hex digits, so a PNG gets a name of 36 characters. The ending
  // follows the detected kind, not the uploader's name.
  const fileName = `${randomBytes(16).toString('hex')}.${ending}`;
  db.run('INSERT INTO files VALUES (?, ?, ?, ?, ?, ?)', fileName, tenantId, name, type, Number(isPublic), bytes);
  return { fileName, originalName: name, type, size: bytes.length };
}

/** Keeps a private file, which a route of the area hands out with `fileReply`. */
export function storeFile(context: TenantContext, file: FileContent): StoredFile {
  return insertFile(context, file, false);
}

/** Keeps a picture that anyone with its `url` may load, as an `<img>` sends no token. */
export function storePicture(context: TenantContext, file: FileContent): StoredFile & { url: string } {
  // Checked before the insert, so a refused file leaves no row. An SVG has no pattern among the
  // kinds, counts as a download and is refused here.
  if (!kindOf(file.bytes).type.startsWith('image/')) {
    refuse(415, 'unsupported_file_type', [
      'The file must be a PNG, JPEG, GIF or WebP picture.',
      'Faili lazima liwe picha ya PNG, JPEG, GIF au WebP.',
    ]);
  }
  const stored = insertFile(context, file, true);
  return { ...stored, url: `/api/media/${stored.fileName}` };
}

/**
 * A name that is unknown or belongs to another tenant deletes nothing and raises no error.
 */
export function removeFile({ db, tenantId }: TenantContext, fileName: string): void {
  db.run('DELETE FROM files WHERE name = ? AND tenant_id = ?', fileName, tenantId);
}

interface FileRow {
  original_name: string;
  type: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/**
 * Only the fallback type is sent as an attachment. The name is percent-encoded: `ripoti mpya.pdf`
 * becomes `ripoti%20mpya.pdf`. Caching for a year relies on a stored name never getting other
 * bytes.
 */
export function fileHeaders(type: string, name: string) {
  const disposition = type === DOWNLOAD.type ? 'attachment' : 'inline';
  return {
    'content-type': type,
    'content-disposition': `${disposition}; filename*=UTF-8''${encodeURIComponent(readable(name))}`,
    'x-content-type-options': 'nosniff',
    'cache-control': 'private, max-age=31536000, immutable',
  };
}

function toResponse(row: FileRow | undefined): Response {
  // `refuse` throws, so the row is certain to exist below.
  if (!row) refuse(404, 'file_not_found', ['The file was not found.', 'Faili halikupatikana.']);
  return new Response(row.bytes, { headers: fileHeaders(row.type, row.original_name) });
}

/**
 * For code that needs the bytes themselves and not a reply. An empty file comes back as an empty
 * array; only a missing row is refused.
 */
export function readStoredFile({ db, tenantId }: TenantContext, fileName: string): Uint8Array {
  const row = db.first<FileRow>('SELECT * FROM files WHERE name = ? AND tenant_id = ?', fileName, tenantId);
  return row?.bytes ?? refuse(404, 'file_not_found', ['The file was not found.', 'Faili halikupatikana.']);
}

/**
 * Another tenant's file gives the same 404 as one that does not exist.
 */
export function fileReply({ db, tenantId }: TenantContext, fileName: string): Response {
  return toResponse(db.first<FileRow>('SELECT * FROM files WHERE name = ? AND tenant_id = ?', fileName, tenantId));
}

/**
 * No tenant is known here, so `is_public` is the one condition besides the name; a private file
 * answers 404.
 */
export function pictureReply({ db }: Services, fileName: string): Response {
  return toResponse(db.first<FileRow>('SELECT * FROM files WHERE name = ? AND is_public', fileName));
}
