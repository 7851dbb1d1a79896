import { api, type Query, type Result } from '../request.ts';

/** A file from our own server, fetched with the session. Like `api.get`, it leaves out `/api` and never rejects. */
export function fetchFile(path: string, query: Query = {}): Promise<Result<Blob>> {
  return api.get<Blob>(path, { query, as: 'file' });
}
