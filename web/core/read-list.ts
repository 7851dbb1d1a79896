import { type ListReply, rowsOf } from './list-reply.ts';
import { api, mapResult, type Query, type Result } from './request.ts';
import { tenantId } from './session/session-store.ts';

/** One of the company's lists, whether the reply holds it under `key` or is the list itself. */
export async function readList<Row>(path: string, key: string, query: Query = {}): Promise<Result<Row[]>> {
  const result = await api.get<ListReply<Row>>(path, { query: { tenantId: tenantId(), ...query } });
  return mapResult(result, (reply) => rowsOf(reply, key));
}
