import { MAX_FILE_MEGABYTES } from '#contract/attorneys/case-records.ts';
import { refuse } from '#server/platform/refuse.ts';

/** Of a file that travels inside a JSON body, as base64 or as a data URL. */
export function fileBytes(text: string): Buffer {
  const bytes = Buffer.from(text.slice(text.indexOf(',') + 1), 'base64');
  if (bytes.length > MAX_FILE_MEGABYTES * 1024 * 1024)
    refuse(413, 'file_too_large', [
      `File too large (max ${MAX_FILE_MEGABYTES} MB).`,
      `Faili ni kubwa mno (isizidi MB ${MAX_FILE_MEGABYTES}).`,
    ]);
  return bytes;
}
