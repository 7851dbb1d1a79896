/*
 * Draws part of a long table's rows only while they are near the window, and otherwise holds their
 * place with a blank row.
 */
import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';

export const ROWS_PER_BLOCK = 100;
const GUESSED_ROW_HEIGHT = 42;

interface RowBlockProps {
  rowCount: number;
  drawRows: () => ComponentChildren;
}

/** A stretch of a very long table. Far from the screen it is one blank row of the same height. */
export function RowBlock({ rowCount, drawRows }: RowBlockProps) {
  const body = useRef<HTMLTableSectionElement>(null);
  // Null means that the rows are drawn. A block of 100 starts as 4200 px of blank.
  const [blankHeight, setBlankHeight] = useState<number | null>(rowCount * GUESSED_ROW_HEIGHT);

  useEffect(() => {
    const watch = new IntersectionObserver(
      (entries) => {
        // Several changes may come at once, and the last is the newest. On leaving, the drawn
        // rows' measured height replaces the guess.
        const entry = entries.at(-1);
        if (entry)
          setBlankHeight((height) => (entry.isIntersecting ? null : (height ?? entry.boundingClientRect.height)));
      },
      { rootMargin: '1200px' },
    );
    if (body.current) watch.observe(body.current);
    return () => watch.disconnect();
  }, []);

  return (
    <tbody ref={body}>
      {blankHeight === null ? (
        drawRows()
      ) : (
        <tr aria-hidden="true" style={{ height: `${blankHeight}px` }}>
          <td />
        </tr>
      )}
    </tbody>
  );
}
