/*
 * Draws a text as a QR code in SVG on request, refusing blank or too long texts first so that the
 * encoder gets only what fits.
 */
import { encode } from 'uqr';
import { clamp } from '#contract/numbers.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';

/** The largest code holds 2,953 bytes. */
const MOST_BYTES = 2900;
const DEFAULT_SIZE = 172;

function qrSvg(payload: string, pixels: number): string {
  const { data, size } = encode(payload, { border: 2 });
  // Each dark cell becomes a unit square: x 3, y 5 gives M3 5h1v1h-1z. The viewBox counts in
  // cells, so pixels only scales the picture.
  const squares = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${pixels}" height="${pixels}" viewBox="0 0 ${size} ${size}">` +
    `<rect width="${size}" height="${size}" fill="#fff"/><path d="${squares.join('')}"/></svg>`
  );
}

/** Public, as an `<img>` sends no token; it only draws what it is given. */
export const qrCodeRoute = servePublic('GET /messaging/document-qr', ({ query: { payload, size } }) => {
  // Measured in bytes, as a letter outside ASCII takes more than one.
  if (!payload?.trim() || Buffer.byteLength(payload) > MOST_BYTES) {
    refuse(400, 'invalid_payload', [
      `A QR code needs a text of at most ${MOST_BYTES} bytes.`,
      `Msimbo wa QR unahitaji maandishi ya baiti ${MOST_BYTES} au chini.`,
    ]);
  }
  // A missing, non-numeric or zero size becomes 172; 10 is raised to 64 and 5000 lowered to 1024.
  const pixels = clamp(Math.round(Number(size)) || DEFAULT_SIZE, 64, 1024);
  return new Response(qrSvg(payload, pixels), {
    headers: { 'content-type': 'image/svg+xml', 'cache-control': 'private, max-age=86400' },
  });
});
