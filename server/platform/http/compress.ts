import { promisify } from 'node:util';
import { type BrotliCompress, brotliCompress, brotliCompressSync, constants, createBrotliCompress } from 'node:zlib';

/** Browsers ask a server on their own machine for Brotli, and any server over HTTPS. */
export const takesBrotli = (request: Request) => request.headers.get('accept-encoding')?.includes('br') ?? false;

/** At this quality a long list is a third smaller than with gzip, and takes no longer. */
const QUALITY = 5;

export function compress(content: string | Uint8Array): Uint8Array<ArrayBuffer> {
  return brotliCompressSync(content, {
    params: { [constants.BROTLI_PARAM_QUALITY]: QUALITY, [constants.BROTLI_PARAM_SIZE_HINT]: content.length },
  });
}

/** A sixteenth smaller, but slow: for what is sent again and again. Another thread does the work. */
export async function compressWell(content: Uint8Array): Promise<Uint8Array<ArrayBuffer>> {
  const params = {
    [constants.BROTLI_PARAM_QUALITY]: content.length < 500_000 ? 11 : 10,
    [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
  };
  return promisify(brotliCompress)(content, { params });
}

/** For a reply that is sent while it is made. Other threads do the work. */
export const compressing = (): BrotliCompress =>
  createBrotliCompress({ params: { [constants.BROTLI_PARAM_QUALITY]: QUALITY } });
