import { type ListReply, rowsOf } from './list-reply.ts';
import { mapResult, type Query, type Result } from './request.ts';
import { tenantApi } from './session/tenant-api.ts';

/** One of the company's lists, whether the reply holds it under `key` or is the list itself. */
export async function readList<Row>(path: string, key: string, query: Query = {}): Promise<Result<Row[]>> {
  const result = await tenantApi.get<ListReply<Row>>(path, { query: { ...query } });
  return mapResult(result, (reply) => rowsOf(reply, key));
}
