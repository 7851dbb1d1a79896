import { api, type Query } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

const write =
  (send: typeof api.post) =>
  <Data = unknown>(path: string, body: object = {}) =>
    send<Data>(path, { tenantId: tenantId(), ...body });

/** HR's requests name the company: in the query of a read, and in the body of a write. */
export const hrApi = {
  get: <Data>(path: string, query: Query = {}) => tenantApi.get<Data>(path, { query }),
  post: write(api.post),
  put: write(api.put),
  patch: write(api.patch),
  delete: <Data = unknown>(path: string) => tenantApi.delete<Data>(path),
};

/** Trims the texts, and leaves out the values that are empty. */
export function filledIn(values: object): object {
  const trimmed = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(trimmed.filter(([, value]) => value !== '' && value != null));
}
