interface Size {
  width: number;
  height: number;
}

const FRAME_MARKERS = new Set([0xc0, 0xc1, 0xc2]);

function jpegSize(bytes: Buffer): Size | undefined {
  for (let at = 2; at + 9 <= bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    if (FRAME_MARKERS.has(bytes.readUInt8(at + 1))) {
      return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) };
    }
  }
  return undefined;
}

/** From the first bytes of a PNG, a GIF or a JPEG; nothing where they do not tell. */
export function pictureSize(head: Buffer, contentType: string): Size | undefined {
  if (head.length < 24) return undefined;
  if (contentType === 'image/png') return { width: head.readUInt32BE(16), height: head.readUInt32BE(20) };
  if (contentType === 'image/gif') return { width: head.readUInt16LE(6), height: head.readUInt16LE(8) };
  return contentType === 'image/jpeg' ? jpegSize(head) : undefined;
}
