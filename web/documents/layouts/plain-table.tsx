import type { ComponentChildren } from 'preact';

/** Such as a date, a weight or a number. */
const LONGEST_SHORT_TEXT = 12;

interface PlainTableProps {
  headers: readonly string[];
  rows: readonly (readonly string[])[];
  /** Rows after the others, such as a total. */
  children?: ComponentChildren;
}

/** A table of texts for a page that brings its own styles, which may keep a `short` cell on one line. */
export function PlainTable({ headers, rows, children }: PlainTableProps) {
  return (
    <table>
      <thead>
        <tr>
          {headers.map((header) => (
            <th>{header}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr>
            {row.map((cell) => (
              <td class={cell.length <= LONGEST_SHORT_TEXT ? 'short' : undefined}>{cell}</td>
            ))}
          </tr>
        ))}
        {children}
      </tbody>
    </table>
  );
}
