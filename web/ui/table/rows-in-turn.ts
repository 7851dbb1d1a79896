import type { RefObject } from 'preact';
import { useEffect, useMemo, useRef, useState } from 'preact/hooks';
import { isPhoneLayout } from '../theme/phone-layout.ts';

interface Place {
  /** Of the first row, from the window's upper edge. */
  top: number;
  rowHeight: number;
}

/** Until a row stands there. The bars above a list take some 230 px, and a row some 43, or 80 as a phone's card. */
const guessedPlace = (): Place => ({ top: 230, rowHeight: isPhoneLayout.peek() ? 80 : 43 });
const FEWEST_ROWS = 5;

function placeOf(body: HTMLTableSectionElement | null): Place | undefined {
  if (!body?.rows.length) return undefined;
  const { top, height } = body.getBoundingClientRect();
  return { top, rowHeight: height / body.rows.length };
}

/** How many rows there is room for between the list's top and the window's lower edge. */
const rowsInWindow = ({ top, rowHeight }: Place) => Math.max(FEWEST_ROWS, Math.ceil((innerHeight - top) / rowHeight));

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
  // A search that finds nothing leaves no row to measure.
  const place = useRef(guessedPlace());
  const drawn = useMemo(() => {
    if (!keyOf || settled === rows) return rows;
    place.current = placeOf(body.current) ?? place.current;
    const first = rows.slice(0, rowsInWindow(place.current));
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
