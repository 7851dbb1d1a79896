/*
 * Turns answers and errors into JSON responses, passing the text through `readable` just before it
 * is sent.
 */
import { readable } from '../language.ts';
import { compress, takesBrotli } from './compress.ts';

export interface JsonReply {
  status: number;
  json: string;
}

const COMPRESS_FROM_LENGTH = 1024;

export function jsonResponse(request: Request, { status, json: text }: JsonReply): Response {
  const json = readable(text);
  const headers = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' };
  // Counted in characters: 1023 go out plain, 1024 are packed if the client takes Brotli.
  if (json.length < COMPRESS_FROM_LENGTH || !takesBrotli(request)) return new Response(json, { status, headers });
  return new Response(compress(json), { status, headers: { ...headers, 'content-encoding': 'br' } });
}

export function errorResponse(status: number, error: string, message: string, details: object = {}): Response {
  const headers = { 'content-type': 'application/json' };
  // `error` and `message` come last, so `details` cannot replace them.
  return new Response(readable(JSON.stringify({ ...details, error, message })), { status, headers });
}
