import type { ComponentChildren } from 'preact';
import { classNames } from '#ui/class-names.ts';

/** Such as a date, a weight or a number. */
const LONGEST_SHORT_TEXT = 12;

interface PlainTableProps {
  headers: readonly string[];
  rows: readonly (readonly string[])[];
  /** By column: its cells have the class `is-figure`. */
  figures?: readonly boolean[];
  /** Rows after the others, such as a total. */
  children?: ComponentChildren;
}

/** A table of texts for a page that brings its own styles, which may keep a `short` cell on one line. */
export function PlainTable({ headers, rows, figures = [], children }: PlainTableProps) {
  const figureClass = (column: number) => figures[column] && 'is-figure';
  return (
    <table>
      <thead>
        <tr>
          {headers.map((header, column) => (
            <th class={classNames(figureClass(column))}>{header}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr>
            {row.map((cell, column) => (
              <td class={classNames(cell.length <= LONGEST_SHORT_TEXT && 'short', figureClass(column))}>{cell}</td>
            ))}
          </tr>
        ))}
        {children}
      </tbody>
    </table>
  );
}
