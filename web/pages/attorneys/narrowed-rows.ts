import { useMemo } from 'preact/hooks';
import { type Result, succeed } from '#core/request.ts';
import { type Resource, useFollow, useResource } from '#core/resource.ts';
import type { Loadable } from '#ui/loaded.tsx';
import { partOf } from '#ui/loaded.tsx';

interface Narrowing<Row> {
  /** The filter's choice; empty for all. */
  choice: string;
  read: () => Promise<Result<Row[]>>;
  idOf: (row: Row) => string;
}

/**
 * A filter answers at once from the rows in hand. The server may have cut those off, so it is asked as well, and what
 * it adds joins them.
 */
export function useNarrowedRows<Row>(all: Resource<Row[]>, { choice, read, idOf }: Narrowing<Row>): Loadable<Row[]> {
  const narrowed = useFollow(
    useResource(() => (choice ? read() : Promise.resolve(succeed<Row[]>([]))), [choice]),
    '/attorneys',
  );
  const known = useMemo(() => new Set(all.data?.map(idOf)), [all.data]);
  const rows = useMemo(() => {
    const added = narrowed.data?.filter((row) => !known.has(idOf(row))) ?? [];
    return added.length > 0 ? [...(all.data ?? []), ...added] : undefined;
  }, [known, narrowed.data]);
  if (narrowed.state.value.status === 'failed') return narrowed;
  return rows ? partOf(all, () => rows) : all;
}
