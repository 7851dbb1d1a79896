import { compress, takesBrotli } from './compress.ts';

export interface JsonReply {
  status: number;
  json: string;
}

const COMPRESS_FROM_LENGTH = 1024;

export function jsonResponse(request: Request, { status, json }: JsonReply): Response {
  const headers = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' };
  if (json.length < COMPRESS_FROM_LENGTH || !takesBrotli(request)) return new Response(json, { status, headers });
  return new Response(compress(json), { status, headers: { ...headers, 'content-encoding': 'br' } });
}

export function errorResponse(status: number, error: string, message: string, details: object = {}): Response {
  return Response.json({ ...details, error, message }, { status });
}
