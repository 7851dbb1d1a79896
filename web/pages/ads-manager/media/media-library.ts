/*
 * Keeps the media library and carries files into it. `sendMedia` filters the files and runs
 * `uploadOne` for each, which measures the file, uploads it and adds the result to the library,
 * while `uploadsInFlight` tells the screens how far it is. `sendMedia` only returns its report, so
 * a caller can join several into one `tellOfUploads`; `uploadMedia` is the short way that reports
 * at once.
 */
import { signal } from '@preact/signals';
import type { FileDimensions } from '#contract/ads-manager/media-requests.ts';
import { ADS_MEDIA_TYPES, type AdsMedia } from '#contract/ads-manager/media.ts';
import { dotted } from '#core/dotted.ts';
import { loadPicture } from '#core/files/pictures.ts';
import { uploadWithProgress } from '#core/files/upload.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { adsData, adsScope, perClient } from '../ads-data.ts';

export const mediaLibrary = perClient(() => createResource(() => adsData.rows('GET /ads-manager/media', 'media?')));
export const mediaSpecs = createResource(() => adsData.rows('GET /ads-manager/media/specs', 'specs'));

/** For each upload in flight, how much of it has gone, from 0 to 1. */
export const uploadsInFlight = signal<ReadonlyMap<File, number>>(new Map());

/**
 * New items go first, and a known item with the same `mediaId` is replaced, not doubled. If the
 * library has no data yet it is invalidated instead, since storing only the new items would make
 * them look like the whole library.
 */
export function addToLibrary(added: readonly AdsMedia[], library = mediaLibrary()): void {
  const isOther = ({ mediaId }: AdsMedia) => !added.some((media) => media.mediaId === mediaId);
  if (library.data) library.update((known) => [...added, ...known.filter(isOther)]);
  else library.invalidate();
}

/**
 * Does not reject: a video the browser cannot read gives empty dimensions, and the upload goes
 * ahead without them.
 */
function measureVideo(address: string): Promise<FileDimensions> {
  const video = Object.assign(document.createElement('video'), { preload: 'metadata', src: address });
  return new Promise((resolve) => {
    video.addEventListener('error', () => resolve({}));
    video.addEventListener('loadedmetadata', () => {
      // A stream's duration can be infinite or NaN; it becomes 0 here, which `measure` turns into
      // undefined.
      const durationSec = Number.isFinite(video.duration) ? Math.round(video.duration) : 0;
      resolve({ width: video.videoWidth, height: video.videoHeight, durationSec });
    });
  });
}

async function measurePicture(address: string): Promise<FileDimensions> {
  const picture = await loadPicture(address);
  return { width: picture?.naturalWidth, height: picture?.naturalHeight };
}

async function measure(file: File): Promise<FileDimensions> {
  const address = URL.createObjectURL(file);
  const { width, height, durationSec } = await (file.type.startsWith('video/') ? measureVideo : measurePicture)(
    address,
  );
  // Only after measuring, because the element loads from this address. Left unrevoked, it would
  // keep the file referenced as long as the page lives.
  URL.revokeObjectURL(address);
  return { width: width || undefined, height: height || undefined, durationSec: durationSec || undefined };
}

function noteProgress(file: File, share: number | undefined): void {
  // A signal notices a new value, not a change inside the old one, so the map is copied each time.
  // An undefined share removes the file.
  const uploads = new Map(uploadsInFlight.value);
  if (share === undefined) uploads.delete(file);
  else uploads.set(file, share);
  uploadsInFlight.value = uploads;
}

async function uploadOne(file: File): Promise<AdsMedia[]> {
  // Taken before the first await, so that a change of client during the upload cannot pair this
  // file with another client's library.
  const [scope, library] = [adsScope(), mediaLibrary()];
  // Set before measuring, so the placeholder shows from the start.
  noteProgress(file, 0);
  const reply = await uploadWithProgress('POST /ads-manager/media/upload', {
    query: { ...scope, userId: actingUserId(), ...(await measure(file)) },
    form: { file },
    onProgress: ({ sent, total }) => noteProgress(file, sent / total),
  });
  noteProgress(file, undefined);
  // An empty list stands for a failed upload; `sendMedia` counts failures from the difference.
  if (!reply.ok || !reply.data.media) return [];
  const media = { ...reply.data.media, url: reply.data.media.url ?? reply.data.url };
  addToLibrary([media], library);
  return [media];
}

interface UploadReport {
  done?: string | false;
  refused?: string | false | undefined;
}

/** One message, since a second would hide the first. */
export function tellOfUploads(...reports: UploadReport[]): void {
  // A set, so that a refusal shared by several reports is said once. One refusal is enough to make
  // the whole message an error, even beside successes.
  const refusals = new Set(reports.map(({ refused }) => refused).filter(Boolean));
  const text = dotted(...reports.map(({ done }) => done), ...refusals);
  if (text) toast(text, refusals.size > 0 ? 'error' : 'success');
}

/** Uploads the pictures and videos among the files, as they are. `created` are those that reached the library. */
export async function sendMedia(files: readonly File[]): Promise<{ created: AdsMedia[]; report: UploadReport }> {
  const supported = files.filter(({ type }) => ADS_MEDIA_TYPES.includes(type));
  if (supported.length === 0) {
    const refused = lang('No supported image/video files', 'Hakuna picha wala video inayokubalika');
    return { created: [], report: { refused } };
  }
  // The uploads run side by side, yet the results keep the order of the files. If two of three
  // arrive, the report says 2 uploaded and 1 failed.
  const created = (await Promise.all(supported.map(uploadOne))).flat();
  const [done, failed] = [created.length, supported.length - created.length];
  const report = {
    done: done > 0 && lang(`Uploaded ${done} file(s)`, `Faili ${done} zimepakiwa`),
    refused: failed > 0 && lang(`${failed} upload(s) failed`, `Faili ${failed} hazikupakiwa`),
  };
  return { created, report };
}

export async function uploadMedia(files: readonly File[]): Promise<AdsMedia[]> {
  const { created, report } = await sendMedia(files);
  tellOfUploads(report);
  return created;
}

export const idsOf = (items: readonly AdsMedia[]) => items.map(({ mediaId }) => mediaId);
