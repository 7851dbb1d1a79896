import { lang } from '#core/language.ts';
import { api, failureText, isNetworkFailure, mapResult, type Failure, type Query, type Result } from '#core/request.ts';
import { actor, tenantId } from '#core/session/session-store.ts';

const write =
  (send: typeof api.post) =>
  <Data = unknown>(path: string, body: object = {}) =>
    send<Data>(path, { tenantId: tenantId(), ...body });

/** HR's requests name the company: in the query of a read, and in the body of a write. */
export const hrApi = {
  get: <Data>(path: string, query: Query = {}) => api.get<Data>(path, { query: { tenantId: tenantId(), ...query } }),
  post: write(api.post),
  put: write(api.put),
  patch: write(api.patch),
  delete: <Data = unknown>(path: string) => api.delete<Data>(path, undefined, { query: { tenantId: tenantId() } }),
};

/** Reads the list that a reply holds under `key`. */
export async function readList<Row>(path: string, key: string, query?: Query): Promise<Result<Row[]>> {
  return mapResult(await hrApi.get<Partial<Record<string, Row[]>>>(path, query), (reply) => reply[key] ?? []);
}

export function actingUserId(): string {
  return actor.value?.userId ?? 'system';
}

/** Trims the texts, and leaves out the values that are empty. */
export function filledIn(values: object): object {
  const trimmed = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(trimmed.filter(([, value]) => value !== '' && value != null));
}

/** Words a refusal with an opening of its own, as in "Failed: " and the server's reason. */
export function failureAfter(opening: string, noReason: string) {
  return (failure: Failure) =>
    isNetworkFailure(failure) ? lang('Network error', 'Hitilafu ya mtandao') : opening + failureText(failure, noReason);
}
