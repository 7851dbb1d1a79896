import { requireAccess } from '../company/rights.ts';
import type { MemberContext } from '../context.ts';
import { Reply } from '../route.ts';
import { type MountedRoute, routeTable } from './route-table.ts';

export type RouteCaller = MemberContext & { request: Request };

let table: MountedRoute[] | undefined;

/**
 * Runs another route, such as `POST /api/accounting/customers`, inside this request: with the caller's own token,
 * rights and branch, and that route's validation. A refusal is thrown, and undoes only what that route wrote.
 */
export function callRoute(caller: RouteCaller, address: string, body?: object): object {
  table ??= routeTable();
  const route = table.find(({ method, path }) => `${method} ${path}` === address);
  if (!route) throw new Error(`${address} is not served.`);

  const { url, headers } = caller.request;
  const request = new Request(new URL(route.path, url), { method: route.method, headers });
  const admitted = route.admit(caller, request);
  requireAccess(caller, route);
  const answer = caller.db.transaction(() => admitted.run({ params: {}, query: {}, body, request }));
  return answer instanceof Reply ? answer.body : answer;
}
