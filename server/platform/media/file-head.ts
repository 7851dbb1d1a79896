import { closeSync, openSync, readSync } from 'node:fs';

const HEAD_BYTES = 4096;

export function readHead(path: string, position = 0): Buffer {
  const file = openSync(path, 'r');
  try {
    const bytes = Buffer.alloc(HEAD_BYTES);
    return bytes.subarray(0, readSync(file, bytes, 0, HEAD_BYTES, position));
  } finally {
    closeSync(file);
  }
}

/** The duration element holds milliseconds, as a float of four or eight bytes. */
function webmSeconds(path: string): number | undefined {
  const head = readHead(path);
  const [short, long] = [head.indexOf('448984', 0, 'hex'), head.indexOf('448988', 0, 'hex')];
  if (long >= 0) return head.readDoubleBE(long + 3) / 1000;
  return short >= 0 ? head.readFloatBE(short + 3) / 1000 : undefined;
}

/** The movie header may stand after the frames, so the boxes before it are stepped over. */
function mp4Seconds(path: string): number | undefined {
  for (let position = 0, boxes = 0; boxes < 50; boxes += 1) {
    const box = readHead(path, position);
    if (box.toString('latin1', 4, 8) === 'moov') {
      const header = box.subarray(box.indexOf('mvhd') + 4);
      const isWide = header[0] === 1;
      return isWide
        ? Number(header.readBigUInt64BE(24)) / header.readUInt32BE(20)
        : header.readUInt32BE(16) / header.readUInt32BE(12);
    }
    position += box.readUInt32BE(0) === 1 ? Number(box.readBigUInt64BE(8)) : box.readUInt32BE(0);
  }
  return undefined;
}

/** The length that a video's own header gives. A recording or a damaged file may give none. */
export function videoSeconds(path: string, type: string): number | undefined {
  if (!type.startsWith('video/')) return undefined;
  try {
    return (type === 'video/webm' ? webmSeconds(path) : mp4Seconds(path)) || undefined;
  } catch {
    return undefined;
  }
}
