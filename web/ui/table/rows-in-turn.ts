import type { RefObject } from 'preact';
import { useEffect, useMemo, useRef, useState } from 'preact/hooks';

/** The bars above a list take at least 200 px, and a row some 40. */
const GUESSED_PLACE = { top: 200, rowHeight: 40 };
const FEWEST_ROWS = 5;

/** How many rows there is room for between the list's top and the window's lower edge. */
function rowsInWindow(body: HTMLTableSectionElement | null): number {
  const count = body?.rows.length;
  const place = body?.getBoundingClientRect();
  const { top, rowHeight } = place && count ? { top: place.top, rowHeight: place.height / count } : GUESSED_PLACE;
  return Math.max(FEWEST_ROWS, Math.ceil((innerHeight - top) / rowHeight));
}

/**
 * The rows to draw at present. When they change, those that the window can show come first, so that a search or a filter
 * is answered sooner. Until the paint is done, what stood below them stays there, and the page keeps its height.
 */
export function useRowsInTurn<Row>(
  rows: readonly Row[],
  body: RefObject<HTMLTableSectionElement | null>,
  /** Left out, every row is drawn at once. */
  keyOf: ((row: Row) => string) | false | undefined,
): readonly Row[] {
  const [settled, settle] = useState<readonly Row[]>();
  const last = useRef<readonly Row[]>([]);
  const drawn = useMemo(() => {
    if (!keyOf || settled === rows) return rows;
    const first = rows.slice(0, rowsInWindow(body.current));
    if (first.length === rows.length) return rows;
    const keys = new Set(first.map(keyOf));
    const below = last.current.slice(first.length, rows.length).filter((row) => !keys.has(keyOf(row)));
    return [...first, ...below];
  }, [rows, settled]);
  last.current = drawn;
  // An effect runs after the paint.
  useEffect(() => {
    if (drawn !== rows) settle(rows);
  }, [drawn]);
  return drawn;
}
