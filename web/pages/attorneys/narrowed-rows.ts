import { useMemo, useRef } from 'preact/hooks';
import { type Result, succeed } from '#core/requests/request.ts';
import { type Resource, useFollow, useResource } from '#core/requests/resource.ts';
import { pause } from '#core/time/pause.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';

/** The rows in hand are drawn first, and a choice that is passed over is not asked about. */
const PAUSE_MS = 220;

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
  const latest = useRef(choice);
  latest.current = choice;
  const narrowed = useFollow(
    useResource(async () => {
      await pause(PAUSE_MS);
      return choice && choice === latest.current ? read() : succeed<Row[]>([]);
    }, [choice]),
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
