import { pipeline, Readable } from 'node:stream';
import { byteStream } from '../byte-stream.ts';
import { inLanguage, readable, readersLanguage } from '../language.ts';
import type { LongList } from '../long-list.ts';
import { letOthersIn } from '../turns.ts';
import { compressing, takesBrotli } from './compress.ts';

async function* textOf({ name, portions, rest }: LongList): AsyncGenerator<string> {
  const language = readersLanguage();
  const next = () => inLanguage(language, () => portions.next());
  yield `${JSON.stringify(rest).slice(0, -1)},${JSON.stringify(name)}:[`;
  let separator = '';
  for (let portion = next(); !portion.done; portion = next()) {
    const rows = portion.value.map((row) => JSON.stringify(row)).join(',');
    if (rows) yield readable(separator + rows, language);
    separator ||= rows && ',';
    // oxlint-disable-next-line no-await-in-loop -- others get their turn
    await letOthersIn();
  }
  yield ']}';
}

/** Sends a list while it is read: it is never held whole, and others are answered in between. */
export function longListResponse(request: Request, list: LongList): Response {
  const headers = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' };
  const text = Readable.from(textOf(list), { objectMode: false });
  if (!takesBrotli(request)) return new Response(byteStream(text), { headers });
  // A failure ends the reply half-way, so that nobody takes it for the whole list.
  const packed = pipeline(text, compressing(), () => undefined);
  return new Response(byteStream(packed), { headers: { ...headers, 'content-encoding': 'br' } });
}
