import { type ListReply, rowsOf } from '../list-reply.ts';
import { mapResult, type Query, type Result } from '../request.ts';
import { companyInQuery } from './company-data.ts';

/** For the routes that expect the company in the query as well as in the token. */
export const tenantApi = companyInQuery.untyped;

/** Reads a list of the company's, whether it comes bare or under `name`. */
export async function readList<Row>(path: string, name: string, query?: Query): Promise<Result<Row[]>> {
  return mapResult(await tenantApi.get<ListReply<Row>>(path, { query }), (reply) => rowsOf(reply, name));
}
