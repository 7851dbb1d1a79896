/*
 * Turns a request body into a record that the offline queue can store, and back into one that
 * `fetch` accepts: `serialiseBody` runs when a write is queued, `reviveBody` at each replay.
 */
import { base64ToBytes, bytesToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { VexlaNetError } from './net-error.ts';

export interface StoredBody {
  kind: 'text' | 'json' | 'urlencoded' | 'b64';
  value: string;
}

export type PlainData = Record<string, unknown> | unknown[];

export function isPlainData(body: unknown): body is PlainData {
  // The prototype check turns away class instances such as FormData, Blob or Date, which JSON
  // would not carry whole.
  return Array.isArray(body) || (body instanceof Object && Object.getPrototypeOf(body) === Object.prototype);
}

function whyNotQueued(body: unknown): string {
  if (body instanceof FormData) {
    return lang('FormData uploads are not queued offline', 'Fomu zenye faili hazihifadhiwi bila mtandao');
  }
  if (body instanceof Blob) return lang('Blob bodies are not queued offline', 'Mafaili hayahifadhiwi bila mtandao');
  return lang('Unknown body type cannot be queued offline', 'Data ya aina hii haihifadhiwi bila mtandao');
}

export function serialiseBody(body: unknown): StoredBody | null {
  if (body == null) return null;
  if (typeof body === 'string') return { kind: 'text', value: body };
  if (body instanceof ArrayBuffer) return { kind: 'b64', value: bytesToBase64(new Uint8Array(body)) };
  if (body instanceof URLSearchParams) return { kind: 'urlencoded', value: body.toString() };
  if (isPlainData(body)) return { kind: 'json', value: JSON.stringify(body) };
  // Thrown while the row is still being built, so nothing is stored and the caller of `request`
  // gets the error.
  throw new VexlaNetError('unserialisable_body', whyNotQueued(body));
}

export function reviveBody(body: StoredBody | null): BodyInit | undefined {
  switch (body?.kind) {
    case 'text':
    case 'json':
    case 'urlencoded':
      // The content type is not restored here: it travels in the row's stored headers.
      return body.value;
    case 'b64':
      return base64ToBytes(body.value).buffer;
    default:
      return undefined;
  }
}
