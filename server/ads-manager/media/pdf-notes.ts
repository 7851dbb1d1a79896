import { inflateSync } from 'node:zlib';

const LONGEST_NOTES = 1500;
const LARGEST_STREAM = 2 * 1024 * 1024;
const MOST_STREAMS = 20;

function inflated(stream: string): string {
  try {
    return inflateSync(Buffer.from(stream, 'latin1'), { maxOutputLength: LARGEST_STREAM }).toString('latin1');
  } catch {
    return stream.slice(0, LARGEST_STREAM);
  }
}

/** The plainly written lines at the start of a PDF. Scans and embedded fonts give none. */
export function pdfText(bytes: Uint8Array): string {
  const parts = Buffer.from(bytes).toString('latin1').split('endstream', MOST_STREAMS);
  const streams = parts.map((part) => inflated(part.slice(part.indexOf('stream') + 'stream'.length).trimStart()));
  const lines = streams.join('\n').matchAll(/\(([ -'*-~]{1,500})\)\s*(?:Tj|')/g);
  return Array.from(lines, ([, line]) => line)
    .join(' ')
    .slice(0, LONGEST_NOTES);
}
