import { randomBytes } from 'node:crypto';
import { createReadStream, existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join, parse } from 'node:path';
import { sumBy } from '#contract/money.ts';
import { byteStream } from '../byte-stream.ts';
import type { Services, TenantContext } from '../context.ts';
import { type FileContent, fileHeaders, kindOf } from '../files.ts';
import { refuse } from '../refuse.ts';
import { defineCollection, refuseAsMissing } from '../store/collection.ts';
import { readHead, videoSeconds } from './file-head.ts';
import { SpooledFile } from './spooled-form.ts';

const STORE_BYTES = 10 * 1024 ** 3;

interface MediaFile {
  /** Unguessable: whoever knows it may load the file. It also names the file on the disk. */
  mediaId: string;
  url: string;
  filename: string;
  contentType: string;
  size: number;
  seconds?: number | undefined;
}

export const mediaFiles = defineCollection<MediaFile, 'mediaId'>({
  name: 'media-files',
  module: 'social_media',
  noun: 'file',
  idField: 'mediaId',
  indexes: ['mediaId'],
});

function spoolBytes({ mediaDir }: Services, { name, bytes }: FileContent): SpooledFile {
  const file = Object.assign(new SpooledFile(name, '', mediaDir), { size: bytes.length });
  mkdirSync(mediaDir, { recursive: true });
  writeFileSync(file.path, bytes);
  return file;
}

/** WebM and MP4 hold a voice note as they hold a film, so within those the sender's word decides. */
function mediaKindOf({ path, claimedType }: SpooledFile) {
  const kind = kindOf(readHead(path));
  if (!claimedType.startsWith('audio/')) return kind;
  if (kind.type === 'video/webm') return { type: 'audio/webm', ending: 'weba' };
  return kind.type === 'video/mp4' ? { type: 'audio/mp4', ending: 'm4a' } : kind;
}

/** Keeps a picture, a video, a sound or a document on the disk, for anyone who has its `url`. */
export function storeMedia(context: TenantContext, given: SpooledFile | FileContent): MediaFile {
  const file = given instanceof SpooledFile ? given : spoolBytes(context, given);
  if (sumBy(mediaFiles.list(context), ({ size }) => size) + file.size > STORE_BYTES) {
    refuse(413, 'storage_limit_exceeded', ['The media store of 10 GB is full.', 'Hifadhi ya media ya GB 10 imejaa.']);
  }
  const { type, ending } = mediaKindOf(file);
  const mediaId = randomBytes(16).toString('hex');
  const shownName =
    parse(file.name)
      .name.replaceAll(/[^\w-]+/g, '-')
      .slice(0, 60) || 'media';
  const stored = mediaFiles.insert(context, {
    mediaId,
    url: `/media/social-media/${mediaId}/${shownName}.${ending}`,
    filename: file.name,
    contentType: type,
    size: file.size,
    seconds: videoSeconds(file.path, type),
  });
  renameSync(file.path, join(context.mediaDir, mediaId));
  return stored;
}

/** The company's file that an address or a key names. */
export function findMedia(context: TenantContext, address: string): MediaFile | undefined {
  return mediaFiles.find(context, /social-media\/([0-9a-f]{32})\//.exec(address)?.[1]);
}

/** Frees the disk of a file whose record is gone. */
export function unlinkMedia({ mediaDir }: Services, { mediaId }: MediaFile): void {
  rmSync(join(mediaDir, mediaId), { force: true });
}

export function removeMedia(context: TenantContext, file: MediaFile): void {
  mediaFiles.remove(context, file.mediaId);
  unlinkMedia(context, file);
}

/** `bytes=0-99`, `bytes=100-`, or the last hundred as `bytes=-100`. */
function rangeOf(header: string | null, size: number) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (from) return { start: Number(from), end: Math.min(to ? Number(to) : size, size - 1) };
  return to ? { start: Math.max(0, size - Number(to)), end: size - 1 } : undefined;
}

/** A player asks for a video in ranges. */
export function mediaReply(services: Services, mediaId: string, request: Request): Response {
  const file = mediaFiles.acrossTenants(services, { mediaId })[0] ?? refuseAsMissing('file');
  const path = join(services.mediaDir, file.mediaId);
  if (!existsSync(path)) refuseAsMissing('file');
  const range = rangeOf(request.headers.get('range'), file.size);
  if (range && range.start > range.end) {
    return new Response(null, { status: 416, headers: { 'content-range': `bytes */${file.size}` } });
  }
  return new Response(byteStream(createReadStream(path, range)), {
    status: range ? 206 : 200,
    headers: {
      ...fileHeaders(file.contentType, file.filename),
      'accept-ranges': 'bytes',
      'content-length': String(range ? range.end - range.start + 1 : file.size),
      ...(range && { 'content-range': `bytes ${range.start}-${range.end}/${file.size}` }),
    },
  });
}
