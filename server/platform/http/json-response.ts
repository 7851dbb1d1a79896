import { gzipSync } from 'node:zlib';

export interface JsonReply {
  status: number;
  json: string;
}

const COMPRESS_FROM_LENGTH = 1024;

export function jsonResponse(request: Request, { status, json }: JsonReply): Response {
  const headers = { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' };
  if (json.length < COMPRESS_FROM_LENGTH || !request.headers.get('accept-encoding')?.includes('gzip')) {
    return new Response(json, { status, headers });
  }
  return new Response(gzipSync(json, { level: 4 }), { status, headers: { ...headers, 'content-encoding': 'gzip' } });
}

export function errorResponse(status: number, error: string, message: string, details: object = {}): Response {
  return Response.json({ ...details, error, message }, { status });
}
