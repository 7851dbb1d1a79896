import { type Query, readResult, type Result, succeed, withQuery } from '../request.ts';

/** A file from our own server, fetched with the session. Like `api.get`, it leaves out `/api` and never rejects. */
export async function fetchFile(path: string, query: Query = {}): Promise<Result<Blob>> {
  try {
    const response = await fetch(withQuery(`/api${path}`, query));
    if (response.ok) return succeed(await response.blob());
    const refusal = await readResult(response);
    const isWorded = !refusal.ok && refusal.data.error !== 'unreadable_response';
    return isWorded ? refusal : { ok: false, status: response.status, data: {} };
  } catch {
    return { ok: false, status: 0, data: { error: 'network_error' } };
  }
}
