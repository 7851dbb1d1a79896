import { useRef } from 'preact/hooks';
import type { PagedSource, PageRequest } from './paged-source.ts';

interface Seen<Row> {
  ticked: Map<string, Row>;
  shown: Set<string>;
  request?: PageRequest;
  total?: number;
}

/** The ticked rows. Those of a paged source's other pages are as they were last shown. */
export function useTickedRows<Row>(
  rows: readonly Row[],
  tickedKeys: ReadonlySet<string> | undefined,
  rowKey: (row: Row) => string,
  source: PagedSource<Row> | undefined,
): Row[] {
  const seen = useRef<Seen<Row>>({ ticked: new Map(), shown: new Set() }).current;
  if (!tickedKeys) return [];
  if (!source) return tickedKeys.size > 0 ? rows.filter((row) => tickedKeys.has(rowKey(row))) : [];

  const byKey = new Map(rows.map((row) => [rowKey(row), row]));
  const total = source.data?.total;
  const isSamePage = seen.request === source.answered;
  // What has gone from a page that was read again was deleted, unless it has only moved on.
  if (isSamePage && total !== undefined && total < (seen.total ?? 0)) {
    for (const key of seen.shown) if (!byKey.has(key)) seen.ticked.delete(key);
  }
  for (const [key, row] of byKey) if (tickedKeys.has(key)) seen.ticked.set(key, row);
  Object.assign(seen, { shown: new Set(byKey.keys()), request: source.answered, total });
  return [...tickedKeys].flatMap((key) => seen.ticked.get(key) ?? []);
}
