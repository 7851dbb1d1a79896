/** One key frame of one pixel. */
const FRAME = Buffer.from('3001009d012a0100010003003425a400037000fefb940000', 'hex');

/**
 * Writes an id, a size and the content; string parts are read as hex, buffers are taken as they
 * are. Up to 126 bytes the size fits one byte marked with 0x80. Longer content gets two bytes
 * marked with 0x40, so 200 becomes 40 c8, which holds up to 16,382 bytes.
 */
function element(id: string, ...parts: (Buffer | string)[]): Buffer {
  const content = Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'hex') : part)));
  const size = content.length < 127 ? [0x80 + content.length] : [0x40 + (content.length >> 8), content.length & 0xff];
  return Buffer.concat([Buffer.from(id, 'hex'), Buffer.from(size), content]);
}

/** A WebM film that a browser plays: one frame a second. */
export function sampleVideo(seconds: number): Buffer {
  const duration = Buffer.alloc(8);
  duration.writeDoubleBE(seconds * 1000);
  const track = element(
    'ae',
    'd78101',
    '73c58101',
    '838101',
    element('86', Buffer.from('V_VP8')),
    element('e0', 'b08101', 'ba8101'),
  );
  // Each cluster starts at its second in milliseconds, as four bytes: second 2 gives 000007d0.
  const clusters = Array.from({ length: seconds }, (_, second) =>
    element('1f43b675', element('e7', (second * 1000).toString(16).padStart(8, '0')), element('a3', '81000080', FRAME)),
  );
  const content = Buffer.concat([
    element('1549a966', element('2ad7b1', '0f4240'), element('4489', duration)),
    element('1654ae6b', track),
    ...clusters,
  ]);
  // A fixed size field of eight bytes, because 600 clusters of 41 bytes exceed what element can
  // express.
  const segmentHead = Buffer.from(`1853806701${content.length.toString(16).padStart(14, '0')}`, 'hex');
  return Buffer.concat([
    element('1a45dfa3', element('4282', Buffer.from('webm')), '42878102', '42858102'),
    segmentHead,
    content,
  ]);
}
