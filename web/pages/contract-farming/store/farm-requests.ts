import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';

/** Requests that name no company. A push of the farm records changes nothing else that the page has read. */
export const manageData = createModuleData({
  changes: {
    '/contract-farming/fm-blob': [],
    '/contract-farming/workers': ['/contract-farming/workers', '/contract-farming/worker-groups'],
    '/contract-farming/land-zones': ['/contract-farming/land-zones'],
    '/contract-farming/weekly-settlements/preview': [],
  },
});

/** A list whose totals must be whole: when a reply fills its `limit`, it is asked for again with a larger one. */
export function wholeList<Row>(
  path: string,
  firstLimit: number,
  read: (query: { limit: number }) => Promise<Result<Row[]>>,
): Resource<Row[]> {
  async function readUpTo(limit: number): Promise<Result<Row[]>> {
    const reply = await read({ limit });
    return reply.ok && reply.data.length === limit ? readUpTo(limit * 4) : reply;
  }

  return follow(
    createResource(() => readUpTo(firstLimit)),
    path,
  );
}
