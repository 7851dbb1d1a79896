/*
 * Decodes a base64 data URL to bytes, refusing a malformed head with 400 and an oversized file
 * with 413.
 */
import { refuse } from '#server/platform/refuse.ts';

export function bytesOfDataUrl(dataUrl: string, maxMegabytes: number): Uint8Array {
  const head =
    /^data:[^,]*;base64,/.exec(dataUrl)?.[0] ??
    refuse(400, 'invalid_file', ['The file could not be read.', 'Faili halisomeki.']);
  const bytes = Buffer.from(dataUrl.slice(head.length), 'base64');
  // Measured after decoding: a limit of 1 allows exactly 1,048,576 bytes.
  if (bytes.length > maxMegabytes * 1024 * 1024)
    refuse(413, 'file_too_large', [
      `File too large (max ${maxMegabytes}MB)`,
      `Faili ni kubwa mno (isizidi MB ${maxMegabytes})`,
    ]);
  return bytes;
}
