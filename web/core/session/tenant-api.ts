import { type ListReply, rowsOf } from '../list-reply.ts';
import { createModuleData } from '../module-data.ts';
import { mapResult, type Query, type Result } from '../request.ts';
import { tenantId } from './session-store.ts';

/** For the routes that expect the company in the query as well as in the token. */
export const tenantApi = createModuleData({ supplies: () => ({ tenantId: tenantId() }), alwaysInQuery: true }).untyped;

/** Reads a list of the company's, whether it comes bare or under `name`. */
export async function readList<Row>(path: string, name: string, query?: Query): Promise<Result<Row[]>> {
  return mapResult(await tenantApi.get<ListReply<Row>>(path, { query }), (reply) => rowsOf(reply, name));
}
