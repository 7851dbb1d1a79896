import { pause } from '#core/time/pause.ts';

const PIECE_LENGTH = 128 * 1024;

async function encode(text: string): Promise<Uint8Array<ArrayBuffer>[]> {
  const encoder = new TextEncoder();
  const pieces = [];
  for (let start = 0, end; start < text.length; start = end) {
    end = start + PIECE_LENGTH;
    // A character of two halves stays whole.
    if (/[\uD800-\uDBFF]/.test(text.charAt(end - 1))) end += 1;
    pieces.push(encoder.encode(text.slice(start, end)));
    // A hidden page's timers are slow, and nobody is waiting to click there.
    if (!document.hidden) await pause(0);
  }
  return pieces;
}

/** A long text would hold up the page while the browser copies it: it is made ready in pieces, between which clicks are answered. */
export function sendLongTextsInPieces(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const text = init?.body;
    if (typeof text !== 'string' || text.length <= PIECE_LENGTH || init?.keepalive) return send(input, init);
    const type = new Headers(init?.headers).get('content-type') ?? 'text/plain;charset=UTF-8';
    return send(input, { ...init, body: new Blob(await encode(text), { type }) });
  };
}
