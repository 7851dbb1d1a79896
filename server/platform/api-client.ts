/*
 * Turns method calls into `Request` objects for `handle`, so the API can be used without a
 * network. The five verbs go through `call`, which sends, parses the JSON and throws a `Refusal`
 * for a status outside 200 to 299. `withHeaders` leaves its client unchanged and builds a new one
 * over the same `handle`.
 */
import { Refusal } from './refuse.ts';

type Json = Record<string, unknown>;
type Call = <Body = Json>(path: string, body?: unknown) => Promise<Body>;

/** Calls the API as one member. A call answers the reply's JSON, or rejects with its `status` and `error`. */
export interface ApiClient {
  get: Call;
  post: Call;
  put: Call;
  patch: Call;
  delete: Call;
  /** The reply as it is, for files and streams. */
  send(method: string, path: string, body?: unknown): Promise<Response>;
  withHeaders(headers: Record<string, string>): ApiClient;
  inBranch(branchId: string): ApiClient;
}

export function createApiClient(
  handle: (request: Request) => Promise<Response>,
  headers: Record<string, string> = {},
): ApiClient {
  function send(method: string, path: string, body?: unknown): Promise<Response> {
    // A form goes through as it is, so that `Request` can set the multipart boundary. Without a
    // body `JSON.stringify` gives undefined, which becomes null, since a GET may not carry a body.
    const content = body instanceof FormData ? body : (JSON.stringify(body) ?? null);
    return handle(new Request(new URL(path, 'http://localhost'), { method, headers, body: content }));
  }

  const call =
    (method: string): Call =>
    async <Body>(path: string, body?: unknown) => {
      const response = await send(method, path, body);
      const json = (await response.json()) as Body & Json;
      if (response.ok) return json;
      const message = `${method} ${path}: ${String(json.message)}`;
      throw new Refusal(response.status, String(json.error), [message, message], json);
    };
  // A later header replaces an earlier one of the same spelling.
  const withHeaders = (more: Record<string, string>) => createApiClient(handle, { ...headers, ...more });

  return {
    get: call('GET'),
    post: call('POST'),
    put: call('PUT'),
    patch: call('PATCH'),
    delete: call('DELETE'),
    send,
    withHeaders,
    inBranch: (branchId) => withHeaders({ 'x-active-branch': branchId }),
  };
}
